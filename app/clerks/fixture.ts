import type { Frame } from '@playwright/test';
import { Refusal } from '../../backoffice';
import { enter, expect, pickPhoto, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const userOf = (phone: TestPhone, code: string) => phone.backoffice.db.users.find((user) => user.code === code)!;

export const refusal = (reason: string) => () => {
  throw new Refusal(reason);
};

export const rowOf = (page: Frame, label: string) => page.locator('.form-row', { has: page.getByText(label, { exact: true }) });

export async function answerDialog(dialog: Frame, value: string): Promise<void> {
  await dialog.locator('.ipt').fill(value);
  await dialog.getByText('确定').click();
}

/** Opens the dialog of a row and types a value. */
export async function fillRow(phone: TestPhone, page: Frame, label: string, value: string, shown = value): Promise<void> {
  await rowOf(page, label).click();
  await enter(phone, label, value);
  await expect(rowOf(page, label)).toContainText(shown);
}

/** Opens the chooser of a row and taps these entries. The last one is the choice. */
export async function chooseIn(phone: TestPhone, page: Frame, label: string, ...taps: string[]): Promise<void> {
  const menu = await phone.opened('html/UI/modal_menu_middle', () => rowOf(page, label).click());
  for (const words of taps) await menu.getByText(words, { exact: true }).click();
  await expect(rowOf(page, label)).toContainText(taps.at(-1)!);
}

/** Picks a new photo, and waits until the form shows it: the phone takes a moment to hand it over. */
export async function showNewPhoto(phone: TestPhone, page: Frame, picture?: string): Promise<void> {
  const photo = page.locator('.user-img');
  const former = await photo.getAttribute('loadsrc');
  await page.getByLabel('更换头像').click();
  await pickPhoto(phone, picture);
  await expect(photo).not.toHaveAttribute('loadsrc', former ?? '');
}

/** Logs in at the login page and expects this toast. The page that the test had opened is closed by then. */
export async function logIn(phone: TestPhone, code: string, password: string, answer = '登录成功'): Promise<void> {
  const page = await phone.open('html/login/index', { user: null });
  await page.getByLabel('账号', { exact: true }).fill(code);
  await typeIn(page.getByLabel('密码', { exact: true }), password);
  await phone.expectToast(answer);
  // The login page closes itself after a login. If the test went on earlier, the next page would close too.
  if (answer === '登录成功') await expect.poll(() => phone.windows()).not.toContain('test');
}

export function openClerks(phone: TestPhone, { user = 'manager', edition = 'base' } = {}): Promise<Frame> {
  return phone.open('html/clerk/list', { user, edition, title: '导购管理', params: { rightBtnText: '更多' } });
}

export async function tapOperation(list: Frame, name: string, operation: string): Promise<void> {
  const clerk = list.locator('.clerk', { hasText: name });
  await clerk.getByLabel('操作').click();
  await clerk.getByText(operation).click();
}

/** Opens the page of an operation, and waits after `use` until the list has loaded anew. */
export async function operate(
  phone: TestPhone,
  list: Frame,
  [name, operation, address]: [string, string, string],
  use: (page: Frame) => Promise<unknown>,
): Promise<void> {
  const loads = () => phone.requests('keloBrelService.service.user.PageQueryDepotClerkYJService').length;
  const page = await phone.opened(address, () => tapOperation(list, name, operation));
  const before = loads();
  await use(page);
  await expect.poll(loads).toBeGreaterThan(before);
  await expect.poll(() => phone.windows()).toEqual(['test']);
}
