/*
 * Shows one store's reports by month and, for the chosen day, its staff's clock times. The store's
 * head is drawn from the page parameters alone. `months` asks for the reports and passes each
 * shown day to `showAttendance`, which fills the staff section through `askLatest`. Both requests
 * use the same `depot_id`.
 */
import { $, Dates, definePage, loadImageUrl, onSlideIcoClick, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, latest, number, onPull, rowsOf, text } from 'kit';
import { hourOf } from '../../../shared/hours';
import { storeCard } from '../../../shared/storeCard';
import { clocksOf } from '../../_clocks';
import { createReportMonths, openReport } from '../../_months';
import { rememberReplies } from '../../_replies';

const { depot_id, depot_info, date } = device.page.params;
const services = 'keloBrelService.serviceCkdepot';

const months = createReportMonths({
  service: `${services}.VqCheckDeportByTimeQueryService`,
  params: (end_date) => ({ depot_id, end_date }),
  failure: '获取巡店报告记录失败',
  fields: clocksOf,
  picksFirstDay: true,
  // `page` is declared further down, so this must not run before the module has been evaluated;
  // `ready` starts the months.
  onDay: (day) => page.showAttendance(day),
});
const attendance = rememberReplies(`${services}.ClockCountDepotByUserQueryService`);
const askLatest = latest(attendance.ask);

/** One store's reports by month, and who worked there on the chosen day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    loadImageUrl($('.store').html(storeCard(depot_info, { canCall: true })));
    // Without a usable `date` the page starts at today.
    void months.show(Dates.getDate(date) ?? new Date());
    onPull(() => {
      // Remembered replies go first, so that attendance asked for during the renewal isn't
      // answered from them.
      attendance.forget();
      months.renew();
    });
  },

  toInspectRecord: (report: ServerRecord) => openReport(report),

  /** Loads the staff even if their section is folded, because its head shows how many they are. */
  async showAttendance(end_date: string) {
    // The dash replaces the previous day's count, and stays if the request fails.
    $('.usernum').text('-');
    const place = $('.attend-users').empty().addClass('loading');
    const result = await askLatest(end_date, { department_id: depot_id, end_date });
    if (!result) return;
    place.removeClass('loading');
    if (!result.success) return void place.append(failureBlock('nodata failed', result, () => page.showAttendance(end_date)));
    const users = rowsOf(result.data);
    // The count may stand beside the data or within it; a 0 in the first place also leads to the
    // second.
    $('.usernum').text(number(result, 'usernum') || number(result.data, 'usernum'));
    draw(place, 'attend-user', users, (user) => ({
      on: hourOf(text(user, 'in_date')),
      off: hourOf(text(user, 'out_date')),
    }));
    if (!users.length) place.html('<div class="nodata">暂无考勤数据</div>');
  },

  showAttendUsers: (_: unknown, head: HTMLElement) => void onSlideIcoClick(head),

  toUserAttendRecord(attend_user: ServerRecord) {
    const user_id = text(attend_user, 'user_id');
    if (!user_id) return;
    const params = { title: '打卡情况', content: 'html/OA/attendance_records', user_id, attend_user };
    VekApiUI.openWindow('base', 'attendance_records', params);
  },
});
