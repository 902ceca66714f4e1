/*
 * Tests the question pages in a browser, with a simulated phone and a back office whose `db` the
 * tests fill and inspect. A test usually calls `fill` first, adds answers with `answer`, opens a
 * page as some user, and then checks the screen, the recorded requests or the data. `fill` must
 * come before `answer`, because it throws away earlier answers and comments. Several windows can
 * be open at once, and many tests check that a lower one hears of what happened above it.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { addPhoto, choose, dismiss, expect, reply, tapAgain, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const services = 'MiraBrelService.question';
const pages = 'html/question_answer';
const [clerk, manager] = ['3001', '3002'];
/**
 * The button `waitAnswer` is missing on purpose in this list: the page itself adds it for a
 * moderator.
 */
const rightBtnIcon = [
  { val: 'message', icon: 'icon-eb50' },
  { val: 'insert', icon: 'icon-f311' },
];

/**
 * The header's buttons are in the frame `base` and not in the board's own frame, so they have to
 * be looked up here.
 */
const header = async (phone: TestPhone) => phone.page('base');
const submit = (phone: TestPhone) => tapBar(phone, '提交');
const openBoard = (phone: TestPhone, user = 'clerk') =>
  phone.open(`${pages}/question_answer_list`, { user, title: '问答天地', params: { rightBtnIcon } });
/**
 * The text matches as a part: '大衣' would also find a card with '大衣橱窗'. Questions in one test need
 * texts that tell them apart.
 */
const card = (board: Frame, text: string) => board.locator('.card', { hasText: text });

/** Leaves only these questions on the board. The clerk has asked those without a `userId`. */
function fill(phone: TestPhone, ...questions: { text: string; userId?: string; boardId?: string }[]) {
  // The arrays are replaced and not emptied, so an array taken from `db` before this call no
  // longer belongs to it.
  const { db } = phone.backoffice;
  db.comments = [];
  db.qaAnswers = [];
  const common = { userId: clerk, boardId: '1', files: [], createdAt: '2024-05-01 10:00:00', pinned: false };
  // Ids follow the position: the first question is '91', the second '92'. The question's own
  // values come last and so override the common ones.
  db.qaQuestions = questions.map((one, at) => ({ ...common, id: String(91 + at), ...one }));
}

/** Adds an answer to a question, and returns the answer's id. */
function answer(phone: TestPhone, questionId: string, userId: string, text: string): string {
  const { db } = phone.backoffice;
  const id = db.newId();
  // The new answer is unread and not accepted, so it can show up in the count of messages of
  // whoever asked the question.
  db.qaAnswers.push({
    id,
    questionId,
    userId,
    text,
    files: [],
    createdAt: '2024-05-02 10:00:00',
    accepted: false,
    read: false,
  });
  return id;
}

