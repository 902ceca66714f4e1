import { $, Dates, definePage, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, money, number, oneAtATime, recordOf, request, rowsOf, save, text, worded } from 'kit';
import { createTargetMonth } from '../../_calendar';
import { between, changeSum, depot_id, showEditing } from '../../_store';

const { year, month: monthNumber, clerk_id, clerk, eventName } = device.page.params;
const service = 'keloBrelService.service.clerkIndicator';

let isManager = false;
let clerks: ServerRecord[] = [];
/** The clerk whose month is shown, and the sum of her targets in it. */
let active: ServerRecord | undefined;
let clerkSum: number | undefined;
/** The store's own target for the shown month; undefined until it has loaded. */
let storeSum: number | undefined;
/** Only another clerk was tapped, so the store's sums stay. */
let keepsStore = false;

const month = createTargetMonth({ ask, onLoaded, onDay: (day, target) => page.onDayItemClick(day, target) });
const nameOf = (person?: ServerRecord) => text(person, 'user_name');
const idOf = (person?: ServerRecord) => text(person, 'clerk_id', 'user_id');
const monthText = () => Dates.format(month.date(), 'yyyy-MM');

function ask(days: Dates.DayRange): Promise<RequestResult>[] {
  const readsStore = isManager && !keepsStore;
  keepsStore = false;
  clerkSum = undefined;
  if (readsStore) storeSum = undefined;
  $(readsStore ? '.figure' : '.clerk-sum .figure').text('-');
  const ofClerk = worded(`${service}.QueryDepotClerkPlanDetailService`, '查询导购指标失败');
  const ofStore = worded(`${service}.QueryDepotClerkTotalPlanService`, '获取数据失败');
  return [
    request(ofClerk, { ...between(days), clerk_id: idOf(active) }),
    ...(readsStore ? [request(ofStore, between(days))] : []),
  ];
}

function onLoaded([ofClerk, ofStore]: RequestResult[]): void {
  const total = rowsOf(ofClerk!.data).find((row) => text(row, 'DAY') === '合计');
  clerkSum = number(total, 'PLAN_SUMS');
  $('.clerk-sum').removeClass('dn').find('.figure').text(money(clerkSum));
  if (!ofStore?.success) return;
  const sums = recordOf(ofStore.data);
  storeSum = number(sums, 'DEPOT_PLAN_SUMS');
  $('.depot').text(money(storeSum));
  $('.figure.clerks').text(money(number(sums, 'CLERK_PLAN_SUMS')));
}

/** Loads the month anew, and tells the page of the store's month, which has opened this one. */
function refresh(): void {
  if (eventName) VekApiUI.sendEvent(eventName, {});
  void month.reload();
}

/** The targets of one clerk, day by day. A manager changes them, and hands the store's target to the clerks. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('refreshDateTarget', refresh);
    void page.getClerks();
  },

  async getClerks() {
    isManager = await showEditing();
    $('.store-sums').toggleClass('dn', !isManager);
    if (isManager || !clerk) {
      const result = await request(worded(`${service}.QueryDepotClerkListService`, '查询店铺导购列表失败'), { depot_id });
      $('.chips').empty();
      if (!result.success) {
        $('.chips').append(failureBlock('nodata failed', result, page.getClerks));
        // The month of the clerk who was tapped needs no list.
        return clerk && page.chooseClerk(clerk);
      }
      clerks = rowsOf(result.data);
    } else clerks = [clerk];
    draw('.chips', 'chip', clerks, (person) => ({ clerk_id: idOf(person) }));
    const first = clerks.find((person) => idOf(person) === String(clerk_id)) ?? clerks[0];
    if (first) page.chooseClerk(first);
    else $('.chips').append('<div class="nodata">暂无数据</div>');
  },

  chooseClerk(person: ServerRecord) {
    const isFirst = !active;
    active = person;
    keepsStore = storeSum !== undefined;
    month.clear();
    $('.calendar').removeClass('dn');
    $('.clerk-name').text(`${nameOf(person)}本月指标`);
    $('.chips > .vek-op')
      .removeClass('checked')
      .filter(`[clerk_id="${idOf(person)}"]`)
      .addClass('checked');
    void (isFirst ? month.show(Dates.getDate(`${year}-${monthNumber}`) ?? new Date()) : month.reload());
  },

  onDayItemClick(day: string, target: number) {
    if (!isManager || clerkSum === undefined) return;
    // The shown month may have begun in the calendar month before, so its name doesn't come from the day.
    const title = `${nameOf(active)}${monthText()}指标`;
    const info = { textDefault: target, textTitle: title, clerk_ids: idOf(active), beg_date: day, end_date: day };
    VekApiUI.openWindow('base', 'target_depot_setting', {
      title,
      content: 'html/target/target_setting',
      allTarget: clerkSum,
      curdate: monthText(),
      info,
      type: 1,
      rightBtnText: '保存',
    });
  },

  async editTotal() {
    const days = month.days();
    if (!days || clerkSum === undefined) return;
    const isChanged = await changeSum({
      title: `${nameOf(active)}${monthText()}指标`,
      sum: clerkSum,
      service: `${service}.UpdateClerkPlanService`,
      params: { ...between(days), clerk_ids: idOf(active) },
      failed: '更新导购指标失败',
    });
    if (isChanged) refresh();
  },

  /** Divides the store's target for the shown month among some of its clerks. */
  distribute: oneAtATime(async () => {
    const [days, plan_sums] = [month.days(), storeSum];
    if (!days || plan_sums === undefined || !clerks.length) return;
    const choice = await VekApiUI.showMiddleMenu<ServerRecord | ServerRecord[]>({
      textTitle: '分配营业员指标',
      textData: clerks,
      valueName: 'CLERK_ID',
      valueTextName: 'USER_NAME',
      multi: '1',
      sureText: '分配',
    });
    const clerk_ids = [choice?.value ?? []].flat().map(idOf).join(',');
    if (!clerk_ids) return;
    const isDone = await save({
      service: `${service}.UpdateClerkPlanService`,
      params: { ...between(days), clerk_ids, plan_sums },
      failed: '更新导购指标失败',
      repeatable: true,
    });
    if (isDone) refresh();
  }),
});
