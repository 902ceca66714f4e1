/*
 * Lists the people of a store with a small calendar of their shifts for one month. The month head
 * holds the month, and both the query and the cells read it from there. A change of month reloads
 * the list, which `ready` must have created by then.
 */
import { Dates, definePage, html, type Markup, onSlideIcoClick, type ServerRecord, Vek, VekApiUI } from 'core';
import { datesOfWeeks, dayOf, type List, list, worded } from 'kit';
import { monthOf } from '../../_days';
import { createMonthHead } from '../../_monthHead';
import { depotId } from '../../_user';

const month = createMonthHead(new Date(), () => people.reload());
let people: List<ServerRecord>;

/** A person's days of the month. Each entry of `arrange` is a day and its shifts: "2024-05-20/早班,晚班". */
function setPersonCalender(person: ServerRecord): Markup {
  const arrange = Vek.getJson(Vek.getVal(person, 'arrange', '1'));
  // Anything but an array counts as no entries, so the days are still drawn, just without shifts.
  const entries = (Array.isArray(arrange) ? arrange : []).map((entry) => String(entry).split('/'));
  const cells = datesOfWeeks(Dates.getCurMonthRange(Dates.getDate(month())!)).map((date) => {
    // If a day has several entries, the first one counts.
    const planned = entries.find(([day]) => day === dayOf(date));
    // An entry without names still marks its day as planned, but adds no notes.
    const names = Vek.isNullOrEmpty(planned?.[1]) ? [] : planned![1]!.split(',');
    const look = `${planned ? 'planned' : ''} ${monthOf(date) === month() ? '' : 'disabled'}`;
    return html`<div class="day ${look}" val="${dayOf(date)}">${date.getDate()}${names.map((name) => html`<span class="day-note">${name}</span>`)}</div>`;
  });
  return html`${cells}`;
}

/** The enabled plan of the user's store, person by person. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    people = list({
      service: worded('com.kelo.web.service.indexAssignment.QueryPlanshiftdetailService', '获取店铺人员失败'),
      // A function, so that a reload asks for the month chosen now.
      query: () => ({ data_time: month(), depot_id: depotId }),
      fields: (person) => ({ days: setPersonCalender(person) }),
      empty: '本月暂无排班或排班未启用',
    });
  },

  showAttendUsers: (_record: unknown, head: HTMLElement) => onSlideIcoClick(head),
});
