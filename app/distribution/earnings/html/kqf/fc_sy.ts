/*
 * Shows the sums of one role and, below them, its bills under three tabs. The active tab is read
 * from the page itself, while the filter of the third tab is kept in `state`, and the bill query
 * combines the two. `ready` builds the tabs before anything asks for the active one, and sets
 * `earnings` and `bills`, which the later handlers use. A successful withdrawal starts both anew.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, record, rowsOf, text, worded } from 'kit';
import { cut } from '../../../_amounts';
import { addBillRow, billFields, openBill, withReturns } from '../../../_bills';

const { drp_role_code, opType } = device.page.params;
const services = 'MiraBrelService.commission';

/**
 * These values mark the tabs and are also sent to the server as `opType`. The last one doubles as
 * the filter value for all withdrawals.
 */
const [expected, withdrawable, applied] = ['0', '1', '-1'] as const;
const names: Record<string, string> = { [expected]: '预期收益', [withdrawable]: '可提现', [applied]: '已申请' };

let earnings: ReturnType<typeof record>;
let bills: List<ServerRecord>;
/** The filter of the tab "已申请": all withdrawals, those in progress, or those that have been paid. */
let state: string = applied;

const tab = (view: string) => $(`.vektab[val="${view}"]`);
const view = () => $('.vektab.active').attr('val')!;

/** An amount with its unit: 元, or 万元 for large amounts. It is never rounded up. */
function figure(sums: ServerRecord, name: string): [field: string, value: unknown][] {
  const amount = Vek.getFloatValue(text(sums, name), 2, '3');
  const isLarge = amount >= 10_000;
  // Large amounts keep two decimals below 100000 and one from there on: 11500 gives 1.15 and
  // 123456 gives 12.3. An amount of 9999.999 is not large yet and shows as 9999.99.
  const shown = isLarge ? cut(amount / 10_000, amount < 100_000 ? 2 : 1) : cut(amount);
  return [
    [name, shown],
    [`${name}_UNIT`, isLarge ? '万元' : '元'],
  ];
}

/** The user's earnings in one role, and the bills that they come from. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    addBillRow();
    // With an `opType` parameter the page opens on the withdrawable earnings.
    const first = opType ? withdrawable : expected;
    const tabs = [expected, withdrawable, applied].map((val) => ({ name: names[val], attr: { val }, isActive: val === first }));
    $('.tabs').createVekTab({ borderBottom: true, tabs, onTabSelected: page.onSyItemClick });
    // Must come after the tabs are created, because it looks for the active one.
    page.showView();
    earnings = record({
      service: worded(`${services}.QueryIdentityEarningService`, '获取用户收益信息失败'),
      query: { roleCode: drp_role_code },
      // Each of the three sums yields two fields, its figure and its unit, which are merged into
      // one object.
      fields: (sums) => Object.fromEntries(['FUTURE', 'WITHDRAW', 'TOTAL'].flatMap((name) => figure(sums, name))),
    });
    bills = list({
      service: `${services}.PageQueryRetailMainService`,
      pageSize: 15,
      // On the third tab the chosen filter takes the place of the tab's own value.
      query: ({ page: pageindex, size: pagesize, tab: chosen }) => ({
        pageindex,
        pagesize,
        roleCode: drp_role_code,
        opType: chosen === applied ? state : chosen,
      }),
      // Returns are put in among the bills, so there can be more rows than the server sent bills.
      rows: ({ data }) => withReturns(rowsOf(data), 'salesReturn'),
      fields: page.describe,
    });
    VekApiUI.addEventCallback('onCashSuccess', page.startAnew);
  },

  describe(bill: ServerRecord) {
    const fields = billFields(bill, 'COMMISSION');
    // Used only on the third tab. The other tabs show their own name as the note, and a row with a
    // `rank` shows none.
    const withdrawn = text(bill, 'WITHDRAW_STATE') === '3' ? '已到账' : '处理中';
    return {
      ...fields,
      returned: fields.returned || (bill.rank && text(bill, 'RETURN_TYPE')),
      note: bill.rank ? '' : view() === applied ? withdrawn : names[view()],
    };
  },

  showView() {
    // The filter and the columns belong to the third tab, the foot bar to the second.
    $('.states, .columns').toggleClass('dn', view() !== applied);
    $('.states > *').each((_, option) => void $(option).toggleClass('checked', $(option).attr('val') === state));
    $('.foot-bar').toggleClass('dn', view() !== withdrawable);
  },

  onSyItemClick() {
    // A change of tab drops the earlier filter, so the third tab starts with all withdrawals
    // again.
    state = applied;
    page.showView();
  },

  onStateTypeClick(_: unknown, option: HTMLElement) {
    // The new filter has to be set before the reload, because the query reads it. The tab stays
    // the same here, so the reload must be asked for.
    state = option.getAttribute('val')!;
    page.showView();
    bills.reload();
  },

  /** After a withdrawal nothing is left to withdraw, so the page begins anew with the first tab. */
  startAnew() {
    void earnings.restart();
    // If the first tab is active already, its list is reloaded directly. Otherwise a click on it
    // changes the tab, which also resets the filter and the visible parts.
    if (view() === expected) bills.reload();
    else tab(expected).trigger('click');
  },

  onBillDetailClick: (bill: ServerRecord) => openBill(bill, drp_role_code),
  onHelpClick: () => VekApiUI.openWindow('base', 'fc_help', { title: '帮助', content: 'html/kqf/fc_help' }),
  onRecordClick: () => VekApiUI.openWindow('base', 'apply_record', { title: '申请记录', content: 'html/kqf/apply_record' }),
  encash_btn_click: () => VekApiUI.openWindow('base', 'cash', { title: '提现', content: 'html/kqf/cash', drp_role_code }),
});
