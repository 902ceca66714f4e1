import type { Frame } from '@playwright/test';
import { day } from '../../backoffice/server/days';
import { expect } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const [clerkId, managerId, officeId] = ['3001', '3002', '3004'];
export const appService = 'com.kelo.appservice.impl';
export const visitService = 'com.kelo.app.service_ckdepot';
export const signService = 'keloBrelService.service.signrecord';
export const officeService = 'keloBrelService.service.office';
export const specialService = 'keloBrelService.service.specialattendance';

/** At first, a test's phone is 44 m from the store and 1.1 km from the office. */
export const places = {
  store: { longitude: 120.1642, latitude: 30.2541 },
  office: { longitude: 120.1739, latitude: 30.2583 },
};

export const moveTo = (phone: TestPhone, at: (typeof places)['store'] | null) =>
  phone.top.evaluate((position) => window.phone!.simulated.position(position), at);

/** Opens the clock-in page as its menu does, because the quiz finds that page by its window's name. */
export async function openClockIn(phone: TestPhone, user = 'clerk', params = {}): Promise<Frame> {
  const opener = await phone.open('html/trial/hello', { user });
  await phone.top.evaluate(() => window.phone!.windows.close('attendance'));
  await expect.poll(() => phone.windows()).not.toContain('attendance');
  const former = phone.top.frames();
  await opener.evaluate(
    (more) => core.VekApiUI.openWindow('base', 'attendance', { title: '打卡', content: 'html/OA/attendance', ...more }),
    params,
  );
  return phone.page('html/OA/attendance', former);
}

export const cellOf = (page: Frame, offset = 0) => page.locator(`.day[val="${day(offset)}"]`);

/** Opens the calendar of the clock-in page at the day that lies `offset` days from today. */
export async function openRecords(phone: TestPhone, offset: number, user = 'clerk'): Promise<Frame> {
  const page = await phone.open('html/OA/attendance', { user, title: '打卡', params: { date: day(offset) } });
  await page.getByText('打卡记录').click();
  return page;
}
