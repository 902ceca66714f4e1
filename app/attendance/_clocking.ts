// What the pages for clocking have in common besides their card.
import { $, VekApiUI } from 'core';
import { today } from 'kit';
import { isWithin, limitText } from './shared/distance';

/**
 * Makes a tab for the clock and one for the calendar. The page's `tabs` has a pane for each. Every tap on the calendar's tab
 * calls `onRecords`, which draws the calendar.
 */
export function createClockTabs(name: string, onRecords: () => unknown): void {
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: [{ name }, { name: '打卡记录' }],
    onTabClick: (tab) => void ($(tab).index() === 1 && onRecords()),
  });
}

/** Whether the user is near enough to a store to clock there. If not, he is told. */
export function isAtStore(distance: number, limit: number): boolean {
  if (!isWithin(distance, limit)) void VekApiUI.showToast(`请在店铺${limitText(limit)}内打卡`);
  return isWithin(distance, limit);
}

/** Asks a question. If the user answers it only on a later day, which has its own clocks, the answer doesn't count, and he is told. */
export async function answerOfToday<T>(ask: () => Promise<T>): Promise<T | undefined> {
  const asked = today();
  const answer = await ask();
  return !answer || asked === today() ? answer : void VekApiUI.showToast('已是新的一天，请重新打卡');
}

export const confirmClock = (name: string) =>
  answerOfToday(() => VekApiUI.confirmPop({ title: `${name}提示`, showHead: true, msg: '确定打卡?' }));
