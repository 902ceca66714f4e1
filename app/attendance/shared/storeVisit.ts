// The clock of a visit to a store: the card with its distance, the buttons for arriving and leaving, and the calendar. The
// page has the markup of html/OA/depot_attendce; its look is in storeVisit.css.
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { onDoubt, onNewDay, save, text } from 'kit';
import type { Calendar } from '../_calendar';
import { confirmClock, createClockTabs, isAtStore } from '../_clocking';
import { firstDate } from '../_days';
import { createClockButtons } from './clockButtons';
import { createClockCard } from './clockCard';

export { createCalendar } from '../_calendar';

const clocks = ['到店', '离店'] as const;
type VisitClock = (typeof clocks)[number];

interface StoreVisit {
  calendar: Calendar;
  /** The times of arrival and departure that the server knows; empty where there is none. */
  timesOf(store: ServerRecord): string[];
  /** The service and the parameters that save a clock. */
  saving(name: VisitClock): Pick<Parameters<typeof save>[0], 'service' | 'params'>;
  /** For clocks that belong to a report and not to the day: reads the report anew, for `timesOf`. */
  readReport?(): Promise<unknown>;
  onClocked?(): void;
  /** If no address is found, the phone's coordinates are enough. */
  goesWithoutAddress?: boolean;
}

/** The distance from the store within which a visitor can clock. */
const radiusMetres = 500;

/** Makes the page on which the user clocks his visit to the store `depot_id`. */
export function defineStoreVisit({ calendar, timesOf, saving, readReport, onClocked, goesWithoutAddress }: StoreVisit) {
  const { depot_id } = device.page.params;
  const buttons = createClockButtons<VisitClock>([...clocks], (name) => page.onSign(name));
  const card = createClockCard({
    limit: radiusMetres,
    beyond: '为异常',
    service: 'com.kelo.app.service_ckdepot.VqQueryDepotInfoService',
    params: { depot_id, user_id: VekApi.getLoginUser().USERID },
    failure: '获取店铺信息失败',
    address: ['店铺地址：', 'department_add'],
    goesWithoutAddress,
    onSite: (store) => buttons.report(timesOf(store)),
    onNoPosition: () => VekApiUI.confirmPop({ msg: '请先设置店铺位置', sureText: '上传店铺坐标' }, () => page.tryGoIn()),
  });

  const page = definePage({
    ready() {
      VekApiUI.initLayout();
      createClockTabs('巡店打卡', () => calendar.refresh(false));
      void card.doGetDepotInfo();
      void calendar.setDays(firstDate());
      onDoubt(page.showClocks);
      if (!readReport) onNewDay(buttons.forget);
    },

    /** The visitor may have clocked although no answer came, or on another phone: the buttons come back once that is known. */
    async showClocks(): Promise<void> {
      buttons.forget();
      await readReport?.();
      void card.doGetDepotInfo();
      calendar.renewThisMonth();
    },

    async onSign(name: VisitClock): Promise<void> {
      const distance = await card.findDistance();
      if (distance === undefined || buttons.isSpent(name)) return;
      if (isAtStore(distance, radiusMetres) && (await confirmClock(name))) await page.addSign(name);
    },

    async addSign(name: VisitClock): Promise<void> {
      const saved = await save({ ...saving(name), failed: '打卡失败', repeatable: true });
      if (!text(saved, 'data')) return;
      onClocked?.();
      buttons.spend(name);
      void card.doGetDepotInfo();
      calendar.renewThisMonth();
    },

    tryGoIn(): void {
      const upload = { title: '上传店铺坐标', content: 'html/depot/uploadAddress', uploadDepotId: depot_id };
      VekApiUI.openWindow('base', 'uploadAddressWin', upload);
    },
  });
  return page;
}
