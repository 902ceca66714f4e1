/*
 * Draws the store's stock-takes in two tabs, the open bills from B551 and the past ones from B550.
 * For each page the list takes the parameters from `query`, hands them to `getPageDatas` and turns
 * each bill into a row with `rowFields`. The first page also renews the shared `rights`, on which
 * the row's buttons, the guards of the handlers and the sheet of further operations depend.
 * Handlers that change a bill end in `doSearch`, so the rows come from the server again and are
 * not patched here.
 */
import { $, Dates, datesOf, definePage, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { Header, type List, list, number, oneAtATime, onPull, request, stateLook, text, today } from 'kit';
import {
  act,
  can,
  chooseAct,
  deleteBill,
  entriesFor,
  getDiff,
  getUserOperateRights,
  open,
  openDifferences,
  type Rights,
  submitBill,
  typeOf,
} from '../../../_operations';

const history = '1';
/**
 * The position is the BILL_STATE, so the order matters: 0 is 盘点中 and 4 is 已审核. A state outside the
 * list gives an empty name in `rowFields`.
 */
const states = ['盘点中', '已生成差异', '已确认差异', '已提交', '已审核'];

const keyOf = (bill: ServerRecord) => text(bill, 'P0670_ID');
const stateOf = (bill: ServerRecord) => number(bill, 'BILL_STATE');
/**
 * Gives '' when no option of the group is checked, so the parameter is still sent.
 */
const chosen = (group: string) => $(`${group} .checked`).attr('val') ?? '';

/**
 * A time that can't be read as a date gives '', which lets `rowFields` leave out the whole text
 * about the submission.
 */
function dayText(time: string): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'yyyy/MM/dd') : '';
}

/**
 * Filled with the first page of each search, and handed on to the editor and to the window for a
 * new bill.
 */
let rights: Rights = {};
let bills: List<ServerRecord>;
/** The days that the clerk has chosen herself. */
let ownDays = { start: '', end: '' };

