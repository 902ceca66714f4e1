import { definePage, VekApiUI } from 'core';
import { save, text } from 'kit';
import { confirmClock, createClockTabs, isAtStore } from '../../_clocking';
import { firstDate } from '../../_days';
import { userId, visitService } from '../../_services';
import { createClockButtons } from '../../shared/clockButtons';
import { createClockCard, waitFor } from '../../shared/clockCard';
import { createVisitMonth } from './_visitMonth';

/** Metres from the store within which a visitor can clock. */
const radius = 500;
const { depot_id } = device.page.params;
const visit = { depot_id, user_id: userId };

const buttons = createClockButtons<string>(['到店', '离店'], (type) => page.onSign(type));
const calendar = createVisitMonth(visit);
const card = createClockCard({
  limit: radius,
  beyond: '为异常',
  service: `${visitService}.VqQueryDepotInfoService`,
  params: visit,
  failure: '获取店铺信息失败',
  address: ['店铺地址：', 'department_add'],
  onSite: (store) => buttons.report([text(store, 'in_date'), text(store, 'out_date')]),
  onNoPosition: () => VekApiUI.confirmPop({ msg: '请先设置店铺位置', sureText: '上传店铺坐标' }, () => page.tryGoIn()),
});

/** An inspector clocks his arrival at a store and his leaving it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    createClockTabs('巡店打卡', () => calendar.refresh(false));
    void card.doGetDepotInfo();
    void calendar.setDays(firstDate());
  },

  async onSign(type: string): Promise<void> {
    const distance = await waitFor(card.doGetDepotInfo());
    if (distance === undefined || buttons.isSpent(type)) return;
    if (isAtStore(distance, radius) && (await confirmClock(type))) await page.addSign(type);
  },

  async addSign(type: string): Promise<void> {
    const saved = await save({
      service: `${visitService}.VqAddUserLogClockinService`,
      params: { ...visit, type },
      failed: '打卡失败',
    });
    if (!text(saved, 'data')) return;
    buttons.spend(type);
    void card.doGetDepotInfo();
    calendar.renewThisMonth();
  },

  tryGoIn(): void {
    const upload = { title: '上传店铺坐标', content: 'html/depot/uploadAddress', uploadDepotId: depot_id };
    VekApiUI.openWindow('base', 'uploadAddressWin', upload);
  },
});
