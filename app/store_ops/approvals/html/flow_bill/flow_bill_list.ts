/*
 * Drives a list of approval documents with one tab for waiting and one for decided ones. Each
 * request combines the chosen types, the search text, the tab, the paging and whatever `period`
 * adds. Search and filter first change their module variable and then reload, so the next query
 * picks up the new value. `ready` has to run before them, because it creates the list that they
 * reload.
 */
import { $, type Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, number, shortTime, text } from 'kit';
import { checks, discountedBill, isRunning, mallActivity, stateLook, waiting } from '../../_flow';
import { isUnsent } from '../../_unsentDecisions';

const allTypes = '-2';
/** The ids of the chosen types, joined by commas. */
let typeId: string | number = allTypes;
let searched = '';
/**
 * Set by each query and read later, so that the count in the tab and the detail window go by the
 * tab last asked for.
 */
let qryType = waiting;
let documents: List<ServerRecord>;

/** The documents that wait for the user's decision, and those that the user has decided. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    documents = list({
      service: `${checks}.PageQueryBIllFlowByUserService`,
      tabs: { 待审批: waiting, 已审批: '1' },
      pageSize: 15,
      query({ tab, page: pageIndex, size: pageSize, dates }) {
        qryType = tab;
        const v1 = { typeId, qryType, search: searched, pageIndex, pageSize, ...page.period(dates) };
        return { v1, pageIndex, pageSize };
      },
      fields: (row) => ({
        look: stateLook(row),
        date: shortTime(text(row, 'BILL_SETDATE')),
        isUnsent: number(row, 'TYPE_ID') === discountedBill && !isRunning(row) && isUnsent(text(row, 'P0670_ID')),
      }),
      loaded({ page: pageIndex, total }) {
        // Just the first page of the waiting tab sets the count: a total of 12 gives 待审批(12), and
        // loading page 2 leaves it alone.
        if (qryType === waiting && pageIndex === 1) $(`.vektab[val="${waiting}"] .vektabname`).text(`待审批(${total})`);
      },
    });
    // The list keeps its position, so that the user can decide one document after the other.
    VekApiUI.addEventCallback('refresh', documents.refresh);
  },

  refresh: () => documents.reload(),

  /** Further parameters of an edition. */
  period: (_dates: Partial<Dates.DayRange>): ServerRecord => ({}),

  doSearch() {
    const box = $('.input-con .ipt');
    searched = String(box.val()).trim();
    box.val(searched).trigger('input');
    page.refresh();
  },

  async toChooseFilter() {
    const answer = await VekApiUI.ask({
      url: 'html/flow_bill/search_filter',
      name: 'flowBillSearchFilter',
      eventName: 'onflowBillSearchFilterChoosed',
      params: { filters: { typeId: typeId === allTypes ? '' : typeId } },
    });
    if (answer === undefined) return;
    // A tap beside the panel removes the filter.
    typeId = answer === -1 ? Number(allTypes) : text(answer, 'typeId') || allTypes;
    // The number -2 and the string '-2' both stand for no filter, hence the comparison as strings.
    $('.input-btn').toggleClass('text-accent', String(typeId) !== allTypes);
    page.refresh();
  },

  onItemClick(row: ServerRecord) {
    const flow_type = number(row, 'TYPE_ID');
    // Types 0 to 49 and the two named ones open a detail window; any other ends in the toast.
    if (!((flow_type >= 0 && flow_type <= 49) || [mallActivity, discountedBill].includes(flow_type)))
      return void VekApiUI.showToast('该类型单据审批正在开发中,暂时无法查看');
    VekApiUI.openWindow('base', 'flow_bill_detail', {
      title: '单据详情',
      content: 'html/flow_bill/flow_bill_detail',
      p0670_id: text(row, 'P0670_ID'),
      flow_type,
      qryType,
      step_id_current: text(row, 'STEP_ID_CURRENT'),
    });
  },
});