test('a question goes from who asks to the moderator of its board, and her accepted answer back to all', async ({ phone }) => {
  fill(phone);
  const board = await openBoard(phone);
  await expect(board.getByText('暂无数据')).toBeVisible();
  const editor = await phone.opened(`${pages}/add`, async () => (await header(phone)).locator('[val=insert]').click());
  await editor.getByPlaceholder('写下你的问题...').click();
  // The line break and the tags test that the text is sent and shown as typed, and that `<b>` is
  // not taken for markup.
  await editor.locator('#writing').fill('羊绒衫怎么洗？\n<b>急</b>');
  await submit(phone);
  await phone.expectToast('请选择问题分类');
  await editor.getByText('商品知识').click();
  await submit(phone);
  await expect(card(board, '羊绒衫怎么洗？')).toContainText('<b>急</b>');
  // A single request in the list proves that the first attempt, without a board, sent nothing.
  expect(phone.requests(`${services}.CreateQuestionService`)).toEqual([
    { content: '羊绒衫怎么洗？\n<b>急</b>', attachList: '[]', question_type: '1', department_id: '101' },
  ]);

  // The question went to board '1', which the manager moderates, so her header counts it as
  // waiting.
  const hers = await openBoard(phone, 'manager');
  const waiting = (await header(phone)).locator('[val=waitAnswer]');
  await expect(waiting).toHaveText('1');
  const pending = await phone.opened(`${pages}/wait_answer_list`, () => waiting.click());
  const reply = await phone.opened(`${pages}/add`, () => pending.getByRole('button', { name: '回答' }).click());
  await submit(phone);
  await phone.expectToast('请输入回答内容');
  await reply.getByPlaceholder('分享你的真实观点或经验...').fill('冷水手洗');
  await submit(phone);
  // Both windows below the editor have to hear of the answer: the pending list loses the question,
  // and the board shows the new text.
  await expect(pending.getByText('暂无数据')).toBeVisible();
  await expect(card(hers, '羊绒衫')).toContainText('冷水手洗');

  await openBoard(phone);
  const messages = (await header(phone)).locator('[val=message]');
  await expect(messages).toHaveText('1');
  const inbox = await phone.opened(`${pages}/massage_list`, () => messages.click());
  await expect(inbox.locator('.row')).toContainText('我的提问:羊绒衫怎么洗？');
  await inbox.getByText('采纳').click();
  await expect(inbox.getByText('已采纳')).toBeVisible();
  // Polled, because the board reports the messages as read without waiting for the request.
  await expect.poll(() => phone.backoffice.db.qaAnswers.map(({ read }) => read)).toEqual([true]);
  await phone.back();
  // Coming back to the board makes it load the counts again, now that the answer has been read.
  await expect(messages).toHaveText('');

  // This user didn't ask the question, so she sees that the answer is accepted but gets no button
  // to change it.
  const other = await openBoard(phone, 'supervisor');
  await expect(card(other, '羊绒衫')).toContainText('已采纳');
  const detail = await phone.opened(`${pages}/question_answer_info`, () => card(other, '羊绒衫').click());
  await expect(detail.locator('.rich')).toHaveText('羊绒衫怎么洗？<b>急</b>');
  await expect(detail.locator('.list')).toContainText('已采纳');
  // The name matches as a part, so this also rules out a button that says 已采纳.
  await expect(detail.getByRole('button', { name: '采纳' })).toHaveCount(0);
});

test('a moderator moves, pins and deletes on all of her boards, and nobody else does', async ({ phone }) => {
  fill(phone, { text: '第一个' }, { text: '第二个', boardId: '3' }, { text: '第三个', boardId: '4' });
  const board = await openBoard(phone, 'manager');
  // Two of the three questions are on the manager's boards, '1' and '3'; board '4' is not hers.
  await expect(board.getByLabel('管理')).toHaveCount(2);
  // Deletion is offered to the asker, and the clerk asked all three questions.
  await expect(board.getByLabel('删除')).toHaveCount(0);
  const manage = async (text: string, act: string) => {
    await tapAgain(card(board, text).getByLabel('管理'));
    // The sheet is drawn in the top page, outside the board's frame. The exact match keeps 置顶 from
    // also finding 取消置顶.
    await phone.top.getByRole('button', { name: act, exact: true }).click();
  };

  await manage('第一个', '置顶');
  // Without the pin this card would not be at the top, since the question filled in last is listed
  // first.
  await expect(board.locator('.card').first()).toContainText('置顶');
  await expect(board.locator('.card').first()).toContainText('第一个');
  await manage('第一个', '取消置顶');
  await expect(board.locator('.list')).not.toContainText('置顶');
  expect(phone.requests(`${services}.UpdateQaQuestionSetTopService`).map((one) => one.is_set_top)).toEqual(['1', '0']);

  // If the moderator leaves the chooser, no question is moved, not even by the next choice.
  await manage('第一个', '转移板块');
  await (await phone.page('html/popover/question_answer_popover')).getByLabel('关闭').click();
  // The closed chooser's frame must be gone first, or the next search for the page could find the
  // old frame instead of the new one.
  await expect.poll(() => phone.top.frames().some((frame) => frame.url().includes('popover'))).toBe(false);
  await manage('第二个', '转移板块');
  const chooser = await phone.page('html/popover/question_answer_popover');
  // Confirming without a chosen board must bring a message and leave the chooser open.
  await chooser.getByText('确定').click();
  await phone.expectToast('请选择板块');
  await chooser.getByText('收银系统').click();
  await tapAgain(chooser.getByText('确定'));
  await phone.expectToast('板块转移成功');
  // Question '92' has left board '3' for board '4', so one of the two manageable cards remains.
  await expect(board.getByLabel('管理')).toHaveCount(1);
  // One request for question '92' shows that the abandoned chooser sent nothing, and didn't act
  // later for question '91' either.
  expect(phone.requests(`${services}.UpdateQuestionQaTypeService`)).toEqual([{ question_type: '4', question_id: '92' }]);

  const hers = await openBoard(phone);
  await expect(hers.locator('.card')).toHaveCount(3);
  await expect(hers.getByLabel('管理')).toHaveCount(0);
  const state = 'mira-service-mobile/api/mobile/question/state';
  // The server reports success here, but with a sentence in place of a number. The page must treat
  // this as a failure, show the sentence and keep the card.
  phone.answer(state, () => Response.json({ success: true, msg: '已有回答，不能删除' }));
  await card(hers, '第一个').getByLabel('删除').click();
  await phone.expectToast('已有回答，不能删除');
  await expect(hers.locator('.card')).toHaveCount(3);
});

