import type { Frame } from '@playwright/test';
import { expect, reply } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const idsIn = (list: Frame) => list.locator('.row').evaluateAll((rows) => rows.map((row) => row.getAttribute('vip_id')!));

/** Taps these values in the side filter of a list, each in its group, and confirms. */
export async function filterBy(phone: TestPhone, list: Frame, address: string, values: Record<string, string>): Promise<void> {
  const former = phone.top.frames();
  await list.getByText('筛选', { exact: true }).click();
  const panel = await phone.page(address, former);
  for (const [group, value] of Object.entries(values)) await panel.getByLabel(group).getByText(value, { exact: true }).click();
  await panel.getByText('确定').click();
  await expect.poll(() => panel.isDetached()).toBe(true);
}

/** Chooses a clerk in the list that a change of the exclusive clerk has opened. */
export async function giveTo(phone: TestPhone, name: string): Promise<void> {
  await (await phone.page('html/main/choose_clerk_list')).locator('.row', { hasText: name }).click();
  await reply(phone, '确定要将所选会员的专属导购更改为');
  await phone.expectToast('修改成功');
}

/**
 * From now on the service says that it has `total` members, and gives a hundred at a time at most. With `upTo` it runs out of
 * rows early.
 */
export function answerSparingly(phone: TestPhone, service: string, total: number, upTo = total): string[] {
  const members = phone.backoffice.db.members.filter(({ mobile }) => mobile).slice(0, upTo);
  phone.answer(service, ({ number }) => {
    const size = Math.min(100, number('pagesize'));
    const rows = members.slice((number('pageindex') - 1) * size).slice(0, size);
    return {
      data: rows.map(({ id, name, mobile, cardNo }) => ({ vip_id: id, vip_name: name, vip_phone: mobile, card_id: cardNo })),
      total,
    };
  });
  return members.map(({ id }) => id);
}

/** The parameters of the window that `tap` opens. */
export async function openedBy(phone: TestPhone, tap: () => Promise<unknown>): Promise<Record<string, any>> {
  const former = phone.top.frames();
  await tap();
  return (await phone.page('base', former)).evaluate(() => device.page.params);
}
