import { expect, test } from '../../../tools/testing';

const footer_file = 'html/templates/foot_commit_btn';
const problem = { TITLE: ' 灯不亮 ', kind: 2, kind_name: '卫生', level: 1, notify: '1', remark: '橱窗' };

test('a form tells what is missing in its order, and sends every kind of row by its name', async ({ phone }) => {
  phone.answer('trial.SaveProblem', () => undefined);
  const page = await phone.open('html/trial/form', { title: '问题', params: { footer_file } });
  const commit = (await phone.page('base')).locator('#footer .btn');
  await commit.click({ delay: 300 });
  await expect(phone.top.getByText('请输入标题')).toBeVisible();
  await expect(page.getByLabel('标题')).toBeFocused();
  await page.getByLabel('标题').fill('灯不亮 ');
  await commit.click({ delay: 300 });
  await (await phone.page('html/UI/modal_menu_middle')).getByText('卫生').click();
  await page.getByText('紧急').click();
  await page.locator('.vek-switch').click();
  await page.getByLabel('说明').fill('橱窗');
  await expect(page.locator('.form-count')).toHaveText('2/200');
  await commit.click({ delay: 300 });
  await expect
    .poll(() => phone.requests('trial.SaveProblem'))
    .toEqual([{ title: '灯不亮', kind: '2', day: '', level: '1', notify: '1', remark: '橱窗', attach: '[]' }]);
});

test('a form is filled from a record, and can be locked', async ({ phone }) => {
  const page = await phone.open('html/trial/form', { params: { problem, isReadOnly: true } });
  await expect(page.locator('output').first()).toHaveText('卫生');
  await expect(page.getByLabel('标题')).toBeDisabled();
  for (const control of [page.getByText('一般'), page.locator('.vek-switch')]) await control.click();
  await expect(page.locator('.checked')).toHaveText(['紧急', '']);
});