test('a tab, a kind of question and a search narrow the list; a new choice ends the search', async ({ phone }) => {
  // Two texts contain 大衣 and two are on board '2', so each filter leaves a different set.
  fill(phone, { text: '大衣' }, { text: '橱窗', boardId: '2' }, { text: '大衣橱窗', userId: manager, boardId: '2' });
  const board = await openBoard(phone);
  const list = `${services}.PageQueryQuestionService`;
  const shown = (...texts: string[]) => expect(board.locator('.question-text')).toHaveText(texts);
  // The question filled in last comes first.
  await shown('大衣橱窗', '橱窗', '大衣');
  await typeIn(board.getByPlaceholder('搜索问题'), ' 大衣 ');
  await shown('大衣橱窗', '大衣');
  await expect(board.getByPlaceholder('搜索问题')).toHaveValue('大衣');
  await board.getByText('陈列搭配').first().click();
  // 橱窗 is back, which shows that the tab ended the search; 大衣 is missing because it is on board
  // '1'.
  await shown('大衣橱窗', '橱窗');
  await expect(board.getByPlaceholder('搜索问题')).toHaveValue('');
  await board.getByText('全部提问').click();
  await choose(phone, '我的提问');
  // The manager asked 大衣橱窗, so of the two questions on board '2' only the clerk's own remains.
  await shown('橱窗');
  // The last request carries the tab and the kind together, and starts again at page 1.
  expect(phone.requests(list).at(-1)).toEqual({
    question_type: '2',
    query_type: '1',
    query_search: '',
    pageindex: '1',
    pageSize: '15',
  });
});

test('the board can’t start without its moderators, says so, and tries again', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  // The refusal holds for one call, so that the retry can succeed.
  phone.refuse(`${services}.QueryIsModeratorService`, '', 1);
  const board = await openBoard(phone);
  await expect(board.getByText('加载筛选列表失败')).toBeVisible();
  await board.getByText('重试').click();
  await expect(card(board, '大衣')).toBeVisible();
});

test('the counts in the header are asked for every ten seconds, until one fails', async ({ phone }) => {
  // The clock must be installed before the board opens, so that the page's timers run on it and
  // `runFor` can move them on.
  await phone.top.clock.install();
  fill(phone, { text: '大衣' });
  const service = `${services}.QueryModeratorToAnswerNumsService`;
  const board = await openBoard(phone, 'manager');
  const waiting = (await header(phone)).locator('[val=waitAnswer]');
  await expect(waiting).toHaveText('1');
  const { qaQuestions } = phone.backoffice.db;
  // A copy under another id gives the moderator a second waiting question. It goes straight into
  // the data, so the page can learn of it only by asking again.
  qaQuestions.push({ ...qaQuestions[0]!, id: '99' });
  await phone.top.clock.runFor(10_000);
  await expect(waiting).toHaveText('2');

  // This refusal has no limit and lasts until `mend` is called.
  const mend = phone.refuse(service);
  await phone.top.clock.runFor(10_000);
  const count = () => phone.requests(service).length;
  // The three requests are the one at the start, the one after ten seconds and the refused one.
  await expect.poll(count).toBe(3);
  mend();
  await phone.top.clock.runFor(30_000);
  await expect(waiting).toHaveText('2');
  // Thirty seconds would have brought three more requests. The count stays at 3 although the
  // service works again, so the failure has ended the repetition.
  expect(count()).toBe(3);
  // Choosing a tab refreshes the page and with it the counts, which gives the fourth request.
  await board.getByText('商品知识').first().click();
  await expect.poll(count).toBe(4);
});

