/*
 * Plays through tests on a simulated phone and checks both what the page shows and what the back
 * office's database holds. A test usually shapes an exam first, then opens the page, taps options
 * and compares the marks with `sending.answers`, where a user's chosen option ids are kept by
 * question id. Requests to single services are held, lost or refused on the way, to fix the moment
 * at which something goes wrong. The database objects are changed in place, so this has to happen
 * before the page loads its questions.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { Refusal } from '../../../backoffice/server/service';
import { asked, choose, dismiss, expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { clerkId } from './fixture';

/**
 * The common start of the service paths. The tests append the rest, such as `/save/answer`, to
 * pick the requests that they count or disturb.
 */
const exams = 'mira-service-mobile/api/mobile/examscheme/app';
const openList = (phone: TestPhone) =>
  phone.open('html/study/online_test', {
    title: '线上测试',
    params: { rightBtnIcon: [{ icon: 'icon-eb27', val: 'state_filter', type: '0', text: '待完成' }] },
  });

/** Cuts a test that runs until tonight down to this number of questions. */
function shorten({ backoffice: { db } }: TestPhone, count: number) {
  // This is the database's own object, not a copy. Callers can change it further, and the page
  // gets what they leave there when it loads.
  const exam = db.exams[1]!;
  exam.questions = exam.questions.slice(0, count);
  return exam;
}

/**
 * The filter button belongs to the frame `base` that surrounds the list, so it isn't found through
 * the list's own frame.
 */
async function filter(phone: TestPhone, name: string): Promise<void> {
  await tapAgain((await phone.page('base')).locator('[val="state_filter"]'));
  await choose(phone, name);
}

test('half of a test is kept, and after the rest it is handed in and read with its score', async ({ phone }) => {
  const { db } = phone.backoffice;
  const exam = shorten(phone, 3);
  const tests = await openList(phone);
  await tests.getByText(exam.name).click();
  const half = await phone.page('html/study/online_answer');
  // Clicks each right option, so a question with two right options gets two clicks. The options
  // are found by id, which doesn't depend on the order in which the page draws them.
  const tick = async (page: Frame, at: number) => {
    const { options } = exam.questions[at]!;
    for (const { id } of options.filter(({ isRight }) => isRight)) await page.locator(`[question_options_id="${id}"]`).click();
  };
  // One of three questions is answered here, so the submission has to stop with a toast before
  // anything is handed in.
  await tick(half, 0);
  await half.getByText('提交', { exact: true }).click();
  await phone.expectToast('请做完所有的题目');
  await phone.back();

  // The page is opened afresh, so the mark that it shows now comes from the saved answer and not
  // from the earlier page's memory.
  const page = await phone.opened('html/study/online_answer', () => tapAgain(tests.getByText(exam.name)));
  await expect(page.locator('.option.active')).toHaveCount(1);
  await tick(page, 1);
  await tick(page, 2);
  await page.getByText('提交', { exact: true }).click();
  await reply(phone, '确定要提交吗？');
  const result = await phone.page('html/study/online_success');
  await expect(result.locator('.score')).toHaveText('100分');
  await expect(result.locator('.reward')).toHaveText('答题获得10个金币');
  expect(db.gold.at(-1)).toMatchObject({ userId: clerkId, refId: exam.id, change: 10 });
  // The test is over even if the result is closed by the back key.
  await phone.back();
  await expect.poll(() => result.isDetached()).toBe(true);
  await expect(page.locator('.figures')).toContainText('100分');
  await expect(page.getByText('正确答案：')).toHaveCount(3);
  await expect(page.getByText('提交', { exact: true })).toBeHidden();
  await expect(page.locator('.option[tap]')).toHaveCount(0);
  // The two openings before the submission ask with type 0. The load after it, which brings the
  // right answers, asks with type 1.
  expect(phone.requests(`${exams}/querysub`).map(({ type }) => type)).toEqual(['0', '0', '1']);

  await phone.back();
  // The list opens with the filter 待完成, so a finished test drops out of it and has to be looked
  // for under 已完成.
  await expect(tests.getByText(exam.name)).toBeHidden();
  await filter(phone, '已完成');
  await expect(tests.locator('.row', { hasText: exam.name })).toContainText('已完成');
  await expect((await phone.page('base')).locator('[val="state_filter"]')).toHaveText('已完成');
});

