import { $, Dates, definePage, loadImageUrl, onSlideIcoClick, type ServerRecord, VekApiUI } from 'core';
import { list, number, onPull, text } from 'kit';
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
  onDay: (day) => page.showAttendance(day),
});
const attendance = rememberReplies(`${services}.ClockCountDepotByUserQueryService`);

/** One store's reports by month, and who worked there on the chosen day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    loadImageUrl($('.store').html(storeCard(depot_info, { canCall: true })));
    void months.show(Dates.getDate(date) ?? new Date());
    onPull(() => {
      attendance.forget();
      months.renew();
    });
  },

  toInspectRecord: (report: ServerRecord) => openReport(report),

  showAttendance(end_date: string) {
    $('.usernum').text('-');
    list({
      service: (asked) => attendance.ask(end_date, asked),
      at: '.attend-users',
      row: 'attend-user',
      query: { department_id: depot_id, end_date },
      empty: '暂无考勤数据',
      fields: (user) => ({ on: hourOf(text(user, 'in_date')), off: hourOf(text(user, 'out_date')) }),
      loaded: ({ result }) => $('.usernum').text(number(result, 'usernum')),
    });
  },

  showAttendUsers: (_: unknown, head: HTMLElement) => void onSlideIcoClick(head),

  toUserAttendRecord(attend_user: ServerRecord) {
    const user_id = text(attend_user, 'user_id');
    if (!user_id) return;
    const params = { title: '打卡情况', content: 'html/OA/attendance_records', user_id, attend_user };
    VekApiUI.openWindow('base', 'attendance_records', params);
  },
});