test('photos are numbered as they stand on the screen, and a refused answer keeps all', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  let uploads = 0;
  // The first upload fails, and later ones are named after their number. The second photo thus
  // becomes '2.jpg', and the first one, when it is tried again, '3.jpg'.
  phone.answer('UploadFile', () => (++uploads === 1 ? Promise.reject(new Refusal('文件太大')) : `${uploads}.jpg`));
  const params = { rightBtnText: '提交', common_ops: '{}', eventName: 'onAddAnswer', question_id: '91' };
  const editor = await phone.open(`${pages}/add`, { title: '回答', params });
  for (const name of ['照片 1', '照片 2']) await addPhoto(phone, editor, name);
  await editor.locator('#content').fill('冷水洗');
  await submit(phone);
  // Declining here sends no answer; the next submit uploads the failed photo again.
  await reply(phone, '有图片/视频上传失败，是否继续提交？', '取消');
  const save = `${services}.CreateAnswerService`;
  phone.refuse(save, '繁忙', 1);
  await submit(phone);
  await phone.expectToast('提交失败：繁忙');
  await expect(editor.locator('#content')).toHaveValue('冷水洗');
  await submit(phone);
  // Two requests: the refused one and the successful one. The declined submit is not among them.
  await expect.poll(() => phone.requests(save).length).toBe(2);
  const file = { attach_type: '0', data_type: 1 };
  // '3.jpg' was uploaded last but stands first on the screen, so it must have `order_index` 0.
  expect(JSON.parse(phone.requests(save)[1]!.attachList)).toEqual([
    { ...file, url: '3.jpg', order_index: 0 },
    { ...file, url: '2.jpg', order_index: 1 },
  ]);
  // Two uploads at first and one repetition. The last submit must reuse the finished files and not
  // upload them again.
  expect(uploads).toBe(3);
});

test('who answers a similar question finds her own as she left it', async ({ phone }) => {
  fill(phone, { text: '羊绒衫怎么洗？', userId: manager });
  await openBoard(phone);
  const editor = await phone.opened(`${pages}/add`, async () => (await header(phone)).locator('[val=insert]').click());
  // Tapping `#content` opens a larger field, `#writing`, which also shows similar questions. The
  // words are checked in both fields below.
  await editor.locator('#content').click();
  await editor.locator('#writing').fill('羊绒衫怎么保养');
  const similar = await phone.opened(`${pages}/question_answer_info`, () => editor.getByText('羊绒衫怎么洗？').click());
  // A second editor now lies above the first one, so its text must not get into the unfinished
  // question below.
  const reply = await phone.opened(`${pages}/add`, () => similar.getByText('我来回答').click());
  await reply.locator('#content').fill('冷水洗');
  await submit(phone);
  await expect(similar.getByText('冷水洗')).toBeVisible();
  await phone.back();
  await expect(editor.locator('#writing')).toHaveValue('羊绒衫怎么保养');
  // The first step back closes the search, the second one leaves the editor.
  await phone.back();
  await expect(editor.locator('#writing')).toBeHidden();
  await expect(editor.locator('#content')).toHaveValue('羊绒衫怎么保养');
});

