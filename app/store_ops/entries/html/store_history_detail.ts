import { $, Brel, definePage, getParameter, onVekOpClick, VekApi, VekApiUI } from 'core';
import { draw, list, type List, text } from 'kit';
import { slots, slotTabs } from '../_slots';

const depotId = VekApi.getLoginUser().DEPARTID;
const date = getParameter('date');

/** The ids of the chosen clerks, joined by ","; empty for all clerks. */
let clerkIds = '';
let entries: List<any>;

/** The entries of one day: the clerk, the number of visitors and the time. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    slotTabs();
    $('.date').text(date);
    entries = list({
      service: 'mira-service-mobile/api/mobile/entershop/page/detail',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: timeType }) => ({
        pageIndex,
        pageSize,
        depotId,
        clerkIds,
        timeType,
        startDate: date,
        endDate: date,
      }),
      fields: (row) => ({ hours: slots[text(row, 'TIME_TYPE')] ?? '其他时间' }),
      loaded({ page: nth, rows, result, list: place }) {
        if (nth === 1 && rows.length) draw($('<div>').prependTo(place), 'sums', result.data.summary);
      },
    });
  },

  take(option: HTMLElement, ids: string, names: string) {
    onVekOpClick(option);
    clerkIds = ids;
    $('.names').text(names);
    entries.reload();
  },

  showAllClerks: (_record: unknown, option: HTMLElement) => page.take(option, '', ''),

  /** If the user leaves the picker, the former choice stays. */
  async chooseClerks(_record: unknown, option: HTMLElement) {
    const chosen = await Brel.chooseClerk({ depot_id: depotId, multi: 1 });
    if (chosen) page.take(option, text(chosen, 'clerk_id'), text(chosen, 'clerk_names').replaceAll(',', '、'));
  },
});
