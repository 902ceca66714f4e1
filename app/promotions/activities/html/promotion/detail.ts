import { $, definePage, VekApiUI } from 'core';
import { failureBlock, number, recordOf, request, text } from 'kit';
import { promotionGoods, startText } from '../../_goods';

const { item_id, mode_type, mode_name, promotions_id, remark } = device.page.params;

/**
 * The parts that goods can play in a promotion: the tab's name, its code, and the flag that says whether single goods were
 * chosen.
 */
const main = { name: '指定主款', type: '1', flag: 'set_mainsty' };
const second = { name: '指定辅款', type: '2', flag: 'set_auxsty' };
const gifts = { name: '指定赠品', type: '3', flag: 'set_gift' };

const partsOf = (mode: string) => {
  if (['1001', '1100', '1301'].includes(mode)) return [main, second];
  return ['1200', '1201', '1400', '1401'].includes(mode) ? [main, gifts] : [main];
};

const settings: Record<string, [window: string, title: string]> = {
  1: ['active_setting', '活动配置'],
  2: ['zd_vip', '指定VIP'],
  3: ['zd_date', '指定执行日期'],
};

/** The goods of a promotion, with a tab for each part that goods play in it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.hint')
      .text(remark ?? '')
      .toggleClass('dn', !remark);
    void page.loadMode();
  },

  /** Loads the promotion's mode first: without it an empty list could mean all goods or none. */
  async loadMode() {
    $('.mode').empty().addClass('loading');
    const result = await request('keloBrelService.salespromotionservice.QueryModeInfoService', { item_id });
    $('.mode').removeClass('loading');
    if (!result.success) return void failureBlock('nodata failed', result, page.loadMode).appendTo('.mode');
    const info = recordOf(result.data);
    const mode = text(info, 'mode_id');
    if (['1400', '1401'].includes(mode)) $('.zdVip').remove();

    const parts = partsOf(mode);
    let part = main;
    const { doSearch } = promotionGoods({
      type: () => part.type,
      isWholeStore: () => number(info, part.flag) === 0,
      empty: '无指定商品',
      mode_name,
    });
    $('.tabs').createVekTab({
      tabs: parts.map(({ name, type }) => ({ name, attr: { type } })),
      borderBottom: true,
      onTabClick(tab) {
        part = parts.find(({ type }) => type === tab.getAttribute('type'))!;
        doSearch(startText());
      },
    });
  },

  onItemClick(_record: unknown, entry: HTMLElement) {
    const [window, title] = settings[entry.dataset.entry!]!;
    VekApiUI.openWindow('base', window, { title, content: `html/promotion/${window}`, item_id, mode_type, promotions_id });
  },
});
