/*
 * Shows a task's totals and, below them, a table of the units one level down. The parameters that
 * the page was opened with fix the level, and a tap on a row opens this same page one level
 * deeper, or a member list for the unassigned. Date chips write into `chosen`, and `getQuery` puts
 * those days over the parameters, so `setPeriod` has to store them before it calls `refresh`,
 * which asks for totals and rows anew.
 */
import { $, Brel, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, list, type List, record, request, text } from 'kit';
import { drawCounters, openRebuyBills } from '../../_counters';
import { hearOfTask, queryOfPage, type TaskExecutionQuery, withoutClerk, withTimes } from '../../_scope';

const { params } = device.page;
const { task_canwh, task_info } = params;

/**
 * What a row of the page stands for. A tap on a row tells the next page the row's id under `key`, and the parameter that it
 * `keeps`.
 */
interface Level {
  unit: '导购' | '店铺' | '公司';
  key: 'clerk_ids' | 'depot_ids' | 'dealer_ids';
  keeps?: 'depot_ids' | 'user_id';
}

type Group = 'wh' | 'rebuy';

const figures = { wh_num: '', iswh_num: '', finish_rate: '%', rebuy_rate: '%' };
const unassigned = '未分配';

/** The days that were chosen on this page. A deeper level starts without any. */
const chosen: Partial<TaskExecutionQuery> = {};
let units: List<ServerRecord> | undefined;

/**
 * Text that isn't a number is shown as it came. A number is rounded and gets its sign, so a
 * `finish_rate` of 50 reads `50%`, while 0 becomes `-`.
 */
function figureOf(unit: ServerRecord, name: string, sign: string): string {
  const value = text(unit, name);
  if (!Vek.isNumber(value)) return value;
  const rounded = Vek.getFloatValue(value);
  return rounded ? `${rounded}${sign}` : '-';
}

