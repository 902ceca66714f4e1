/*
 * Drives the learning pages on a simulated phone and checks what the user sees, which windows
 * remain open and what the backoffice received or stored. A test opens a page with the parameters
 * its caller would pass, then acts through locators, with `answer` and `finish` filling in
 * quizzes. Through `phone` a service can be made to refuse, wait, lose its answer or return a
 * chosen one, which is how failures and slow networks are played out. Recorded requests add up
 * within a test, so expectations about them depend on the steps before.
 */
import { Refusal } from '../../../backoffice/server/service';
import { asked, dismiss, expect, reply, tapAgain, test } from '../../../tools/testing';
import { answer, clerkId, finish, markLearned, materials, saveAnswers, score } from './fixture';

/**
 * Only a type for the compiler. The value is a global of the page, where the callbacks given to
 * `evaluate` run; the test process itself has no such variable.
 */
declare const core: typeof import('core');

test('a clerk fails a quiz, studies again and passes, and the last material of a stage unlocks the next', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Only one material of the second stage is left to do.
  const [, stage, next] = db.growthPaths[0]!.stages;
  // This changes the database before the page opens, because the path must already load with the
  // shortened stage.
  stage!.materialIds = stage!.materialIds.slice(0, 2);
  const path = await phone.open('html/growth_path/info', { title: '成长路径', params: { rightBtnText: '更多' } });
  const state = (name: string) => path.locator('.row', { hasText: name }).getByRole('img');
  await expect(state(stage!.name)).toHaveAttribute('alt', '进行中');
  expect(phone.requests('mira-service-mobile/api/mobile/growthpath/app/growthmaterial')).toEqual([
    { userId: clerkId, my_path: '0' },
  ]);
  // A stage behind the current one must answer with a toast instead of opening. The same stage
  // becomes available at the end of the test.
  await path.getByText(next!.name).click();
  await phone.expectToast('请完成此前全部关卡');

  await path.getByText(stage!.name).click();
  const group = await phone.page('html/growth_path/group_detail');
  const row = group.locator('.row', { hasText: '试衣间里的连带推荐' });
  await expect(row).toContainText('进行中');
  await row.click();
  const details = await phone.page('html/study/task_info_details');
  // Opening the material counts as the first reading. Coming back from the failed quiz to study
  // again must raise the number to 2.
  await expect(details.locator('.read-num')).toHaveText('1');
  const quiz = await phone.opened('html/study/task_answer_question', () => details.getByText('开始答题').click());
  await finish(phone, quiz, false);
  await (await phone.page('html/study/warning_pop')).getByText('再学一遍').click();
  await expect(details.locator('.read-num')).toHaveText('2');

  const again = await phone.opened('html/study/task_answer_question', () => tapAgain(details.getByText('开始答题')));
  await finish(phone, again);
  const result = await phone.page('html/study/warning_pop');
  await expect(result.locator('.point')).toHaveText('100%');
  await dismiss(result);
  // `toMatchObject` also compares the length of an array, so the single entry proves that the
  // failed run before it did not mark the material as learned.
  expect(phone.requests(markLearned)).toMatchObject([
    { state: '1', learn_type: '2', group_id: stage!.id, path_id: '5102', is_achieve: '1' },
  ]);
  await expect(row).toContainText('已完成');
  // Windows close some time after the result is dismissed, so this is polled. The name is compared
  // by its beginning, which also finds a quiz window whose name has a suffix.
  const hasQuiz = async () => (await phone.windows()).some((name) => name.startsWith('task_answer_question'));
  await expect.poll(hasQuiz).toBe(false);
  // The same result again is no new best result.
  await finish(phone, await phone.opened('html/study/task_answer_question', () => tapAgain(details.getByText('开始答题'))));
  await dismiss(await phone.page('html/study/warning_pop'));
  // The first pass made 100 the best result. The second 100 is equal and not higher, so its
  // `is_achieve` is empty.
  expect(phone.requests(markLearned).map(({ is_achieve }) => is_achieve)).toEqual(['1', '']);
  await expect.poll(hasQuiz).toBe(false);
  await phone.back();
  // The next press of the back key has to reach the group page, so the details must be gone from
  // the windows first.
  await expect.poll(() => phone.windows()).not.toContain('task_info_details');
  await phone.back();
  await expect(state(stage!.name)).toHaveAttribute('alt', '已通过');
  await expect(state(next!.name)).toHaveAttribute('alt', '进行中');
});

