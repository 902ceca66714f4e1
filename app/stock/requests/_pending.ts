// The goods that a store has marked on the goods pages, because it wants more of them or gives them back. All marked goods
// together become one bill.
import { $, definePage, onSlideIcoClick, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, list, money, number, oneOrMany, save, text } from 'kit';
import { bindQuantities, digits, savedText } from '../shared/quantities';
import { changeLines, finish, orReadAnew, read, send, whenSaved } from '../shared/changes';
import { askMarked, skuIdOf } from './_marked';
import markup from './_pending.html';
import { ownStore } from './_user';

interface Kind {
  op_type: '1' | '2';
  /** The messages when a quantity can't be saved, and when a group's sizes can't be read, and the server gives no reason. */
  failed: { save: string; detail: string };
  /** The name of the window that shows the bill made of the marked goods. */
  resultWindow: string;
}

const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const pagesize = 50;

export function pendingPage({ op_type, failed, resultWindow }: Kind) {
  const ofKind = () => ({ department_id: ownStore(), op_type });

  /** Limits what is typed: the store can't give back more than it has. */
  function limit(typed: string, field: HTMLInputElement): string {
    const inStock = Number($(field).closest('.stock-item').find('.mq-stock').text());
    const quantity = digits(typed);
    return op_type === '2' && Number(quantity) > inStock ? String(inStock) : quantity;
  }

  const page = definePage({
    ready() {
      $(document.body).append(markup);
      VekApiUI.initLayout();
      bindQuantities('.list', {
        typing: limit,
        // The bill is made of what the server has, so each quantity is saved at once.
        save(num, _field, sku) {
          const op_data = JSON.stringify([{ clothing_id: text(sku, 'clothing_id'), num }]);
          const params = { ...ofKind(), op_data };
          return send({ service: `${api}/Mobile_Input_DemandReturn`, params, failed: failed.save, readAnew: page.refresh });
        },
        saved: (field) => page.onSkuNumChange(field),
      });
      page.refresh();
    },

    refresh() {
      list({
        service: (asked) => read(`${api}/Mobile_Output_DemandReturnQuery`, asked),
        pageSize: pagesize,
        query: ({ page: index }) => ({ pageindex: index - 1, pagesize, ...ofKind() }),
        fields: (group) => ({ price: money(number(group, 'STYCOLVER_JPRICE')) }),
        loaded: ({ total }) => void $('.foot-bar').toggleClass('dn', !total),
      });
    },

    toggleGroup: (_: ServerRecord, button: HTMLElement) => onSlideIcoClick(button, page.onSlideCall),

    onSlideCall(isOpen: boolean, icon: JQuery) {
      if (isOpen) void page.getApplyDetail(icon.closest('.group')[0]!);
    },

    /** Shows the sizes that are wanted, with the store's stock of them. */
    async getApplyDetail(row: HTMLElement) {
      if (row.getAttribute('_detail') === '1') return;
      row.setAttribute('_detail', '1');
      const stycolver_id = text($(row).data('record'), 'STYCOLVER_ID');
      const place = $(row).find('.stocks');
      place.html('<div class="load-more loading">正在加载</div>');
      const found = await askMarked({ ...ofKind(), stycolver_id });
      place.empty();
      if ('success' in found) {
        row.setAttribute('_detail', '0');
        const msg = found.msg || failed.detail;
        return void place.append(failureBlock('nodata failed', { msg }, () => page.getApplyDetail(row)));
      }
      const datas = found.wanted.map((one) => {
        const clothing_id = skuIdOf(one);
        const stock = found.stocks.find((sku) => skuIdOf(sku) === clothing_id);
        // Sizes that the store has never had may be wanted too.
        return { ...(stock ?? { clothing_id, size_name: clothing_id }), req_num: number(one, 'REQ_NUM') };
      });
      await VekApiUI.getStockHtml({ el: row, stycolver_id, datas, sumKey: ['req_num'] });
    },

    /** Updates the sums after a quantity has changed. */
    onSkuNumChange(field: HTMLInputElement) {
      const group = $(field).closest('.group');
      const fields = group.find<HTMLInputElement>('.quantity').toArray();
      group.find('.total, .apply-num span').text(fields.reduce((sum, one) => sum + Number(savedText(one)), 0));
    },

    /** Removes goods from the list after all quantities are saved: one that is still on its way would mark the goods again. */
    onDeleteSkuApplyItem(group: ServerRecord, button: HTMLElement) {
      const params = { ...ofKind(), stycolver_id: text(group, 'STYCOLVER_ID') };
      const texts = { failed: '删除失败', done: '删除成功' };
      const service = `${api}/Mobile_Input_DelDemandReturn`;
      return changeLines({ service, params, ...texts, readAnew: page.refresh }, () => {
        // The groups that aren't loaded yet have moved up by one, so the list is read anew.
        if ($('.list > .load-more').length) return page.refresh();
        $(button).closest('.group').remove();
        if (!$('.group').length) $('.list').append($('<div class="nodata">').text('暂无数据'));
      });
    },

    onCommit: () =>
      whenSaved(async () => {
        const service = `${api}/Mobile_Input_SaveDemandReturn`;
        const made = await save(orReadAnew({ service, params: ofKind(), failed: '提交失败', readAnew: page.refresh }));
        if (!made) return;
        page.refresh();
        const id = text(oneOrMany(made.data)[0], 'P0670_ID');
        VekApiUI.openWindow('base', resultWindow, { title: '返回', content: 'html/sku/apply_info', id, op_type });
      }),

    /** The window's header calls this before the window closes, and waits for the answer. */
    onKeyBackCall: finish,
  });
  return page;
}
