/** What every clock for a visit to a store takes, beside its card and buttons. The style sheet is `storeVisit.css`. */
export { createCalendar } from '../_calendar';
export { confirmClock, createClockTabs, isAtStore } from '../_clocking';
export { firstDate } from '../_days';
