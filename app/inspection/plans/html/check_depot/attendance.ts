import { Dates, definePage, html, listIn, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, request, rowsOf, save, text, today } from 'kit';
import { createClockButtons } from '../../../../attendance/shared/clockButtons';
import { createClockCard, waitFor } from '../../../../attendance/shared/clockCard';
import { hourOf } from '../../../shared/hours';
import { confirmClock, createCalendar, createClockTabs, firstDate, isAtStore } from '../../../../attendance/shared/storeVisit';

type ClockName = '到店' | '离店';

/** Metres from the store within which an inspector can clock. */
const _distance_ = 500;
const { depot_id, report_id, report, eventName } = device.page.params;
const { USERID: user_id } = VekApi.getLoginUser();
const services = 'MiraBrelService.checkDepot';
const visits = { user_id, department_id: depot_id };

const timeOf = (record: ServerRecord, name: string): string => hourOf(text(record, name));

const tellOpener = () => eventName && VekApiUI.sendEvent(eventName, {});

const buttons = createClockButtons<ClockName>(['到店', '离店'], (name) => page.onSign(name));
const card = createClockCard({
  limit: _distance_,
  beyond: '为异常',
  service: 'com.kelo.app.service_ckdepot.VqQueryDepotInfoService',
  params: { depot_id, user_id },
  failure: '获取店铺信息失败',
  address: ['店铺地址：', 'department_add'],
  goesWithoutAddress: true,
  onSite: () => buttons.report([timeOf(report, 'in_date'), timeOf(report, 'out_date')]),
  onNoPosition: () => VekApiUI.confirmPop({ msg: '请先设置店铺位置', sureText: '上传店铺坐标' }, () => page.tryGoIn()),
});
const calendar = createCalendar<true>({
  endsToday: true,
  legend: { done: '已打卡', missing: '未打卡', pending: '待打卡' },
  // A month without a visit may have one by now.
  keeps: (days) => Object.keys(days).length > 0,
  marksOf: (isSigned, day) => ({
    dot: isSigned ? 'done' : day < today() ? 'missing' : day === today() ? 'pending' : undefined,
  }),

  async getSignDatas(month) {
    const { start: beg_date, end: end_date } = Dates.getCurMonthRange(Dates.getDate(`${month}-01`)!);
    const { success, msg, data } = await request(`${services}.QuerySignDateRecordService`, { ...visits, beg_date, end_date });
    if (!success) return { failure: msg || '查询打卡记录失败' };
    return { days: Object.fromEntries((listIn(data) ?? []).flatMap((day) => (dayOf(day) ? [[dayOf(day), true]] : []))) };
  },

  onDayItemClick: (_, date) => page.listRecords(date),
});

const clockOf = (visit: ServerRecord, name: string) => {
  const time = timeOf(visit, name);
  return time ? html`<span>已打卡</span><b class="figure">${time}</b>` : html`<span class="text-3">未打卡</span>`;
};

/** An inspector clocks her arrival at the store that she inspects, and her leaving it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    createClockTabs('巡店打卡', () => calendar.refresh(false));
    void card.doGetDepotInfo();
    void calendar.setDays(firstDate());
  },

  /** The page may have been open since she was somewhere else, so the distance is asked anew. */
  async onSign(name: ClockName): Promise<void> {
    const distance = await waitFor(card.doGetDepotInfo());
    if (distance === undefined || buttons.isSpent(name)) return;
    if (isAtStore(distance, _distance_) && (await confirmClock(name))) await page.addSign(name);
  },

  async addSign(name: ClockName): Promise<void> {
    const saved = await save({
      service: `${services}.SignInOrOutService`,
      params: { report_id, type: name === '到店' ? '0' : '1' },
      failed: '打卡失败',
      unanswered: tellOpener,
    });
    if (!text(saved, 'data')) return;
    tellOpener();
    buttons.spend(name);
    void card.doGetDepotInfo();
    calendar.renewThisMonth();
  },

  listRecords(date: string) {
    list({
      service: `${services}.QuerySignInOrOutRecordService`,
      at: '.records',
      query: { ...visits, date },
      rows: ({ data }) => rowsOf(data).filter((visit) => timeOf(visit, 'in_date') || timeOf(visit, 'out_date')),
      fields: (visit) => ({ arrival: clockOf(visit, 'in_date'), leave: clockOf(visit, 'out_date') }),
      empty: '暂无打卡记录',
    });
  },

  tryGoIn(): void {
    const upload = { title: '上传店铺坐标', content: 'html/depot/uploadAddress', uploadDepotId: depot_id };
    VekApiUI.openWindow('base', 'uploadAddressWin', upload);
  },
});
