import { $, basePage, changePage, Dates, definePage, getYearsRange, html, VekApi } from 'core';
import { latest, number, recordOf, request, text } from 'kit';
import { noticesOf } from '../../../../shared/notices';
import { lastMonths, yearBack } from '../../../../shared/periods';
import { describeOfYears } from '../../../../shared/rowOfYears';
import type { page } from './365vip_content';

const path = 'mira-service-mobile/api/mobile/vip365';
const { DEPARTID: depotId, USERID: userId } = VekApi.getLoginUser();

/** The periods for the members whose care is done: when they were looked after. */
const periods: Record<string, () => Partial<Dates.DayRange>> = {
  全部: () => ({}),
  近一月: () => lastMonths(1),
  本月: () => Dates.getCurMonthRange(new Date()),
  今年: () => yearBack(0),
};
let careDates = periods.全部!;

const states: Record<string, string> = { 0: '无效', 1: '有效' };

/** Every query names the years that the store looks back on. */
async function askOfYears(name: string, params: object = {}) {
  const years = await getYearsRange();
  if (!years) return { success: false, msg: '', data: undefined };
  return request(`${path}/${name}`, { depotId, userId, ...params, date: years.join(), content_type: 'application/json' });
}

const readCounts = latest(() => askOfYears('count'));

async function showCounts(): Promise<void> {
  const result = await readCounts();
  if (!result) return;
  // If the count isn't known, the tab must not look as if there were nothing to do.
  $('.tab-num').text(result.success ? number(recordOf(result.data), 'UNFINISHEDCOUNT') || '' : '?');
}

const base = basePage<typeof page>();

changePage<typeof page>({
  ready() {
    base.ready();
    $('.vektab')
      .first()
      .append(html`<i class="tab-num"></i>`);
    const chips = Object.keys(periods).map((name) => html`<div class="vek-op" tap="choosePeriod">${name}</div>`);
    $('.periods').append(html`<div class="vek-ops line">${chips}</div>`);
    $('.periods .vek-op').first().addClass('checked');
  },

  pageSize: () => 15,
  askTasks: () => askOfYears('filter/count'),
  hidesNoTasks: () => false,

  ask(params) {
    if (params.pageIndex === 1) void showCounts();
    return askOfYears('list', params);
  },

  query({ at: pageIndex, size: pageSize, search: conditions, tab: whStatus }) {
    const { start, end } = careDates();
    const { task_id: taskId, vip_state: vipState } = base.query({ at: 1, size: 1, search: '', tab: '' });
    const careTime = { ...(start && { begWhTime: `${start} 00:00:00` }), ...(end && { endWhTime: `${end} 23:59:59` }) };
    return { index: 0, pageIndex, pageSize, conditions, whStatus, ...(whStatus === '1' ? careTime : { vipState, taskId }) };
  },

  /** Each tab has filters of its own. */
  onTab() {
    const isDone = base.activeTab() === '1';
    $('.slide-ico').toggleClass('dn', isDone);
    $('.periods').toggleClass('dn', !isDone);
  },

  careText: () => (base.activeTab() === '1' ? '维护记录' : '关怀'),
  notices: noticesOf,

  /** The server says a member's state as a code or in its own words. */
  describe(member) {
    const state = text(member, 'vip_state');
    return { ...base.describe(member), ...describeOfYears(member), vip_state: states[state] ?? state, stateClass: '' };
  },
});

definePage({
  choosePeriod(_record: unknown, chip: HTMLElement) {
    $(chip).addClass('checked').siblings().removeClass('checked');
    careDates = periods[$(chip).text()]!;
    base.refresh();
  },
});
