/*
 * Runs the form helpers in a browser: one test enters and saves, one fills and locks, one edits a
 * row through the dialog, and one saves from a window opened by another page. Saving is checked by
 * the requests that `phone` has recorded for `trial.SaveProblem`, whose answer must be registered
 * before the commit.
 */
import { choose, expect, test } from '../../../tools/testing';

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
  // The title now passes, so the check stops at the kind. Its input is hidden, so `isMissing`
  // clicks the row, and the menu is open without a tap here.
  await commit.click({ delay: 300 });
  await choose(phone, '卫生');
  await page.getByText('紧急').click();
  await page.locator('.vek-switch').click();
  await page.getByLabel('说明').fill('橱窗');
  await expect(page.locator('.form-count')).toHaveText('2/200');
  await commit.click({ delay: 300 });
  // Untouched rows are sent too, and the title has lost its trailing blank.
  await expect
    .poll(() => phone.requests('trial.SaveProblem'))
    .toEqual([{ title: '灯不亮', kind: '2', day: '', level: '1', notify: '1', remark: '橱窗', attach: '[]' }]);
});

test('a form is filled from a record, and can be locked', async ({ phone }) => {
  const page = await phone.open('html/trial/form', { params: { problem, isReadOnly: true } });
  await expect(page.locator('output').first()).toHaveText('卫生');
  await expect(page.getByLabel('标题')).toBeDisabled();
  for (const control of [page.getByText('一般'), page.locator('.vek-switch')]) await control.click();
  // Level 1 is the chip, notify "1" the switch, which has no text. The clicks above changed
  // neither.
  await expect(page.locator('.checked')).toHaveText(['紧急', '']);
});

test('a row is entered in the dialog, and the enter key leaves the page standing', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  // Not awaited yet: `enter` settles only once the dialog below is answered.
  const entered = page.evaluate(() => {
    core
      .$('#text')
      .html('<form><label class="form-row"><span class="form-label">工号</span><input name="job" value="A"></label></form>');
    return kit.form.enter('job');
  });
  const dialog = await phone.page('html/UI/modal_dialog_input');
  await expect(dialog.locator('.ipt')).toHaveValue('A');
  await dialog.locator('.ipt').fill('A7');
  await dialog.getByText('确定').click();
  expect(await entered).toBe('A7');
  await page.getByLabel('工号').press('Enter');
  // Leaves time for a wrongly submitted form to load the page anew, which would lose the inserted
  // row.
  await page.waitForTimeout(200);
  await expect(page.getByLabel('工号')).toHaveValue('A7');
});

test('the page that has saved and closes is still heard', async ({ phone }) => {
  phone.answer('trial.SaveProblem', () => undefined);
  const below = await phone.open('html/trial/kit');
  await below.evaluate(
    (params) => {
      core.VekApiUI.addEventCallback('onProblemSaved', () => core.$('#text').text('听到了'));
      core.VekApiUI.openWindow('base', 'problem', { title: '问题', content: 'html/trial/form', ...params });
    },
    { problem, footer_file },
  );
  const page = await phone.page('html/trial/form');
  await expect(page.locator('output').first()).toHaveText('卫生');
  // `void` keeps `evaluate` from waiting on a page that is about to close.
  await page.evaluate(() => void core.registry.onFootCommitBtn());
  await expect(below.locator('#text')).toHaveText('听到了');
  await expect.poll(() => phone.windows()).not.toContain('problem');
});
