/*
 * Shows one inspector's evaluations at one store through a calendar. For a month the calendar
 * calls `ask`, which loads the figures on the side and returns the request for the days; picking a
 * day then draws what `days` holds for it. `calendar` may name `page` before it is declared,
 * because its callbacks run only after `ready` has started it.
 */
import { $, Dates, definePage, rowsOf, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, onPull, record, text, worded } from 'kit';
import { createRecordCalendar } from '../../../shared/recordCalendar';
import { service } from '../../_monthReport';
import { given, storeLine, visitsOf } from '../../_common';
import { createDays, failure } from '../../_days';

const { params } = device.page;
const days = createDays(`${service}.QueryUserAndDepotDayDetailService`);

const calendar = createRecordCalendar({
  replaces: true,
  keepsDate: true,
  picksFirstDay: true,
  ask({ start }) {
    // A start of 2024-05-01 is sent as the month 2024-05.
    const month = {
      checkuser_id: text(params, 'user_id'),
      query_date: start.slice(0, 7),
      ...given('department_id'),
    };
    page.showFigures(month);
    return { service: days.load, params: month };
  },
  showDay: (day) => page.showDay(days.on(day)),
});

/** What an inspector evaluated at a store, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.store').text(storeLine({ department_name: params.depotName, department_user_id: params.depotCode }));
    // Without a usable `date` parameter the calendar opens on the first day of the current month.
    void calendar.show(Dates.getDate(text(params, 'date')) ?? Dates.getDate(Dates.getCurMonthRange(new Date()).start)!);
    onPull(() => calendar.show());
  },

  showFigures(month: ServerRecord) {
    record({
      service: worded(`${service}.QueryUserAndDepotMonService`, failure),
      query: month,
      fields: (found) => ({ did: visitsOf(found, true) }),
    });
  },

  showDay(found?: ServerRecord) {
    // A day without a record hides the panel and skips the drawing below.
    $('.day-panel').toggleClass('dn', !found);
    if (!found) return;
    draw('.day-panel', 'day', found);
    draw('.items', 'item', rowsOf(Vek.getVal(found, 'itemList', '1')));
  },

  toScoreDetails(item: ServerRecord) {
    const [item_id, log_id, name] = ['item_id', 'log_id', 'name'].map((field) => text(item, field));
    const params = { title: '巡店评价详情', content: 'html/OA/user_score_dateil', item_id, log_id, name };
    VekApiUI.openWindow('base', 'user_score_dateil', params);
  },
});