test('another growth path opens above the list of paths, to which it leads back', async ({ phone }) => {
  const below = await phone.open('html/study/info_list', { title: '学习乐园' });
  const path = await phone.opened('html/growth_path/info', () =>
    below.evaluate(() => {
      // The window is opened from inside a page, with the name `growth_path_info`, because the
      // list of windows is compared by name below.
      const params = { title: '成长路径', content: 'html/growth_path/info', rightBtnText: '更多' };
      core.VekApiUI.openWindow('base', 'growth_path_info', params);
    }),
  );
  await expect(path.getByText('入门：认识面料')).toBeVisible();
  const paths = await phone.opened('html/growth_path/more_path', () => path.evaluate(() => core.registry.onRightBtnClick()));
  await expect(paths.locator('.row', { hasText: '金牌导购之路' })).toContainText('我的方案');
  // The space in front is trimmed and the letter put in upper case, so the field shows 新员工A
  // afterwards. No path has that name, which gives the empty list; the search without the letter
  // then finds one.
  await paths.locator('#searchKey').fill(' 新员工a');
  await paths.locator('.search-ico').click();
  await expect(paths.getByText('暂无数据')).toBeVisible();
  await expect(paths.locator('#searchKey')).toHaveValue('新员工A');
  await paths.locator('#searchKey').fill('新员工');
  await paths.locator('.search-ico').click();
  const other = await phone.opened('html/growth_path/info', () => paths.getByText('新员工三十天').click());
  await expect(other.getByText('第一周：熟悉门店')).toBeVisible();
  // The first path window has to be closed on the way. Otherwise four windows would be open, and
  // the back key would lead from the list of paths to the old path.
  await expect.poll(() => phone.windows()).toEqual(['test', 'more_path', 'growth_path_info']);
  await phone.back();
  await expect(paths.getByText('新员工三十天')).toBeVisible();
  await expect.poll(() => phone.windows()).toEqual(['test', 'more_path']);
});

test('a passed learning task brings gold once and lowers the badge of the home tab', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Counts the bookings for this one material and reason, not the amount of gold, so a pass that
  // was booked twice would show as 2.
  const gold = () =>
    db.gold.filter(({ userId, refId, reason }) => userId === clerkId && reason === '1003' && refId === '5403').length;
  const home = await phone.open('html/index_my');
  const menu = home.locator('[menu_id="C1CC0062"]');
  // Reading the text below does not wait for a number. An empty badge would be read as 0, and the
  // last expectation would then ask for -1.
  await expect(menu.locator('.menu-num')).toHaveText(/\d/);
  const before = Number(await menu.locator('.menu-num').textContent());

  const tasks = await phone.opened('html/study/task_list', () => menu.click());
  // After a failed quiz the clerk gives up, which leads back to the list.
  await tasks.getByText('真丝的洗护').click();
  const other = await phone.page('html/study/task_info_details');
  await finish(phone, await phone.opened('html/study/task_answer_question', () => other.getByText('开始答题').click()), false);
  await dismiss(await phone.page('html/study/warning_pop'));
  // The home page and the list of tasks remain; both the quiz and its material must have closed.
  await expect.poll(() => phone.windows()).toHaveLength(2);

  const details = await phone.opened('html/study/task_info_details', () => tasks.getByText('羽绒的充绒量与蓬松度').click());
  const quiz = await phone.opened('html/study/task_answer_question', () => details.getByText('开始答题').click());
  // The request gets through and only its answer is lost, so the server has already booked the
  // pass when the user submits again. This is what puts the single gold booking to the test: the
  // repeated request must not add another.
  phone.lose(markLearned, 'answer');
  await finish(phone, quiz);
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(quiz.getByText('提交', { exact: true }));
  const result = await phone.page('html/study/warning_pop');
  await expect(result.getByText('恭喜您获得10个金币')).toBeVisible();
  await dismiss(result);
  // The second pass brings no gold, and the page promises none.
  await finish(phone, await phone.opened('html/study/task_answer_question', () => tapAgain(details.getByText('开始答题'))));
  const second = await phone.page('html/study/warning_pop');
  await expect(second.getByText('恭喜，测试通过')).toBeVisible();
  await expect(second.getByText('金币')).toBeHidden();
  // By now the pass has been sent three times: once with a lost answer, once as its repetition and
  // once for the second quiz.
  expect(gold()).toBe(1);
  await dismiss(second);
  await expect(tasks.locator('.row', { hasText: '羽绒的充绒量与蓬松度' })).toContainText('已完成');
  // Three windows are open here: home, tasks and material. Each press of the back key must close
  // exactly one, and waiting for the number keeps the second press from coming too early.
  for (const left of [2, 1]) {
    await phone.back();
    await expect.poll(() => phone.windows()).toHaveLength(left);
  }
  // The task was passed twice but leaves the badge only once, so a badge of 3 must end at 2.
  await expect(menu.locator('.menu-num')).toHaveText(String(before - 1));
});

