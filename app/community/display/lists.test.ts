/*
 * Checks what the review lists ask the server for and what they show of the reply. The first test
 * follows the date range, tab and search text through successive requests, and the second the
 * numbers on the tabs. Both also count the requests, so that one too many or too few is noticed.
 */
import { expect, tapAgain, test } from '../../../tools/testing';
import { display, pageOf } from './fixture';

test('a reviewer narrows his tasks, and a change of the tab shows all dates again', async ({ phone }) => {
  const tasks = await phone.open(pageOf('display_task_approval'), { user: 'supervisor', title: '陈列任务审核' });
  const sent = () => phone.requests(display('displayTaskCheck')).at(-1);
  const year = new Date().getFullYear();
  // The full range runs from five years back to the end of this year: in 2025 it is
  // 2020-01-01,2025-12-31.
  const all = `${year - 5}-01-01,${year}-12-31`;
  await expect.poll(sent).toMatchObject({ type: '0', date: all, pageIndex: '1', pageSize: '15' });
  await tasks.getByText('上月').click();
  // In January the month index becomes -1, which `Date` turns into December of the year before.
  const first = new Date(year, new Date().getMonth() - 1, 1);
  const month = `${first.getFullYear()}-${String(first.getMonth() + 1).padStart(2, '0')}`;
  await expect.poll(sent).toMatchObject({ date: expect.stringMatching(`^${month}-01,${month}-(28|29|30|31)$`) });
  await expect(tasks.locator('.date-types-txt')).toContainText(`${month.replace('-', '/')}/01`);
  await tasks.getByText('含待审核').click();
  await expect.poll(sent).toMatchObject({ type: '1', date: all });
  await expect(tasks.locator('.vek-op.checked')).toHaveText('不限');
  // The spaces around the word must be gone from both the request and the field.
  await tasks.locator('input').fill(' 橱窗 ');
  await tasks.locator('.search-ico').click();
  await expect.poll(sent).toMatchObject({ searchKey: '橱窗' });
  await expect(tasks.locator('input')).toHaveValue('橱窗');
  const asked = () => phone.requests(display('displayTaskCheck'));
  // The four requests come from opening the page, choosing the month, changing the tab and
  // searching. A tap on the tab already chosen asks once more.
  expect(asked()).toHaveLength(4);
  await tapAgain(tasks.getByText('含待审核'));
  await expect.poll(asked).toHaveLength(5);

  const days = tasks.locator('.date-types-txt');
  const picker = await phone.opened('html/UI/datechoose_pop', () => tapAgain(tasks.getByText('自定义')));
  await picker.getByText('确定').click();
  await expect(days).toHaveText(/^\d{4}\/\d\d\/\d\d ~/);
  await phone.opened('html/UI/datechoose_pop', () => tapAgain(days.getByRole('button')));
});

test('the counts of the tabs are read from wherever the reply holds them', async ({ phone }) => {
  // The counts arrive as JSON text nested in the head of the reply. Tabs without a count show 0.
  const counts = JSON.stringify({ WAITCHANGE: 4, WAITCHECK: 5 });
  phone.answer(display('waittingForPassTask'), () =>
    Response.json({ success: true, data: { data: [], total: 0 }, head: { head: [counts] } }),
  );
  const reports = await phone.open(pageOf('display_list'), { user: 'office', title: '陈列任务审批', params: { taskid: '7801' } });
  await expect(reports.locator('.vektab')).toHaveText(['待整改(4)', '待审核(5)', '待审批(0)', '已通过(0)', '待反馈(0)']);
  await tapAgain(reports.locator('.vektab').last());
  const asked = () => phone.requests(display('waittingForPassTask'));
  await expect.poll(() => asked().at(-1)).toMatchObject({ type: '5', taskId: '7801' });
  // Opening the page and changing the tab make one request each, and tapping the chosen tab again
  // makes the third.
  expect(asked()).toHaveLength(2);
  await tapAgain(reports.locator('.vektab').last());
  await expect.poll(asked).toHaveLength(3);
});
