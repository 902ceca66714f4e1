/*
 * Runs the questionnaire list and its details page against a simulated server whose data the tests
 * read and change. The first test follows one questionnaire from the list through saving and back
 * to its locked view. The others open the details page directly with chosen states, to reach a
 * repeated submission, an ended questionnaire and one with more options than letters.
 */
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';

const services = 'mira-service-mobile/api/mobile/questionnaire';
const title = '问卷调研详情';

test('a questionnaire is filled in once, and opens afterwards with the answers', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [{ id, title: name, items }] = db.questionnaires;
  const list = await phone.open('html/questionnaire/wjdy', { title: '调研问卷' });
  await list.getByText('未反馈').first().click();
  const row = list.locator('.row', { hasText: name });
  const page = await phone.opened('html/questionnaire/dy_details', () => row.click());
  const [one, several, free] = [0, 1, 2].map((at) => page.locator('.question').nth(at));
  const save = `${services}/app/saveanswers`;
  const submit = () => tapAgain(page.getByText('提交', { exact: true }));

  // This text is typed before its option is chosen, and is sent with it.
  await one!.getByPlaceholder('请补充').fill('楼下面馆');
  await one!.getByText('点外卖').click();
  // Choosing an option without a field disables the field of the unchosen one, but its text
  // remains for later.
  await expect(one!.getByPlaceholder('请补充')).toBeDisabled();
  await several!.getByText('冰箱').click();
  await several!.getByText('其他').click();
  await several!.getByPlaceholder('请补充').fill('书架');
  // The second tap unticks this option, so the second question sends just the one with "书架".
  await tapAgain(several!.getByText('冰箱'));
  await one!.getByText('其他').click();
  await free!.locator('textarea').fill('多休息');
  // Text that was typed and deleted counts as no answer, so the submission below stops before any
  // request.
  await free!.locator('textarea').fill('');
  await submit();
  await phone.expectToast('请先填写完问卷！');
  expect(phone.requests(save)).toEqual([]);
  await free!.locator('textarea').fill('错开一点');
  // One refusal, after which the page must still hold everything for the next attempt.
  phone.refuse(save, '系统繁忙', 1);
  await submit();
  await phone.expectToast('系统繁忙');
  await submit();
  await phone.expectToast('提交成功');
  // Builds the expected row from the positions of a question and its option.
  const of = (item: number, option: number, option_value = '') => ({
    questionnaire_id: id,
    item_id: items[item]!.id,
    option_id: items[item]!.options[option]!.id,
    option_value,
    user_id: '3001',
  });
  // Index 1, because the refused request was recorded as 0. The rows follow the order of the
  // questions, and the first text was typed before its option was chosen.
  expect(JSON.parse(phone.requests(save)[1]!.dataList)).toEqual([of(0, 3, '楼下面馆'), of(1, 4, '书架'), of(2, 0, '错开一点')]);
  // The details page closes itself after the success toast, which leaves the list's window.
  await expect.poll(() => phone.windows()).toEqual(['test']);

  // The list reloaded under the same tab, where an answered questionnaire no longer belongs.
  await expect(row).toHaveCount(0);
  await list.getByText('已反馈').click();
  await expect(row).toBeVisible();
  await expect(row.getByText('未反馈')).toHaveCount(0);
  const answered = await phone.opened('html/questionnaire/dy_details', () => row.click());
  await expect(answered.locator('.option.active')).toHaveText([/其他/, /其他/]);
  // Empty fields are hidden in the locked view, so the visible ones are those with a text.
  await expect(answered.locator('input:visible').first()).toHaveValue('楼下面馆');
  await expect(answered.locator('input:visible').last()).toHaveValue('书架');
  await expect(answered.locator('textarea')).toHaveValue('错开一点');
  await expect(answered.locator('textarea')).toBeDisabled();
  await expect(answered.getByText('提交', { exact: true })).toBeHidden();
  // A tap on a locked option changes nothing: two options stay active.
  await answered.getByText('点外卖').click();
  await expect(answered.locator('.option.active')).toHaveCount(2);
});

test('a notice opens it as not answered; the server takes no second answers, and what was written stays', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The parameters say "not answered" although the server already holds answers, so the page opens
  // to be filled in.
  const params = { question_id: db.questionnaires[2]!.id, state: 2, item_state: 1 };
  const count = db.surveyAnswers.length;
  const page = await phone.open('html/questionnaire/dy_details', { title, params });
  await page.getByText('偏小').click();
  await page.getByText('面料').click();
  await page.locator('textarea').fill('没有');
  // The request gets lost on its way, so the page can't know the outcome and says so.
  phone.lose(`${services}/app/saveanswers`, 'request');
  await page.getByText('提交', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.option.active').first()).toContainText('偏小');
  await tapAgain(page.getByText('提交', { exact: true }));
  // Submitting again after an unknown outcome first asks the user, and the server refuses once
  // that is confirmed.
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('您已提交过这份问卷');
  await expect(page.locator('.option.active').first()).toContainText('偏小');
  await expect(page.locator('textarea')).toHaveValue('没有');
  // Neither attempt added a row.
  expect(db.surveyAnswers).toHaveLength(count);
});

test('one that has ended is only to be read; its boxes without a text are gone', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = db.questionnaires[0]!;
  // Item state 2 locks the page even though state 2 means that there is no answer.
  const page = await phone.open('html/questionnaire/dy_details', { title, params: { question_id: id, state: 2, item_state: 2 } });
  // Both options are still listed; what disappears is their empty text field.
  await expect(page.getByText('其他')).toHaveCount(2);
  await expect(page.getByPlaceholder('请补充').first()).toBeHidden();
  await expect(page.getByText('提交', { exact: true })).toBeHidden();
  await expect(page.getByText('问卷已结束')).toBeVisible();
  expect(phone.requests(`${services}/app/queryanswers`)).toEqual([{ questionnaire_id: id }]);
});

test('options beyond S have no letter, and a search goes in capitals', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [{ id, items }] = db.questionnaires;
  const [option] = items[0]!.options;
  // Twenty copies of one option, with ids and texts of their own. Position 18 gets "S", and
  // position 19 lies past the end of the letters, where `charAt` gives "".
  items[0]!.options = Array.from({ length: 20 }, (_, at) => ({ ...option!, id: `o${at}`, text: `选项${at + 1}` }));
  const page = await phone.open('html/questionnaire/dy_details', { title, params: { question_id: id, state: 2, item_state: 1 } });
  const letters = page.locator('.question').first().locator('.option-letter');
  await expect(letters.nth(18)).toHaveText('S');
  await expect(letters.nth(19)).toHaveText('');

  const list = await phone.open('html/questionnaire/wjdy', { title: '调研问卷' });
  await typeIn(list.getByPlaceholder('搜索问卷'), ' abc ');
  await expect(list.getByText('暂无数据')).toBeVisible();
  await expect(list.getByPlaceholder('搜索问卷')).toHaveValue('ABC');
  // No tab was tapped, so the state is still that of the first one, 0, recorded as text.
  expect(phone.requests(`${services}/app/query`).at(-1)).toMatchObject({ query_search: 'ABC', feedback_state: '0' });
});
