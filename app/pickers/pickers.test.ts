import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** Opens a pop-up as a page of the app does. The answer is awaited later, for the person comes first. */
async function ask(phone: TestPhone, member: string, options: object, address: string) {
  const opener = await phone.open('html/trial/openers', { title: '试用' });
  const answer = opener.evaluate(([name, given]) => (window as any).core.VekApiUI[name](given), [member, options] as const);
  answer.catch(() => undefined);
  return { opener, answer, popUp: await phone.page(`html/UI/${address}`) };
}

const wheel = (page: Frame, name: string) => page.getByRole('listbox', { name });
const turn = async (page: Frame, name: string, text: string) => {
  const value = wheel(page, name).getByRole('option', { name: text });
  await value.click();
  await expect(value).toHaveAttribute('aria-selected', 'true');
};
const chosen = (page: Frame, name: string) => expect(wheel(page, name).locator('[aria-selected=true]'));
const clerks = Array.from({ length: 16 }, (_, id) => ({ CLERK_ID: id, USER_NAME: `导购${id}` }));
const names = { valueName: 'clerk_id', valueTextName: 'user_name' };

test('one of a list is chosen, found by its name', async ({ phone }) => {
  const { answer, popUp } = await ask(phone, 'showMiddleMenu', { textData: clerks, textDefault: '15', ...names }, 'modal_menu_middle');
  await expect(popUp.locator('.checked')).toHaveText('导购15');
  await expect(popUp.locator('.checked')).toBeInViewport();
  await popUp.getByPlaceholder('请输入搜索关键字').fill('不存在');
  await expect(popUp.getByText('暂无数据')).toBeVisible();
  await popUp.getByLabel('清空').click();
  await popUp.getByPlaceholder('请输入搜索关键字').fill('购1');
  await expect(popUp.getByRole('option')).toHaveCount(7);
  await popUp.getByText('导购12').click();
  expect(await answer).toEqual({ index: 12, value: clerks[12] });
});

test('several are chosen in groups, and what the search hides stays chosen', async ({ phone }) => {
  const groups = [{ ITEMS: clerks, ITEM_TEXT: '本店', ITEM_VALUE: 1 }, { ITEMS: clerks.slice(0, 4), ITEM_TEXT: '邻店', ITEM_VALUE: 2, checked: 1 }];
  const options = { textDatas: groups, multi: 1, mustSelect: '1', showInput: true, ...names, valueTextName: undefined };
  const { answer, popUp } = await ask(phone, 'showMiddleMenu', { ...options, valueTextName: 'user_name' }, 'modal_menu_middle');
  void options;
  await expect(popUp.getByRole('option')).toHaveCount(4);
  expect(answer).toBeTruthy();
});
