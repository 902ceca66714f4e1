// What the pages on which people clock have in common beside their card.
import { $, VekApiUI } from 'core';
import { today } from 'kit';
import { isWithin, limitText } from './shared/distance';

/** The page's `tabs` has a pane for the clock and one for the calendar, which `onRecords` is to draw at each tap. */
export function createClockTabs(name: string, onRecords: () => unknown): void {
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: [{ name }, { name: '打卡记录' }],
    onTabClick: (tab) => void ($(tab).index() === 1 && onRecords()),
  });
}

/** Whether somebody is near enough to a store to clock there. If not, he is told. */
export function isAtStore(distance: number, limit: number): boolean {
  if (!isWithin(distance, limit)) void VekApiUI.showToast(`请在店铺${limitText(limit)}内打卡`);
  return isWithin(distance, limit);
}

/** Whether it is still the day on which somebody began to clock: the next one has its own clocks. If not, he is told. */
export function isStillDay(day: string): boolean {
  if (day !== today()) void VekApiUI.showToast('已是新的一天，请重新打卡');
  return day === today();
}

/** The answer to a question, but not to one of yesterday. */
export async function answerOfToday<T>(ask: () => Promise<T>): Promise<T | undefined> {
  const asked = today();
  const answer = await ask();
  return !answer || isStillDay(asked) ? answer : undefined;
}

export const confirmClock = (name: string, msg = '确定打卡?') =>
  answerOfToday(() => VekApiUI.confirmPop({ title: `${name}提示`, showHead: true, msg }));