/** A quiz of three questions in the learning park. Its answer record already has the first choices. */
const quizParams = { info_id: '5403', learn_type: '1', group_id: '5301', path_id: '', max_rate: '' };

test('what the record holds as chosen counts, and a question whose options were all cleared does not', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The record is looked up by user, material and kind together, because the same material can
  // have records of another kind.
  const record = db.studyRecords.find(
    ({ userId, materialId, kind }) => userId === clerkId && materialId === '5403' && kind === '1',
  )!;
  const quiz = await phone.open('html/study/task_answer_question', {
    title: '开始答题',
    params: { ...quizParams, record_id: record.id },
  });
  const position = quiz.locator('.position');
  await expect(position).toHaveText('1/3');
  await expect(quiz.locator('.option.active')).toHaveCount(1);
  await quiz.getByText('下一题').click();
  const chosen = quiz.locator('.option.active');
  await expect(quiz.locator('.kind-name')).toHaveText('多项选择题');
  // A tap on a chosen option of a multiple-choice question takes it back, which leaves this
  // question with no choice at all.
  await chosen.click();
  await expect(chosen).toHaveCount(0);
  await quiz.getByText('下一题').click();
  await quiz.getByText('提交', { exact: true }).click();
  await phone.expectToast('请完成所有题目后再进行提交');
  // The answers were saved, but a quiz with a gap must not be scored.
  expect(phone.requests(score)).toEqual([]);
  const [sent] = phone.requests(saveAnswers);
  // All three answers travel in one JSON text. The cleared question is still in it, with an empty
  // list of option ids, so the entries give true, false and true.
  expect(JSON.parse(sent!.question_options_json).map((one: Record<string, string>) => one.question_options_id !== '')).toEqual([
    true,
    false,
    true,
  ]);
  // Only the cleared question is answered anew. The other two still count with the choices from
  // the record.
  await quiz.getByText('上一题').click();
  await answer(phone, quiz);
  await quiz.getByText('下一题').click();
  await tapAgain(quiz.getByText('提交', { exact: true }));
  await expect((await phone.page('html/study/warning_pop')).locator('.sum')).toHaveText('3');
});

