import { $, Brel, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, list, type List, oneAtATime, rowsOf, text } from 'kit';
import { deleteRecord, type InspectionHistoryRecord, openRecord } from '../../../shared/records';
import { historyFields } from '../../_history';

const { department_id } = device.page.params;
const any = '-2';
const kinds = { 全部: any, 计划巡店: '1', 自由巡店: '2' };
const unfiltered = { beg_date: any, end_date: any, state_value: any, ch_item_id: any, plan_id: any };

let filter = unfiltered;
/** The tab for which the filter was chosen. Each tab begins without a filter. */
let filtered = '';
let records: List<InspectionHistoryRecord>;

function setFilter(tab: string, chosen = unfiltered): void {
  [filter, filtered] = [chosen, tab];
  $('.input-btn').toggleClass(
    'text-accent',
    Object.values(chosen).some((value) => value !== any),
  );
}

const at = (day: string, time: string) => (day === any ? any : `${day} ${time}`);
const daysOf = ({ start, end }: Dates.DayRange) => `${start},${end}`;

function datesToChoose() {
  const now = new Date();
  const today = Dates.format(now, 'yyyy-MM-dd');
  return [
    { name: '今日', value: `${today},${today}` },
    { name: '本周', value: daysOf(Dates.getCurWeekRange(now)) },
    { name: '本月', value: daysOf(Dates.getCurMonthRange(now)) },
    { name: '本年', value: daysOf(Dates.getCurYearRange(now)) },
    { name: '自定义', value: '-1', valueType: 'date' },
  ];
}

/** The options that the server offers for a filter group. Without them the group offers only "all". */
async function choices(ask: (fields: ServerRecord) => Promise<any>, idField: string, nameField: string, more = {}) {
  const result = await ask({ pageIndex: 1, pageSize: 100000, department_id, ...more });
  if (!result.success) void VekApiUI.showToast(result.msg || '查询数据失败');
  return rowsOf(result.success && result.data).flatMap((record) => {
    const [value, name] = [text(record, idField), text(record, nameField)];
    return value && name ? { value, name } : [];
  });
}

/** Everything that was found in a store, by a plan or without one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    records = list({
      service: Brel.checkDepot.getHistory,
      at: '.records',
      tabs: kinds,
      pageSize: 15,
      query({ page: pageIndex, size: pageSize, search, tab }) {
        if (tab !== filtered) setFilter(tab);
        const dates = { beg_date: at(filter.beg_date, '00:00:00'), end_date: at(filter.end_date, '23:59:59') };
        return { pageIndex, pageSize, ...filter, ...dates, department_id, if_all: tab, search };
      },
      // A record that is neither a report nor a question shows its own type.
      fields: (record) => ({ ...historyFields(record), hasLines: true }),
    });
  },

  /** Takes the filter away, so that the search covers all records of the tab again. */
  doSearch() {
    setFilter(filtered);
    records.reload();
  },

  chooseFilter: oneAtATime(async () => {
    const tab = filtered;
    const { getDepotCheckPlans, getDepotQuestionItems } = Brel.checkDepot;
    const [items, plans] = await covered(
      Promise.all([
        tab !== kinds.计划巡店 && choices(getDepotQuestionItems, 'CH_ITEM_ID', 'NAME', tab === any ? { if_filter: '1' } : {}),
        tab !== kinds.自由巡店 && choices(getDepotCheckPlans, 'PLAN_ID', 'TITLE', { if_filter: '1' }),
      ]),
    );
    const chosen = Object.entries(filter).map(([name, value]) => [name, value === any ? '' : value]);
    const selectFilters = Object.fromEntries(chosen);
    const answer = await Brel.chooseRightSlideFilters({
      filterName: 'colligationHistoryFilter',
      expandAll: '1',
      selectFilters: { ...selectFilters, check_date_beg: selectFilters.beg_date, check_date_end: selectFilters.end_date },
      items: [
        { code: 'check_date', name: '巡店时间', type: 'range', items: datesToChoose() },
        { code: 'state_value', name: '状　　态', items: { 待整改: '1', 待审核: '2', 整改完成: '3', 无需整改: '4' } },
        ...(items ? [{ code: 'ch_item_id', name: '巡店项目', items }] : []),
        ...(plans ? [{ code: 'plan_id', name: '巡店计划', items: plans }] : []),
      ],
    });
    if (!answer) return;
    const said = (name: string) => text(answer, name) || any;
    setFilter(tab, {
      beg_date: said('check_date_beg'),
      end_date: said('check_date_end'),
      state_value: said('state_value'),
      ch_item_id: said('ch_item_id'),
      plan_id: said('plan_id'),
    });
    records.reload();
  }),

  openRecord,

  async deleteRecord(record: InspectionHistoryRecord) {
    // The list is read anew. If the row were only hidden, the next page would be shifted by one.
    if (await deleteRecord(record)) records.refresh();
  },
});