/** The store's stock-takes: those that are being worked on, and those of the past. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    bills = list({
      tabs: { 盘点单: 0, 盘点历史: history },
      pageSize: 10,
      query({ tab, search, page: pageIndex, size: pageSize, start, end }) {
        // `openBill` reads this attribute later to decide which details to open.
        $(document.body).attr('tab', tab);
        // An option with the value -2 doesn't count as a filter. The button is marked as soon as
        // one checked option has another value.
        $('.filter-btn').toggleClass('text-accent', $('.filter .checked').is(':not([val="-2"])'));
        const sent = { pageIndex, pageSize, depot_id: VekApi.getLoginUser().DEPARTID, start, end };
        return tab === history ? { ...sent, ...page.filters(), BILL_ID: search } : sent;
      },
      service: page.getPageDatas,
      fields: page.rowFields,
    });
    onPull(() => page.doSearch());
    VekApiUI.addEventCallback('onRefreshMainInventoryList', page.doSearch);
  },

  doSearch: (): void => bills.reload(),

  /** With each search the user's rights are read anew, because the buttons of a row depend on them. */
  async getPageDatas(params: ServerRecord) {
    // The key itself tells the past from the open bills, so an empty search in the past still goes
    // to B550. The request starts before the rights are read, and both run side by side.
    const answer = request('BILL_ID' in params ? 'B550' : 'B551', params);
    if (params.pageIndex === 1) {
      // This must be finished before the answer is returned, or the rows would be drawn with the
      // rights of the former search.
      rights = await getUserOperateRights();
      if (rights.B559) Header.setButton({ rightBtnIcon: 'icon-f311' });
      else void VekApiUI.callFunction(device.page.window, '', 'setRightBtnHtml', '');
    }
    return answer;
  },

  rowFields(bill: ServerRecord) {
    const state = stateOf(bill);
    const submitted = dayText(text(bill, 'BILL_SUBMIT_DATE'));
    const difference = number(bill, 'BILL_CNUMS');
    const unless = (isPossible: boolean) => (isPossible ? '' : 'disabled');
    return {
      stateName: states[state] ?? '',
      look: stateLook(states[state] ?? ''),
      kind: { 0: '全盘', 1: '抽盘' }[text(bill, 'BILL_TYPE')] ?? '',
      created: dayText(text(bill, 'BILL_CREATE_DATE')),
      submitted: submitted && `提交 ${submitted}`,
      difference: state === 0 ? '' : `差异 ${difference > 0 ? '+' : ''}${difference}`,
      noEdit: unless(state < 2),
      noSubmit: unless(can(act.submit, state, rights)),
      noDelete: unless(can(act.remove, state, rights)),
    };
  },

  // ----------------------------------------------------------------------------------------------- The filter of the past

  filters() {
    // Preset 4 stands for the days in `ownDays`; for another one `datesOf` works them out.
    const preset = chosen('.dates');
    const { start = '', end = '' } = preset === '4' ? ownDays : datesOf(preset, true);
    return { BILL_STATE: chosen('.states'), CYTYPE: chosen('.differences'), BEGDATE: start, ENDDATE: end };
  },

  // Only the text of the range is cleared. `ownDays` stays, so the date dialog opens with the same
  // days next time.
  onDateClick(_record: unknown, option: HTMLElement) {
    onVekOpClick(option);
    $('.range').text('');
    page.doSearch();
  },

  async doChooseDate(_record: unknown, option: HTMLElement) {
    const [range_start, range_end] = [ownDays.start || today(), ownDays.end || today()];
    const answer = await VekApiUI.showDateChoose({ range: 1, range_start, range_end });
    // Without an answer the former days and the checked option stay as they are.
    if (!answer) return;
    ownDays = { start: answer.start || today(), end: answer.end || today() };
    $('.range').text(`${dayText(ownDays.start)} - ${dayText(ownDays.end)}`);
    $(option).addClass('checked').siblings().removeClass('checked');
    page.doSearch();
  },

  doStyleFilter() {
    $('.input-con .slide-ico.dw').trigger('click');
    page.doSearch();
  },

  // ------------------------------------------------------------------------------------------------------------ One bill

  onRightBtnClick: (): void => open('edit_pd_type', '新增盘点', 'edit_inventory_type', { right: rights }),

  openBill: (bill: ServerRecord): void =>
    document.body.getAttribute('tab') === history ? page.onBillDetails(bill) : page.onBillDetail(bill),
  onBillDetail: (bill: ServerRecord): void =>
    open('inventory_detail', '盘点单详情', 'inventory_detail', { V_BILL_NO: keyOf(bill) }),
  onBillDetails: (bill: ServerRecord): void =>
    open('inventory_details', '盘点单详情', 'inventory_details', { V_BILL_NO: keyOf(bill) }),
  selectDiff: (bill: ServerRecord): void => openDifferences(keyOf(bill)),

  onEditOrder(bill: ServerRecord) {
    if (stateOf(bill) < 2) open('inventory_add', '新增盘点', 'inventory_add', { V_BILL_NO: keyOf(bill), right: rights });
  },

  onSubmitOrder: oneAtATime(async (bill: ServerRecord): Promise<void> => {
    // Asked again here, because a call can also come from `showMoreOps` and not just from the
    // button of the row.
    if (!can(act.submit, stateOf(bill), rights)) return;
    const check = { p0670_id: keyOf(bill), check_type: '0' };
    if (await submitBill(keyOf(bill), check)) page.doSearch();
  }),

  async onDeleteOrder(bill: ServerRecord) {
    if (!can(act.remove, stateOf(bill), rights)) return;
    if (await deleteBill(keyOf(bill))) page.doSearch();
  },

  showMoreOps: oneAtATime(async (bill: ServerRecord): Promise<void> => {
    // With no entries the sheet isn't opened, and the tap ends here.
    const entries = entriesFor(stateOf(bill), rights);
    const chosenAct = entries.length ? await chooseAct(keyOf(bill), entries) : undefined;
    if (!chosenAct) return;
    if (chosenAct === act.view) return page.selectDiff(bill);
    if (chosenAct === act.submit) return page.onSubmitOrder(bill);
    if (chosenAct === act.remove) return page.onDeleteOrder(bill);
    // What is left after viewing, submitting and deleting are the operations on differences, and
    // `typeOf` gives the type that `getDiff` needs.
    if (await getDiff(keyOf(bill), typeOf[chosenAct]!)) page.doSearch();
  }),
});