test('the server ends with what is marked, however quickly somebody taps, and a refused choice loses its mark', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const exam = shorten(phone, 1);
  // The sending ties an exam to one user and holds that user's answers. The exam itself holds just
  // the questions.
  const sending = db.examSendings.find(({ examId, userId }) => examId === exam.id && userId === clerkId)!;
  const [question] = exam.questions;
  const params = { schemeId: exam.id, sendId: sending.id, recordState: '1' };
  const page = await phone.open('html/study/online_answer', { title: '线上答题', params });
  const options = page.locator('.option');
  // While the first save is held, the clicks on options 0, 1 and 2 pile up. After the release the
  // server must end with option 2 alone, whatever it was sent in between.
  const release = phone.hold(`${exams}/save/answer`);
  for (const at of [0, 1, 2]) await options.nth(at).click();
  await expect(options.nth(2)).toHaveClass(/active/);
  release();
  await expect.poll(() => sending.answers[question!.id]).toEqual([question!.options[2]!.id]);

  phone.refuse(`${exams}/save/answer`, '系统繁忙', 1);
  await options.nth(0).click();
  await phone.expectToast('系统繁忙');
  await expect(page.locator('.option.active')).toHaveCount(0);
  // The refused choice has left the question without an answer, so the page must count the quiz as
  // unfinished again.
  await page.getByText('提交', { exact: true }).click();
  await phone.expectToast('请做完所有的题目');

  // This choice is saved, but the answer gets lost. The next choice removes it first.
  phone.lose(`${exams}/save/answer`, 'answer');
  await tapAgain(options.nth(0));
  await phone.expectToast('服务器暂时没有响应');
  expect(sending.answers[question!.id]).toEqual([question!.options[0]!.id]);
  await options.nth(1).click();
  await expect.poll(() => sending.answers[question!.id]).toEqual([question!.options[1]!.id]);

  // This change never reaches the server. Its mark stays, and the submission sends it again.
  phone.lose(`${exams}/delete/answer`, 'request');
  await options.nth(2).click();
  await phone.expectToast('服务器暂时没有响应');
  await expect(options.nth(2)).toHaveClass(/active/);
  await tapAgain(page.getByText('提交', { exact: true }));
  await asked(phone, '确定要提交吗？');
  // Read without polling: when the page asks for confirmation, the unsaved option 2 must have
  // reached the server already.
  expect(sending.answers[question!.id]).toEqual([question!.options[2]!.id]);
});

test('a test that goes on on another phone shows what was answered there, once the server refuses something', async ({
  phone,
  colleague,
}) => {
  const { db } = phone.backoffice;
  const exam = shorten(phone, 2);
  const sending = db.examSendings.find(({ examId, userId }) => examId === exam.id && userId === clerkId)!;
  // Both phones open the same sending, so they write to the same answers, while each page knows
  // just what it loaded or chose itself.
  const opening = { title: '线上答题', params: { schemeId: exam.id, sendId: sending.id, recordState: '1' } };
  const first = await phone.open('html/study/online_answer', opening);
  const second = await colleague.open('html/study/online_answer', opening);
  const option = (page: Frame, question: number, at: number) =>
    page.locator(`[question_options_id="${exam.questions[question]!.options[at]!.id}"]`);
  await option(first, 0, 0).click();
  await expect.poll(() => sending.answers[exam.questions[0]!.id]).toHaveLength(1);
  // The second page was loaded before option 0 was saved and still takes the question for
  // unanswered. The server refuses a second option for a single choice, and the page then marks
  // option 0, which the server holds.
  await option(second, 0, 1).click();
  await colleague.expectToast('单选题只能选择一项');
  await expect(option(second, 0, 0)).toHaveClass(/active/);
  await option(second, 0, 1).click();
  await option(second, 1, 0).click();
  await expect.poll(() => sending.answers[exam.questions[1]!.id]).toHaveLength(1);

  // Now the first page is behind: it still marks option 0, while the server holds option 1. Its
  // choice of option 2 must give way to the server's state, which also brings in the answer to the
  // other question.
  await option(first, 0, 2).click();
  await expect(option(first, 0, 1)).toHaveClass(/active/);
  await expect(option(first, 1, 0)).toHaveClass(/active/);
  await first.getByText('提交', { exact: true }).click();
  await reply(phone, '确定要提交吗？');
  await dismiss(await phone.page('html/study/online_success'));
  // The test has been handed in from the first phone by now. The second one must end up with the
  // right answers on the screen all the same.
  await tapAgain(second.getByText('提交', { exact: true }));
  await reply(colleague, '确定要提交吗？');
  await expect(second.getByText('正确答案：')).toHaveCount(2);
});