test('answers are praised, answered, accepted and deleted by those who may', async ({ phone }) => {
  fill(phone, { text: '大衣', boardId: '3' });
  const { db } = phone.backoffice;
  answer(phone, '91', '3003', '送去干洗');
  const own = answer(phone, '91', clerk, '我再补充一下');
  // `question_user_id` makes the clerk the asker on this page, which is what gives her the buttons
  // for accepting.
  const params = { question_id: '91', question_user_id: clerk };
  const page = await phone.open(`${pages}/question_answer_info`, { title: '林静怡的提问', params });
  const row = page.locator('.list .row', { hasText: '送去干洗' });
  await expect(page.getByText('2个回答')).toBeVisible();
  // There are two answers, but the clerk may delete just her own.
  await expect(page.getByLabel('删除')).toHaveCount(1);

  await row.getByLabel('赞').click();
  await expect(row.getByLabel('赞')).toHaveText('1');
  await expect(page.locator('.list .row').first()).toContainText('送去干洗');
  await page.getByText('按点赞数量').click();
  // The tap has switched from the order by praise to the order by time, so the praised answer is
  // no longer first.
  await expect(page.locator('.list .row').first()).toContainText('我再补充一下');
  await expect(page.getByText('按发布时间')).toBeVisible();

  const save = 'MiraBrelService.common.comment.SaveCommentService';
  await row.getByText('送去干洗').click();
  const input = page.getByPlaceholder('回复　周明辉');
  await input.fill('多少钱？');
  // Refused once: the first attempt must leave the words in the line, and the second one goes
  // through the button instead of the Enter key.
  phone.refuse(save, '', 1);
  await input.press('Enter');
  await phone.expectToast('回复失败');
  await expect(input).toHaveValue('多少钱？');
  await tapAgain(page.getByText('发布', { exact: true }));
  await phone.expectToast('回复成功');
  // The award window opens after the successful reply and has to be closed before the page can be
  // used again.
  await dismiss(await phone.page('html/common/gold_award'));
  await row.locator('.reply').click();
  await page.getByPlaceholder('回复　林静怡').fill('知道了');
  await tapAgain(page.getByText('发布', { exact: true }));
  // The second reply answers another reply, so it also names the person it is addressed to.
  await expect(row.locator('.reply')).toHaveText(['林静怡：多少钱？', '林静怡回复林静怡：知道了']);
  const { ref_id } = phone.requests(save).at(-1)!;
  expect(phone.requests(save).at(-1)).toMatchObject({ type: '6', comment_type: '0', is_read: '0', ref_id });

  // The long press asks for the deletion. It must not count as a tap as well, which is why the
  // reply line is expected to stay hidden below.
  await row.locator('.reply').last().click({ delay: 700 });
  await reply(phone, '是否删除?');
  await expect(row.locator('.reply')).toHaveCount(1);
  await expect(page.locator('.reply-text')).toBeHidden();

  await row.getByText('采纳').click();
  await expect(row.getByText('已采纳')).toBeVisible();
  expect(db.qaAnswers.map(({ accepted }) => accepted)).toEqual([true, false]);

  // The question belongs to the manager's second board, so she may delete its answers.
  const hers = await phone.open(`${pages}/question_answer_info`, { user: 'manager', title: '', params: { question_id: '91' } });
  // Neither answer is the manager's own; both can be deleted because of the board.
  await expect(hers.getByLabel('删除')).toHaveCount(2);
  await hers.locator('.list .row', { hasText: '我再补充一下' }).getByLabel('删除').click();
  await expect(hers.getByText('1个回答')).toBeVisible();
  expect(db.qaAnswers.some(({ id }) => id === own)).toBe(false);
});

test('the back key and a tap beside the reply line lead back to the page, and empty the line', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  answer(phone, '91', '3003', '送去干洗');
  const page = await phone.open(`${pages}/question_answer_info`, { title: '大衣', params: { question_id: '91' } });
  const line = page.locator('.reply-text');
  // Both ways of leaving go through the same steps, so the line must behave alike for each.
  for (const leave of [() => phone.back(), () => page.locator('.reply-mask').click()]) {
    await tapAgain(page.getByText('送去干洗'));
    await line.fill('哪家店比较');
    await expect(page.getByText('我来回答')).toBeHidden();
    await leave();
    await expect(line).toBeHidden();
    await expect(page.getByText('我来回答')).toBeVisible();
    await tapAgain(page.getByText('送去干洗'));
    // The line is opened again just to see that the abandoned words are gone.
    await expect(line).toHaveValue('');
    // Closes the line again, so that the next round starts from the plain page.
    await phone.back();
  }
  // The page is still open, so the back key closed the line and didn't leave the window.
  expect(await phone.windows()).toEqual(['test']);
});

