import type { Frame } from '@playwright/test';
import { day } from '../../backoffice/server/days';
import { byId } from '../../backoffice/server/lookup';
import { expect } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const tasks = 'MiraBrelService.Task';

/** A task of this kind that runs now and that the first store has yet to finish, with the store's members in it. */
export function runningTask({ backoffice: { db } }: TestPhone, kind = '0') {
  const found = db.careTasks
    .filter((task) => task.kind === kind && task.begin <= day() && task.end >= day())
    .map((task) => {
      const rows = db.taskMembers.filter((row) => row.taskId === task.id);
      const members = rows.map((row) => ({ row, member: byId(db.members, row.memberId)! }));
      return { task, members: members.filter(({ member }) => member.storeId === '101') };
    });
  return found.find(({ members }) => members.some(({ row }) => row.state !== '2'))!;
}

/** Opens the buttons of the first row in sight and calls that member. */
export async function call(phone: TestPhone, list: Frame): Promise<void> {
  await list.locator('[aria-label="更多"]').first().click();
  const templates = await phone.opened('html/vip/choose_sms_template', () => list.getByText('打电话').click());
  await templates.getByText('打电话').click();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');
}

/** The first contact of a day earns a reward, whose pop-up covers the page. */
export async function takeAward(phone: TestPhone): Promise<void> {
  const award = await phone.page('html/common/gold_award');
  await award.getByText('我知道了').click();
  await expect.poll(() => award.isDetached()).toBe(true);
}