test('a choice that is on its way arrives though the page is left, and one that is refused stops the submission', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const exam = shorten(phone, 4);
  // Picks the first question of type 0 and the first of type 1 from the shortened exam. The `!`
  // below rely on its four questions containing both.
  const [one, several] = ['0', '1'].map((type) => exam.questions.find((question) => question.type === type));
  exam.questions = [one!, several!];
  const sending = db.examSendings.find(({ examId, userId }) => examId === exam.id && userId === clerkId)!;
  const [kept, next] = one!.options.map(({ id }) => id);
  // Writes the answers straight into the database, so the page opens with one mark on each
  // question.
  sending.answers = { [several!.id]: [several!.options[0]!.id], [one!.id]: [kept!] };
  const tests = await openList(phone);
  await tests.getByText(exam.name).click();
  const page = await phone.page('html/study/online_answer');
  // Changing a single choice deletes the old option before it saves the new one. Holding the
  // deletion catches the page between the two steps: leaving must not cut off the save, or the
  // question would end up without an answer.
  const release = phone.hold(`${exams}/delete/answer`);
  await page.locator(`[question_options_id="${next}"]`).click();
  await phone.back();
  release();
  await expect.poll(() => phone.windows()).toEqual(['test']);
  expect(sending.answers[one!.id]).toEqual([next]);

  const again = await phone.opened('html/study/online_answer', () => tapAgain(tests.getByText(exam.name)));
  // The refusal is held back until the submit button has been tapped. The submission therefore has
  // to wait for the choice that is still on its way, and learns only then that it failed.
  const refuse = phone.hold(`${exams}/save/answer`, undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await again.locator(`[question_options_id="${several!.options[1]!.id}"]`).click();
  await again.getByText('提交', { exact: true }).click();
  refuse();
  await phone.expectToast('系统繁忙');
  // The two marks are `next` and the first option of `several`. The refused option has lost its
  // mark.
  await expect(again.locator('.option.active')).toHaveCount(2);
  // The submission must stop before it asks for confirmation, so no pop-up frame may be there.
  expect(phone.top.frames().some((frame) => frame.url().includes('transparent_pop'))).toBe(false);

  // The server takes the submission, but its answer gets lost.
  phone.lose(`${exams}/submit/answer`, 'answer');
  await tapAgain(again.getByText('提交', { exact: true }));
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(again.getByText('正确答案：')).toHaveCount(2);
  await expect(again.getByText('提交', { exact: true })).toBeHidden();
});