test('of the same thanks to two colleagues the second, which got lost, is not taken for the first', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  const { db } = phone.backoffice;
  const targetId = answer(phone, '91', manager, '冷水手洗');
  // Both comments belong to the same answer, so the two thanks differ just in the reply they are
  // addressed to.
  const said = { targetKind: '6', targetId, kind: '0', createdAt: '2024-05-03 10:00:00', files: [], replyToId: '', read: true };
  db.comments = [
    { ...said, id: '1', userId: manager, text: '别用热水' },
    { ...said, id: '2', userId: '3003', text: '平铺晾干' },
  ];
  const page = await phone.open(`${pages}/question_answer_info`, { title: '大衣', params: { question_id: '91' } });
  // `typeIn` also sends the line: nothing else is tapped before the message appears.
  const thank = async (text: string) => {
    await tapAgain(page.getByText(text));
    await typeIn(page.locator('.reply-text'), '谢谢');
  };
  await thank('别用热水');
  await phone.expectToast('回复成功');
  await dismiss(await phone.page('html/common/gold_award'));
  // The request itself gets lost here, so the back office never stores the second thanks.
  phone.lose('MiraBrelService.common.comment.SaveCommentService', 'request');
  await thank('平铺晾干');
  // An equal text from the same user is already stored. The page must not take it as proof that
  // the second one arrived, so it reports doubt and keeps the words.
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.reply-text')).toHaveValue('谢谢');
  // The two prepared comments and the first thanks.
  expect(db.comments).toHaveLength(3);
});

test('an answer goes out as it was typed, also one of blanks', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  const params = { rightBtnText: '提交', eventName: 'onAddAnswer', common_ops: {}, question_id: '91' };
  const editor = await phone.open(`${pages}/add`, { title: '回答', params });
  // Two blanks are not an empty answer: they must neither be refused nor trimmed.
  await editor.locator('#content').fill('  ');
  await submit(phone);
  // The editor closes itself once the answer is saved, which leaves no window open.
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(phone.requests(`${services}.CreateAnswerService`)).toMatchObject([{ content: '  ' }]);
});

test('the board shows what became of an answer on the question’s own page', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  answer(phone, '91', manager, '冷水手洗');
  answer(phone, '91', clerk, '我也想知道');
  const board = await openBoard(phone);
  // The page is opened from the board, so the board lies below it and must follow each change
  // without being opened again.
  const page = await phone.opened(`${pages}/question_answer_info`, () => card(board, '大衣').click());
  const row = (text: string) => page.locator('.list .row', { hasText: text });
  await row('冷水手洗').getByText('采纳').click();
  await expect(card(board, '大衣')).toContainText('已采纳');
  await row('我也想知道').getByLabel('删除').click();
  await expect(card(board, '大衣')).not.toContainText('我也想知道');
});

test('an answer and a reply without an answer keep their words, and show below the question', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  const detail = await phone.open(`${pages}/question_answer_info`, { title: '大衣', params: { question_id: '91' } });
  const editor = await phone.opened(`${pages}/add`, () => detail.getByText('我来回答').click());
  await editor.locator('#content').fill('干洗');
  // This time the request arrives and the answer is stored, but the server's response gets lost.
  phone.lose(`${services}.CreateAnswerService`, 'answer');
  await submit(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await submit(phone);
  // The editor warns before it sends the same answer again; declining avoids a duplicate.
  await reply(phone, '仍要再提交一次吗', '取消');
  await phone.back();
  // The stored answer must be on the question's page even though the editor never learned of its
  // success.
  await detail.getByText('干洗').click();
  phone.lose('MiraBrelService.common.comment.SaveCommentService', 'answer');
  await typeIn(detail.locator('.reply-text'), '谢谢');
  await phone.expectToast('没有收到答复，可能已经成功');
  // The reply appears in the list while its words also stay in the line, since the page got no
  // confirmation.
  await expect(detail.locator('.reply')).toHaveText('林静怡：谢谢');
  await expect(detail.locator('.reply-text')).toHaveValue('谢谢');
  const { qaAnswers, comments } = phone.backoffice.db;
  // One answer and one comment: in spite of the doubt, nothing was stored twice.
  expect([qaAnswers, comments].map(({ length }) => length)).toEqual([1, 1]);
});

