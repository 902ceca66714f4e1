/*
 * Shows members by category with a side filter, and opens a text message to those who are ticked.
 * `ready` sets the filter before it shows the categories. The filter and the total are shared
 * through `listed`, the ticks through `selection`.
 */
import { definePage, sendVipSms, VekApiUI } from 'core';
import { isInFront, oneAtATime, text } from 'kit';
import { phoneOf } from '../../_facts';
import { hiddenGroups } from '../../shared/groups';
import { selection } from '../../shared/selection';
import { getAllVips, listed } from '../_listed';
import { chooseFilter, presets } from '../_memberList';
import { showCategories } from '../categories/_categories';

/**
 * Each name gives two filter fields: `score` becomes `score_beg` and `score_end`.
 */
const ranges = ['lastconsume', 'birthday', 'score', 'sellsum', 'activation_date', 'vip_lose_date', 'buy_sums'];
const filterNames = [
  'age',
  'vip_type_ids',
  'isNotBuy',
  'have_coupon',
  ...ranges.flatMap((name) => [`${name}_beg`, `${name}_end`]),
];

/** The members whom the user looks after. */
export const page = definePage({
  ready() {
    listed._d_vip_filter = presets(filterNames);
    showCategories({
      menu_type: 0,
      window: 'index_vip_vip',
      content: 'html/index_vip',
      choosing: { fillsUp: true, action: (count) => (count ? `发短信（${count}）` : '发短信') },
    });
  },

  toChooseFilter: (): unknown => chooseFilter('html/vip/vip_filter', hiddenGroups()),

  actOnChosen: oneAtATime(async () => {
    const [ticked, isAll] = [selection.getTicked(), selection.isWholeList()];
    if (!ticked.length) return void VekApiUI.showToast('请先选择会员');
    // Choosing the whole list can cover more than the ticked rows: with 30 ticked of 200, all are
    // fetched first.
    const members = isAll && ticked.length < listed.total ? await getAllVips() : ticked;
    // Stops if the fetch gave nothing or the page is no longer in front.
    if (!members || !(await isInFront())) return;
    const reachable = members.filter((member) => text(member, 'vip_id') && phoneOf(member));
    if (!reachable.length) return void VekApiUI.showToast('所选会员无手机号码信息');
    // Ids and numbers come from the same filtered list, so their positions agree.
    void sendVipSms(reachable.map((member) => text(member, 'vip_id')).join(), reachable.map(phoneOf).join(), null, {
      index_vip_filter: listed._d_quer_filter,
      selectAll: isAll ? '1' : '0',
      is_index_vip: '1',
      selectAllNum: String(members.length),
    });
  }),
});
