// The goods that a store has marked on the goods pages, to have more of them or to give them back: all at once they
// become one bill.
import { $, definePage, onSkuApply, onSlideIcoClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { failureBlock, list, money, number, request, rowsOf, save, text } from 'kit';
import { inTurn } from '../shared/turns';
import markup from './_pending.html';
import { ownStore } from './_user';

interface Kind {
  op_type: '1' | '2';
  /** What is said when a group's sizes can't be had and the server gives no reason. */
  failed: string;
  /** The window in which the bill is shown that has come of it. */
  resultWindow: string;
}

const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const firstOf = (data: unknown): ServerRecord | undefined => rowsOf(data)[0] ?? (data as ServerRecord | undefined);
const savedNumber = (field: HTMLInputElement) => Number(field.defaultValue) || 0;

export function pendingPage({ op_type, failed, resultWindow }: Kind) {
  const ofKind = () => ({ department_id: ownStore(), op_type });
  /** False when the last change of a quantity has failed: the bill must not go out with the former one. */
  let isKept: Promise<boolean> = Promise.resolve(true);

  const page = definePage({
    ready() {
      $(document.body).append(markup);
      VekApiUI.initLayout();
      page.refresh();
      $('.list')
        .on('keyup', '.sku-num', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
        .on('focusout', '.sku-num', ({ currentTarget }) => page.onSkuNumChange(currentTarget));
    },

    refresh() {
      list({
        service: `${api}/Mobile_Output_DemandReturnQuery`,
        pageSize: 50,
        query: ({ page: index, size: pagesize }) => ({ pageindex: index - 1, pagesize, ...ofKind() }),
        fields: (group) => ({ price: money(number(group, 'STYCOLVER_JPRICE')) }),
        loaded: ({ total }) => void $('.foot-bar').toggleClass('dn', !total),
      });
    },

    toggleGroup: (_: ServerRecord, button: HTMLElement) => onSlideIcoClick(button, page.onSlideCall),

    onSlideCall(isOpen: boolean, icon: JQuery) {
      if (isOpen) void page.getApplyDetail(icon.closest('.group')[0]!);
    },

    /** Shows the sizes that are wanted with what the store has of them. */
    async getApplyDetail(row: HTMLElement) {
      if (row.getAttribute('_detail') === '1') return;
      row.setAttribute('_detail', '1');
      const stycolver_id = text($(row).data('record'), 'STYCOLVER_ID');
      const place = $(row).find('.stocks');
      place.html('<div class="load-more loading">正在加载</div>');
      const [wanted, stocks] = await Promise.all([
        request((params) => VekApi.invoke(`${api}/Mobile_Output_DemandReturn_QueryDetail`, params, null, false), {
          ...ofKind(),
          stycolver_id,
        }),
        request((params) => VekApi.stock.getStocks(params), { stycolver_id }),
      ]);
      place.empty();
      const failure = [wanted, stocks].find(({ success }) => !success);
      if (failure) {
        row.setAttribute('_detail', '0');
        const msg = failure.msg || failed;
        return void place.append(failureBlock('nodata failed', { msg }, () => page.getApplyDetail(row)));
      }
      const datas = rowsOf(wanted.data).map((one) => {
        const clothing_id = text(one, 'CLOTHING_ID');
        const stock = rowsOf(stocks.data).find((sku) => text(sku, 'CLOTHING_ID') === clothing_id);
        // What the store has never had is wanted all the same.
        return { ...(stock ?? { clothing_id, size_name: clothing_id }), req_num: number(one, 'REQ_NUM') };
      });
      await VekApiUI.getStockHtml({ el: row, stycolver_id, datas, sumKey: ['req_num'] });
    },

    /** Keeps a corrected quantity with the server, for the bill is made there. */
    onSkuNumChange(field: HTMLInputElement) {
      const typed = field.value.trim();
      const size = $(field).closest('.stock-item');
      const inStock = Number(size.find('.mq-stock').text()) || 0;
      const quantity = /^\d+$/.test(typed) ? Number(typed) : savedNumber(field);
      const number = op_type === '2' ? Math.min(quantity, inStock) : quantity;
      const showTotals = () => {
        const table = size.closest('.stocks');
        const sum = table
          .find<HTMLInputElement>('.sku-num')
          .toArray()
          .reduce((all, one) => all + (Number(one.value) || 0), 0);
        table.find('.total').add(table.closest('.group').find('.apply-num span')).text(sum);
      };
      field.value = String(number);
      showTotals();
      if (number === savedNumber(field)) return;
      isKept = inTurn(
        () =>
          new Promise<boolean>((done) => {
            void onSkuApply(field, op_type, '.stock-item', (isSaved) => {
              if (isSaved) field.defaultValue = String(number);
              else field.value = field.defaultValue;
              showTotals();
              done(isSaved);
            });
          }),
      );
    },

    async onDeleteSkuApplyItem(group: ServerRecord, button: HTMLElement) {
      const params = { ...ofKind(), stycolver_id: text(group, 'STYCOLVER_ID') };
      const service = `${api}/Mobile_Input_DelDemandReturn`;
      if (!(await save({ service, params, failed: '删除失败', done: '删除成功', unanswered: page.refresh }))) return;
      $(button).closest('.group').remove();
      if (!$('.group').length) $('.list').append($('<div class="nodata">').text('暂无数据'));
    },

    async onCommit() {
      const wasKept = await isKept;
      isKept = Promise.resolve(true);
      if (!wasKept) return;
      const service = `${api}/Mobile_Input_SaveDemandReturn`;
      const made = await save({ service, params: ofKind(), failed: '提交失败', unanswered: page.refresh });
      if (!made) return;
      page.refresh();
      const id = text(firstOf(made.data), 'P0670_ID');
      VekApiUI.openWindow('base', resultWindow, { title: '返回', content: 'html/sku/apply_info', id, op_type });
    },
  });
  return page;
}