test('a message tells what it answers; a refused acceptance is taken back', async ({ phone }) => {
  fill(phone, { text: '大衣' }, { text: '橱窗', userId: manager });
  const { db } = phone.backoffice;
  // `toHer` is the manager's answer to the clerk's question '91'. `hers` is the clerk's own answer
  // to question '92', and the comment added below replies to it.
  const toHer = answer(phone, '91', manager, '干洗');
  const hers = answer(phone, '92', clerk, '放三套');
  const reply = { targetKind: '6', targetId: hers, kind: '0', userId: manager, createdAt: '2024-05-03 10:00:00', files: [] };
  db.comments.push({ ...reply, id: '501', text: '哪三套？', replyToId: '', read: false });
  const page = await phone.open(`${pages}/massage_list`, { title: '我的消息' });
  const [said, answered] = [page.locator('.row', { hasText: '哪三套？' }), page.locator('.row', { hasText: '干洗' })];
  await expect(said).toContainText('我：放三套');
  await expect(said).toContainText('问:橱窗');
  // A reply to the clerk's own answer is nothing that she could accept, so its row has no such
  // button.
  await expect(said.getByText('采纳')).toHaveCount(0);

  phone.refuse(`${services}.AcceptedAnswerService`, '系统繁忙', 1);
  await answered.getByText('采纳').click();
  await phone.expectToast('系统繁忙');
  // After the refusal the row must not claim an acceptance that the server doesn't have.
  await expect(answered.getByText('已采纳')).toHaveCount(0);
  await tapAgain(answered.getByText('采纳'));
  await expect(answered.getByText('已采纳')).toBeVisible();

  const sent = () => phone.requests('MiraBrelService.common.comment.SaveCommentService').at(-1);
  // Both replies are filed under an answer through `ref_id`; the reply to a comment also names
  // that comment.
  for (const [row, target] of [
    [said, { ref_id: hers, reply_comment_id: '501' }],
    [answered, { ref_id: toHer, reply_comment_id: '' }],
  ] as const) {
    await row.getByRole('button', { name: '回复' }).click();
    await page.getByPlaceholder('回复　沈佳慧').fill('谢谢');
    await tapAgain(page.getByText('发布', { exact: true }));
    await phone.expectToast('回复成功');
    expect(sent()).toMatchObject(target);
    // The award window doesn't have to appear for each reply, so it is closed only if it is there.
    const award = phone.top.frames().find((frame) => frame.url().includes('gold_award'));
    if (award) await dismiss(award);
  }
});

test('of two reports in a row the later one counts', async ({ phone }) => {
  fill(phone, { text: '大衣' });
  answer(phone, '91', manager, '干洗');
  const page = await phone.open(`${pages}/question_answer_info`, { title: '', params: { question_id: '91' } });
  await expect(page.locator('.list .row')).toHaveCount(1);
  const waiting: (() => void)[] = [];
  // Each request gets its number on arrival and then hangs until the test calls its entry in
  // `waiting`, so the test decides when the responses come.
  phone.answer(`${services}.PageQueryAnswerService`, async () => {
    const answer_content = `第${waiting.length + 1}次`;
    await new Promise<void>((resolve) => waiting.push(resolve));
    return { data: [{ answer_id: '1', answer_content }], total: 1 };
  });
  for (const count of [1, 2]) {
    await page.evaluate(() => core.VekApiUI.sendEvent('onAddAnswer'));
    // Waits until the request has arrived before the next report is sent, which fixes the
    // numbering.
    await expect.poll(() => waiting.length).toBe(count);
  }
  // The listener must exist before the first response is released, or it could miss it.
  const first = phone.top.waitForResponse(async (response) => (await response.text()).includes('第1次'));
  waiting[0]!();
  await first;
  waiting[1]!();
  // The first result has already arrived by now, so this shows that the later report's result
  // replaces it.
  await expect(page.locator('.list .row-text')).toHaveText('第2次');
});