/** How far a task is: in all companies, in the stores of one, with the clerks of a store, or with one clerk. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const level = page.getLevel();
    if (params.name) $('.heading').text(params.name).removeClass('dn');
    if (level) {
      $('.units').removeClass('dn').find('.card-title').text(`${level.unit}明细`);
      $('.unit-name').text(level.unit);
    }
    page.refresh();
    hearOfTask(page.getQuery().task_id, page.refresh);
  },

  /** Undefined for a single clerk, who has nobody below him. */
  getLevel(): Level | undefined {
    // The narrowest parameter decides, so the order of the checks matters: a store opened with
    // `dealer_ids` too still lists its clerks.
    const { clerk_ids, depot_ids, dealer_ids } = queryOfPage();
    if (clerk_ids) return undefined;
    if (depot_ids) return { unit: '导购', key: 'clerk_ids', keeps: 'depot_ids' };
    if (dealer_ids) return { unit: '店铺', key: 'depot_ids' };
    return { unit: '公司', key: 'dealer_ids', keeps: 'user_id' };
  },

  getQuery: (): TaskExecutionQuery => ({
    ...queryOfPage(),
    wh_beg_date: '',
    wh_end_date: '',
    rebuy_beg_date: '',
    rebuy_end_date: '',
    ...chosen,
  }),

  /** Starts with empty figures, because those of other days must not be shown while the server is asked. */
  refresh(): void {
    record({
      service: 'MiraBrelService.Task.QueryTaskExecuteStatusService',
      query: withTimes(page.getQuery()),
      fields: (counts) => ({ counters: drawCounters(counts) }),
    });
    // The first call draws the list and later ones reload it, so it isn't built twice. A single
    // clerk gets neither.
    if (units) units.reload();
    else if (page.getLevel()) page.drawUnits();
  },

  askUnits: (query: ServerRecord) =>
    request('MiraBrelService.Task.QueryTaskExecuteDetailService', { ...withTimes(page.getQuery()), ...query }),

  drawUnits(): void {
    units = list({
      // Looked up on `page` at each request, so an edition that replaces `askUnits` is asked
      // instead.
      service: (query) => page.askUnits(query),
      pageSize: 15,
      row: 'unit',
      query: ({ page: pageIndex, size: pageSize, sort }) => ({
        pageIndex,
        pageSize,
        order_column: sort.by || '1',
        order_type: sort.raise || '1',
      }),
      fields: (unit) => Object.fromEntries(Object.entries(figures).map(([name, sign]) => [name, figureOf(unit, name, sign)])),
      loaded: ({ list: rows }) => Brel.doScrollFixTable(rows),
    });
  },

  clearPeriod: (_record: unknown, chip: HTMLElement): void => page.setPeriod(chip),

  async choosePeriod(_record: unknown, chip: HTMLElement) {
    const isCare = $(chip).closest('.period').attr('name') === 'wh';
    const [begin, end] = ['beg_date', 'end_date'].map((name) => dayOf(text(task_info, name)));
    // The dialog starts with the chip's last choice, else with the task's days. Only the care
    // period gets the task's end as `enddate`, since members may buy again after it.
    const range = await VekApiUI.showDateChoose({
      range: '1',
      must: '1',
      begdate: begin,
      ...(isCare && { enddate: end }),
      range_start: $(chip).attr('beg_date') ?? begin,
      range_end: $(chip).attr('end_date') ?? end,
    });
    if (!range) return;
    const [first, last] = [dayOf(range.start), dayOf(range.end)];
    if (!first || !last) return void VekApiUI.showToast('开始日期和结束日期不能为空');
    $(chip).attr({ beg_date: first, end_date: last }).text(`${first} ~ ${last}`);
    page.setPeriod(chip, first, last);
  },

  // Empty days clear the period. Just the two fields of the chip's own group change, so a care
  // period stays when a buy-again period is set.
  setPeriod(chip: HTMLElement, first = '', last = '') {
    $(chip).addClass('checked').siblings().removeClass('checked');
    const group = $(chip).closest('.period').attr('name') as Group;
    Object.assign(chosen, { [`${group}_beg_date`]: first, [`${group}_end_date`]: last });
    page.refresh();
  },

  openUnit(unit: ServerRecord, _row: HTMLElement): void {
    // Rows are drawn only where there is a level, so it can't be undefined here.
    const level = page.getLevel()!;
    const own = page.getQuery();
    const { task_id, depot_ids } = own;
    const [id, name] = [text(unit, 'id'), text(unit, 'name')];
    if (!task_id || (!id && name !== unassigned)) return;
    // Passes on what the next level needs: company 11 opened by user 3004 gives `user_id` 3004 and
    // `dealer_ids` 11; store 101 then gives just `depot_ids` 101 beside the task.
    const next: ServerRecord = { task_id, ...(level.keeps && { [level.keeps]: own[level.keeps] }), [level.key]: id };
    // For task 7 and store 101 this is `taskDetail7_depot_101`, so different units get windows of
    // their own.
    const window = `taskDetail${task_id}_${level.key.replace('_ids', '')}_${id}`;
    // Members whom nobody looks after have no level of their own, so a tap opens their list.
    if (name === unassigned && !next.clerk_ids)
      page.openMembers(window, '待维护会员（未分配专属客服）', { ...next, query_type: withoutClerk, depot_ids, name });
    else page.openNext(window, { ...next, name });
  },

  openNext: (window: string, next: ServerRecord): void =>
    VekApiUI.openWindow('base', window, { title: '执行情况', content: 'html/task/detail', ...next, task_canwh, task_info }),

  openMembers: (window: string, title: string, query: ServerRecord): void =>
    VekApiUI.openWindow('base', window, { title, content: 'html/task/vip_list', ...query, task_canwh, task_info }),

  openCounter(_counts: ServerRecord, counter: HTMLElement) {
    const query_type = counter.getAttribute('query_type');
    // The counter for bills has an empty `kind`, since it counts no members.
    if (!query_type) return openRebuyBills(page.getQuery());
    VekApiUI.openWindow('base', 'taskVipList', {
      title: counter.title,
      content: 'html/task/vip_list',
      query_type,
      task_canwh,
      ...page.getQuery(),
    });
  },
});
