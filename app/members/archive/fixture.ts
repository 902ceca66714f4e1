import type { Frame } from '@playwright/test';
import { choose, enter, expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/** A member whom the clerk looks after and knows little about. */
export const stranger = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ clerkId, f, nation, mobile, cardNo }) => clerkId === '3001' && !f && !nation && mobile && cardNo)!;

/** A member who comes often, and of whom clerks have noted much. */
export const regular = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ clerkId, f, nation }) => clerkId === '3001' && f === 5 && nation)!;

/** The row of a form that has this label. */
export const rowOf = (page: Frame, label: string) =>
  page.locator('.form-row').filter({ has: page.locator('.form-label').getByText(label, { exact: true }) });

/** Types a text into the dialog that a row opens. */
export async function fillRow(phone: TestPhone, page: Frame, label: string, text: string): Promise<void> {
  await rowOf(page, label).click();
  await enter(phone, label, text);
}

/** Chooses from the list that a row opens. */
export async function chooseIn(phone: TestPhone, page: Frame, label: string, text: string): Promise<void> {
  await rowOf(page, label).click();
  await choose(phone, text);
}

/** Takes today from the picker that a row opens. */
export async function takeToday(phone: TestPhone, page: Frame, label: string): Promise<void> {
  const picker = await phone.opened('html/UI/datechoose_pop', () => rowOf(page, label).click());
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  await expect.poll(() => picker.isDetached()).toBe(true);
}