test('the clock runs on after a refused submission, waits for one that is on its way, and then ends the quiz', async ({
  phone,
}) => {
  // The clock has to be installed before the quiz opens, so that the timers of the page run on it
  // and can be moved on by the test.
  await phone.top.clock.install();
  const params = { ...quizParams, record_id: '', answer_time: '1.5' };
  const quiz = await phone.open('html/study/task_answer_question', { title: '开始答题', params });
  // The time is given as 1.5 minutes, yet the display starts at one minute or a few seconds less:
  // the half minute is not granted. The steps below rely on these 60 seconds.
  await expect(quiz.locator('.time-left')).toHaveText(/^(01:00|00:5\d)$/);
  phone.refuse(score, '系统繁忙');
  await finish(phone, quiz);
  await phone.expectToast('计算答案正确率失败：系统繁忙');

  // Requests are given up after half a minute.
  await phone.top.clock.runFor(35_000);
  // The request is held open and fails only on release. That keeps a submission on its way while
  // the time runs out.
  const release = phone.hold(score, undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await tapAgain(quiz.getByText('提交', { exact: true }));
  await expect.poll(() => phone.requests(score).length).toBe(2);
  // 35 and 27 seconds make 62, which is past the end of the minute. The held request has waited
  // only 27 seconds, so it has not yet been given up.
  await phone.top.clock.runFor(27_000);
  await expect(quiz.locator('.time-left')).toHaveText('00:00');
  // The time is up, but no dialog may appear while the outcome of the submission is still unknown.
  expect(phone.top.frames().some((frame) => frame.url().includes('transparent_pop'))).toBe(false);
  release();
  // Once the submission has failed, the user may choose. Giving up leads to the second message,
  // and confirming that one closes the quiz window.
  await reply(phone, '答题时间已到，但答案可能没有提交成功', '放弃');
  await phone.top.clock.runFor(2000);
  await reply(phone, '答题时间结束，请重新答题');
  await phone.top.clock.runFor(1000);
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('a quiz of which the server misses an answer goes on without a clock', async ({ phone }) => {
  const params = { ...quizParams, record_id: '', answer_time: '5' };
  const quiz = await phone.open('html/study/task_answer_question', { title: '开始答题', params });
  await expect(quiz.locator('.clock')).toBeVisible();
  // The page has sent all three answers, but the server counts only 2 of 3. The quiz must not end
  // as failed then, although the accuracy of 0 is below 60.
  phone.answer(score, () => ({ ACCURACY: 0, CONFIG_ACCURACY: 60, SUBMIT_NUM: 2, NUM: 3, WRONG_NUM: 0 }));
  await finish(phone, quiz);
  await phone.expectToast('请完成所有题目后再进行提交');
  // The user has to be able to complete the answers, so the limit no longer applies.
  await expect(quiz.locator('.clock')).toBeHidden();
});

test('answers that were given in time go out again after they were lost', async ({ phone }) => {
  await phone.top.clock.install();
  const { id: record_id } = phone.backoffice.db.studyRecords.find(
    ({ userId, materialId, kind }) => userId === clerkId && materialId === '5403' && kind === '1',
  )!;
  const params = { ...quizParams, record_id, answer_time: '1' };
  const quiz = await phone.open('html/study/task_answer_question', { title: '开始答题', params });
  await expect(quiz.locator('.time-left')).toHaveText(/^(01:00|00:5\d)$/);
  // 40 seconds here and 25 below make 65, so the minute ends while the answers are on their way.
  // The request itself waits only 25 seconds and is not given up before the release.
  await phone.top.clock.runFor(40_000);
  // A reply with status 502 and no body stands for a lost connection: the page cannot tell whether
  // the answers arrived.
  const release = phone.hold(saveAnswers, undefined, () => new Response('', { status: 502 }));
  await finish(phone, quiz);
  await expect.poll(() => phone.requests(saveAnswers).length).toBe(1);
  await phone.top.clock.runFor(25_000);
  await expect(quiz.locator('.time-left')).toHaveText('00:00');
  release();
  await asked(phone, '答题时间已到，但答案可能没有提交成功');
  // With a count of 0 no request is refused, so the answers get through when they are submitted
  // again.
  phone.refuse(saveAnswers, '', 0);
  await reply(phone, '答题时间已到，但答案可能没有提交成功', '重新提交');
  await phone.top.clock.runFor(1000);
  // The answers were handed in before the time ran out, so they may still pass, although the
  // display has long been at 00:00.
  await expect((await phone.page('html/study/warning_pop')).getByText('恭喜，测试通过')).toBeVisible();
});

test('a time of 0 minutes is no limit', async ({ phone }) => {
  const quiz = await phone.open('html/study/task_answer_question', {
    title: '开始答题',
    params: { ...quizParams, record_id: '', answer_time: 0 },
  });
  await expect(quiz.locator('.position')).toHaveText('1/3');
  await expect(quiz.locator('.clock')).toBeHidden();
});

test('a material is read with its files, and one without questions is finished by reading', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The given parameters come after the defaults, so a call can replace `state`, as the loop below
  // does.
  const open = (params: Record<string, unknown>) =>
    phone.open('html/study/task_info_details', {
      title: '知识详情',
      params: { learn_type: '1', group_id: '5301', state: '0', ...params },
    });
  const read = await open({ info_id: '5405' });
  await expect(read.getByText('反馈')).toBeVisible();
  await expect(read.getByText('开始答题')).toBeHidden();
  // New records are added at the end. Opening this material is enough to create its record, which
  // is done at once because there is no quiz to pass.
  expect(db.studyRecords.at(-1)).toMatchObject({ materialId: '5405', isDone: true });

  // The old answer record is used only for a material in progress.
  const record_id = db.studyRecords.find(
    ({ userId, materialId, kind }) => userId === clerkId && materialId === '5403' && kind === '1',
  )!.id;
  const update = `${materials}.UpdateClerkMaterialQuestionStateService`;
  for (const [state, sent] of [
    ['2', record_id],
    ['1', ''],
  ] as const) {
    // Waiting for the attachment makes sure that the page has loaded before its last request is
    // looked at.
    await expect((await open({ info_id: '5403', state, record_id })).locator('.attachment')).toHaveCount(1);
    expect(phone.requests(update).at(-1)).toMatchObject({ record_id: sent });
  }

  // Only the first request is refused, so the retry button finds a working service.
  phone.refuse('MiraBrelService.background.learning.QueryLearningStoreService', '', 1);
  const failed = await open({ info_id: '5401' });
  await expect(failed.getByText('获取任务详情失败')).toBeVisible();
  await expect(failed.getByText('反馈')).toBeHidden();
  await failed.getByText('重试').click();
  await expect(failed.locator('.task-title')).toHaveText('羊绒的辨别与保养');
});

test('a material that was opened without a network counts as begun once it shows', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Two refusals cover the first opening and the retry. The update after the pull is the third and
  // succeeds.
  phone.refuse(`${materials}.UpdateClerkMaterialQuestionStateService`, '', 2);
  phone.refuse('MiraBrelService.background.learning.QueryLearningStoreService', '', 1);
  const params = { info_id: '5405', learn_type: '1', group_id: '5301', state: '0' };
  const page = await phone.open('html/study/task_info_details', { title: '知识详情', params });
  await expect(page.getByText('获取任务详情失败')).toBeVisible();
  // While the material itself cannot be shown, its failure block says enough, and the failed
  // update stays silent. After the retry the material is there, and only then does the same
  // failure bring a toast.
  expect(await phone.toasts()).toEqual([]);
  expect(db.studyRecords.at(-1)!.materialId).not.toBe('5405');
  await page.getByText('重试').click();
  await expect(page.locator('.task-title')).toBeVisible();
  await phone.expectToast('更新题目状态失败');
  await phone.pull();
  await expect.poll(() => db.studyRecords.at(-1)).toMatchObject({ materialId: '5405', isDone: true });
});

test('the quiz opens at once, though the number of its record comes late', async ({ phone }) => {
  // This service delivers the number of the answer record. Holding it lets the quiz be opened and
  // filled in before the number is known.
  const release = phone.hold(`${materials}.UpdateClerkMaterialQuestionStateService`);
  const params = { info_id: '5403', learn_type: '1', group_id: '5301', state: '0' };
  const details = await phone.open('html/study/task_info_details', { title: '知识详情', params });
  await finish(phone, await phone.opened('html/study/task_answer_question', () => details.getByText('开始答题').click()));
  // The number arrives only now, and the answers given before must still lead to a full score.
  release();
  await expect((await phone.page('html/study/warning_pop')).locator('.point')).toHaveText('100%');
});

test('a confidential material stays in the app: its text, and its pictures under their watermark', async ({ phone }) => {
  const secret = phone.backoffice.db.materials.find((one) => one.secret)!;
  const params = { info_id: secret.id, learn_type: '1', group_id: secret.groupId, state: '0' };
  const page = await phone.open('html/study/task_info_details', { title: '知识详情', params });
  // The text cannot be selected, and so not copied in the usual way.
  await expect(page.locator('.rich')).toHaveCSS('user-select', 'none');
  await page.locator('.rich img').first().click();
  const viewer = await phone.page('html/UI/photo_browser');
  // The parameters are read inside the viewer's own page. They must ask for the watermark and
  // switch off both sharing and saving.
  const shown = await viewer.evaluate(() => device.page.params);
  expect(shown).toMatchObject({ waterMask: true, showShare: false, showSave: false });
});

test('answers that are being handed in count, though the back key is pressed meanwhile', async ({ phone }) => {
  const quiz = await phone.open('html/study/task_answer_question', {
    title: '开始答题',
    params: { ...quizParams, record_id: '' },
  });
  // Without a result the page stays in the middle of handing in, which is the moment at which the
  // back key is tested.
  const release = phone.hold(score);
  await finish(phone, quiz);
  await expect.poll(() => phone.requests(score).length).toBe(1);
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  await expect((await phone.page('html/study/warning_pop')).getByText('恭喜，测试通过')).toBeVisible();
  // The back key must neither stop the submission nor cause a second one.
  expect(phone.requests(markLearned)).toHaveLength(1);
});

test('who leaves a quiz with answers that were not handed in is back at its material', async ({ phone }) => {
  const params = { info_id: '5403', learn_type: '1', group_id: '5301', state: '0' };
  const details = await phone.open('html/study/task_info_details', { title: '知识详情', params });
  await expect(details.locator('.read-num')).toHaveText('1');
  await answer(phone, await phone.opened('html/study/task_answer_question', () => details.getByText('开始答题').click()));
  await phone.back();
  // The quiz window is gone and the material below is still open. Its count of readings rises to
  // 2, just as after a failed quiz.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await expect(details.locator('.read-num')).toHaveText('2');
});

test('the time for a quiz runs only while its questions can be read', async ({ phone }) => {
  const service = `${materials}.QueryClerkMaterialQuestionsService`;
  phone.refuse(service, '系统繁忙', 1);
  const params = { ...quizParams, record_id: '', answer_time: '5' };
  const quiz = await phone.open('html/study/task_answer_question', { title: '开始答题', params });
  await expect(quiz.getByText('系统繁忙')).toBeVisible();
  await expect(quiz.locator('.clock')).toBeHidden();
  await quiz.getByText('重试').click();
  // The full 5 minutes are there once the questions show. The clock was hidden during the failure
  // and starts with the successful retry.
  await expect(quiz.locator('.time-left')).toHaveText(/^(05:00|04:5\d)$/);
});

test('tasks stay unfolded for who comes back from a material', async ({ phone }) => {
  const tasks = await phone.open('html/study/task_list', { title: '学习任务' });
  const materialsIn = (at: number) => tasks.locator('.card').nth(at).locator('.row');
  // The first task starts unfolded. Unfolding the second and folding the first gives the opposite
  // of the initial state, so a list that fell back to its start would be noticed.
  await tasks.locator('.card-head').nth(1).click();
  await expect(materialsIn(1).first()).toBeVisible();
  await tasks.locator('.card-head').first().click();
  await expect(materialsIn(0).first()).toBeHidden();
  const details = await phone.opened('html/study/task_info_details', () => materialsIn(1).first().click());
  await expect(details.locator('.task-title')).toBeVisible();
  await phone.back();
  // The changed state shows that the list has been loaded and drawn anew. Only after that do the
  // two checks of visibility mean anything.
  await expect(materialsIn(1).first()).toContainText('进行中');
  await expect(materialsIn(1).first()).toBeVisible();
  await expect(materialsIn(0).first()).toBeHidden();
});

test('on one page with the material a choice shows once it is saved, and a pass once it counts', async ({ phone }) => {
  const params = { info_id: '5403', learn_type: 0, group_id: '5501', record_id: '', state: '0', max_rate: '' };
  const page = await phone.open('html/study/task_list_detail', { title: '知识详情', params });
  const questions = page.locator('.question');
  await expect(questions).toHaveCount(3);
  // A single refusal is enough: the first choice fails and must stay unmarked, and the later ones
  // are saved.
  phone.refuse(saveAnswers, '系统繁忙', 1);
  await questions.first().locator('.option').first().click();
  await phone.expectToast('系统繁忙');
  await expect(page.locator('.option.active')).toHaveCount(0);
  await page.getByText('提交', { exact: true }).click();
  await phone.expectToast('请完成所有题目后再进行提交');

  for (const { id, options } of phone.backoffice.db.materials.find((one) => one.id === '5403')!.questions)
    for (const option of options.filter(({ isRight }) => isRight)) {
      const place = page.locator(`[question_id="${id}"] [question_options_id="${option.id}"]`);
      await place.click();
      // The mark appears only after the choice has been saved. Waiting for it matters, because the
      // page ignores taps while it is still saving.
      await expect(place).toHaveClass(/active/);
    }
  const mend = phone.refuse(markLearned, '请稍后再试');
  await tapAgain(page.getByText('提交', { exact: true }));
  await phone.expectToast('请稍后再试');
  // The score was good enough, but the pass could not be saved, so no result may be shown yet.
  expect(phone.top.frames().some((frame) => frame.url().includes('warning_pop'))).toBe(false);
  // Ends the refusals, so that the same submission can succeed without answering the questions
  // again.
  mend();
  await tapAgain(page.getByText('提交', { exact: true }));
  await dismiss(await phone.page('html/study/warning_pop'));
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('the lists of a task and of a group of the park lead to material and result', async ({ phone }) => {
  const service = 'MiraBrelService.service.background.PageQueryLearningTaskMobileService';
  const page = await phone.open('html/study/task_info_list', { title: '学习任务', params: { task_id: '5501' } });
  await expect(page.locator('.tab-num')).toHaveText('2');
  await page.locator('#searchKey').fill(' 真丝 ');
  await page.locator('.search-ico').click();
  await expect(page.locator('.row')).toHaveCount(1);
  await expect(page.locator('.tab-num')).toHaveText('1');
  // The search text arrives without its spaces, and the search starts at the first page of the
  // list.
  expect(phone.requests(service).at(-1)).toMatchObject({ select_type: '1', str_search: '真丝', pageIndex: '1' });

  await page.getByText('查看结果').click();
  const results = await phone.page('html/study/task_answer_select');
  await expect(results.locator('.answer_num')).toHaveText('3');
  // The second cell belongs to a question that was answered wrongly, which the marks below depend
  // on.
  const detail = await phone.opened('html/study/task_answer_history', () => results.locator('.cell').nth(1).click());
  await expect(detail.locator('.position')).toHaveText(/^\d\/3$/);
  await expect(detail.locator('.option.active')).toHaveCount(1);
  // The chosen option is marked as wrong, and the right answer stands below.
  await expect(detail.locator('.option.active')).toHaveClass(/wrong/);
  await expect(detail.getByText('正确答案：')).toBeVisible();
  await phone.back();
  await results.getByText('再次学习').click();
  // The question whether to study again is shown in the top frame, outside the page with the
  // results.
  await phone.top.getByText('确定', { exact: true }).click();
  await phone.page('html/study/task_info_details');
  // The material takes the place of the results, so the back key does not return to an outdated
  // answer sheet.
  await expect.poll(() => phone.windows()).not.toContain('task_answer_select');

  const park = await phone.open('html/study/info_info_list', { title: '面料知识', params: { task_id: '5301' } });
  await park.getByText('通用').click();
  await expect(park.locator('.row')).toHaveCount(2);
  await expect(park.locator('.row').first()).toContainText('完成: 100%,继续');
});

test('an answer sheet is handed in once every question has an answer', async ({ phone }) => {
  const { db } = phone.backoffice;
  const record = db.studyRecords.find(
    ({ userId, materialId, kind }) => userId === clerkId && materialId === '5402' && kind === '0',
  )!;
  const [first] = Object.keys(record.answers);
  const kept = record.answers[first!]!;
  // One of the three answers is emptied in the database before the sheet opens, so that two cells
  // are active. The old answer is kept for later.
  record.answers[first!] = [];
  const params = { task_id: '5501', info_id: '5402', learn_type: 0, answerId: '' };
  const sheet = await phone.open('html/study/task_answer_sheet', { title: '答题卡', params });
  await expect(sheet.locator('.cell')).toHaveCount(3);
  await expect(sheet.locator('.cell.active')).toHaveCount(2);
  await sheet.getByText('提交', { exact: true }).click();
  await phone.expectToast('请先答完所有试题');
  // The answer returns to the database while the sheet stays open. The second submission must
  // therefore go by what the server holds now, not by what the page loaded.
  record.answers[first!] = kept;
  await tapAgain(sheet.getByText('提交', { exact: true }));
  await phone.expectToast('提交成功');
  await expect((await phone.page('html/study/task_answer_select')).locator('.answer_num')).toHaveText('3');
});

test('a reader of a notice passes its quiz only with all points', async ({ phone }) => {
  const { db } = phone.backoffice;
  const submit = 'mira-service-mobile/api/mobile/info/app/save/answerresult';
  const below = await phone.open('html/study/info_list', { title: '学习乐园' });
  const open = () =>
    phone.opened('html/companyNotice/answer_question', () =>
      below.evaluate((new_id) => {
        const params = { title: '开始答题', content: 'html/companyNotice/answer_question', new_id };
        // The time in the name gives the second quiz a window name of its own.
        core.VekApiUI.openWindow('base', `answer_question${Date.now()}`, params);
      }, db.noticeQuizzes[0]!.noticeId),
    );
  const quiz = await open();
  await expect(quiz.locator('.position')).toHaveText('1/4');
  // Three taps lead from the first of four questions to the last without answering any, so the
  // submission has to be stopped.
  for (let at = 0; at < 3; at++) await quiz.getByText('下一题').click();
  await quiz.getByText('提交', { exact: true }).click();
  await phone.expectToast('请完成所有题目后再进行提交');
  expect(phone.requests(submit)).toEqual([]);
  for (let at = 0; at < 3; at++) await quiz.getByText('上一题').click();
  // The first question is answered wrongly and the other three rightly. That gives 30 of 40
  // points, which is not enough here.
  await answer(phone, quiz, false);
  await quiz.getByText('下一题').click();
  await finish(phone, quiz);
  const failed = await phone.page('html/companyNotice/warning_pop');
  await expect(failed.locator('.score')).toHaveText('30');
  await expect(failed.getByText('未通过')).toBeVisible();
  await dismiss(failed);
  await expect.poll(() => phone.windows()).toEqual(['test']);

  await finish(phone, await open());
  const passed = await phone.page('html/companyNotice/warning_pop');
  await dismiss(passed);
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // Both attempts are stored in the order in which they were made, and the incomplete submission
  // has left none.
  expect(db.noticeAttempts.map((attempt) => attempt.score)).toEqual([30, 40]);
});