test('a test that a lost line kept away can be asked for again, and one that has gone closes', async ({ phone }) => {
  const { id: schemeId } = shorten(phone, 2);
  phone.lose(`${exams}/querysub`, 'request');
  const page = await phone.open('html/study/online_answer', { title: '线上答题', params: { schemeId, recordState: '1' } });
  await page.getByText('重试').click();
  await expect(page.locator('.question')).toHaveCount(2);
  // No test has the id 1, so asking again would be no use: the page says so and closes.
  await phone.open('html/study/online_answer', { title: '线上答题', params: { schemeId: '1', recordState: '1' } });
  await phone.expectToast('没有找到该测试');
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('a choice that got lost keeps its mark when another one is refused', async ({ phone }) => {
  const exam = shorten(phone, 4);
  const [one, several] = ['0', '1'].map((type) => exam.questions.find((question) => question.type === type)!);
  exam.questions = [one!, several!];
  const params = { schemeId: exam.id, recordState: '1' };
  const page = await phone.open('html/study/online_answer', { title: '线上答题', params });
  const option = (question: typeof one, at: number) => page.locator(`[question_options_id="${question!.options[at]!.id}"]`);
  // Treats the two questions differently: a 502 leaves open what became of a choice, while a
  // refusal is a definite no. Only the refused choice may lose its mark.
  phone.answer(`${exams}/save/answer`, ({ text }) => {
    if (text('questionId') === several!.id) return new Response('', { status: 502 });
    throw new Refusal('系统繁忙');
  });
  await option(several, 0).click();
  await phone.expectToast('服务器暂时没有响应');
  await option(one, 0).click();
  await phone.expectToast('系统繁忙');
  await expect(option(one, 0)).not.toHaveClass(/active/);
  // The two clicks account for two requests. More than three means that the page has sent the lost
  // choice again by itself.
  await expect.poll(() => phone.requests(`${exams}/save/answer`).length).toBeGreaterThan(3);
  // A mark that stays can't be polled for, as the check would pass at once. The pause gives a late
  // redraw the time to remove it wrongly.
  await page.waitForTimeout(500);
  await expect(option(several, 0)).toHaveClass(/active/);
});

test('who leaves a test while the network is gone is told that answers would be lost', async ({ phone }) => {
  const exam = shorten(phone, 2);
  const tests = await openList(phone);
  const page = await phone.opened('html/study/online_answer', () => tests.getByText(exam.name).click());
  const option = page.locator('.option').first();
  let isGone = true;
  // The function is asked again for later requests, so setting `isGone` to false brings the
  // network back without another call.
  phone.lose(`${exams}/save/answer`, () => (isGone ? 'request' : undefined));
  await option.click();
  await phone.back();
  await reply(phone, '有答案还没有保存成功', '继续答题');
  await expect(option).toHaveClass(/active/);
  isGone = false;
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);
  const again = await phone.opened('html/study/online_answer', () => tapAgain(tests.getByText(exam.name)));
  await expect(again.locator('.option').first()).toHaveClass(/active/);
});

test('a score at the upper end of a band earns what that band promises', async ({ phone }) => {
  const { db } = phone.backoffice;
  const exam = db.exams[0]!;
  expect(exam.questions).toHaveLength(10);
  const sending = db.examSendings.find(({ examId, userId }) => examId === exam.id && userId === clerkId)!;
  for (const [at, { id, options }] of exam.questions.entries()) {
    // Questions 0 and 1 get their wrong options and the other eight their right ones. With ten
    // questions that makes 80 of 100 points, which earns 5 coins.
    sending.answers[id] = options.filter(({ isRight }) => isRight === at > 1).map((option) => option.id);
  }
  const tests = await openList(phone);
  const page = await phone.opened('html/study/online_answer', () => tests.getByText(exam.name).click());
  await page.getByText('提交', { exact: true }).click();
  await reply(phone, '确定要提交吗？');
  const result = await phone.page('html/study/online_success');
  await expect(result.locator('.score')).toHaveText('80分');
  await expect(result.locator('.reward')).toHaveText('答题获得5个金币');
});

test('a test that ends with a day ends as the day begins, and one that was missed stays closed', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.exams[3]!.end = day();
  const tests = await openList(phone);
  await expect(tests.locator('.row', { hasText: db.exams[1]!.name })).toContainText('进行中');
  // Looks at the first request, which the list sends before a filter is chosen; later ones carry
  // other filters.
  expect(phone.requests(`${exams}/query`)[0]).toEqual({ pageIndex: '1', pageSize: '15', userId: clerkId, type: '1' });
  await filter(phone, '未完成');
  const missed = tests.locator('.row', { hasText: db.exams[6]!.name });
  await expect(missed).toContainText('已结束');
  await missed.click();
  await phone.expectToast('答题时间已结束！');
  // The list's window is still the only one, so the tap on the missed test has opened nothing.
  expect(await phone.windows()).toEqual(['test']);
  await expect(tests.locator('.row', { hasText: db.exams[3]!.name })).toContainText('已结束');
  await filter(phone, '全部');
  await expect(tests.locator('.row')).toHaveCount(db.exams.length);
});
