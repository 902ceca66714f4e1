/*
 * Runs the feedback channel end to end against a simulated back office: board, editor, pending
 * list and message list. The tests open pages as a certain user, act on them, and check the screen
 * as well as the requests or records that result. Tests that pick records by position empty the
 * tables first, since `db.comments[1]` and the like depend on it. Header buttons are looked up on
 * the `base` page, because they lie outside the content page.
 */
import { dismiss, expect, reply, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const api = 'mira-service-mobile/api/mobile/feedback/app';
const saveComment = 'MiraBrelService.common.comment.SaveCommentService';

const header = async (phone: TestPhone) => phone.page('base');
const commit = (phone: TestPhone) => tapBar(phone, '提交');
const openBoard = (phone: TestPhone, user = 'clerk') =>
  phone.open('html/green_channel/index', { user, edition: 'tkw', title: '绿色通道' });

test('a feedback reaches the administrators, their answer its author, and both go on talking', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.feedback = [];
  db.comments = [];
  const board = await openBoard(phone);
  await expect(board.locator('.nodata')).toBeVisible();
  const form = await phone.opened('html/green_channel/add', async () => (await header(phone)).locator('[val="insert"]').click());
  await commit(phone);
  await phone.expectToast('请输入反馈内容');
  await form.locator('#content').fill('试衣间 100%25+ 坏了 <b>😀');
  await commit(phone);
  await phone.expectToast('请选择反馈分类');
  await form.getByText('其他').click();
  // One refusal makes the next tap on submit send the same form again. The earlier taps without a
  // text or a category send nothing, so the accepted request is number 1 in the record, after the
  // refused number 0.
  phone.refuse(`${api}/insert`, '', 1);
  await commit(phone);
  await phone.expectToast('提交失败');
  await commit(phone);
  await phone.expectToast('提交成功');
  const sent = phone.requests(`${api}/insert`)[1]!;
  expect(sent).toMatchObject({ labelId: '5', imgs: '[]' });
  // The typed `100%25+` goes out as `100%2525+`: each percent sign becomes `%25` while the plus
  // stays. The emoji becomes its two UTF-16 halves. Decoding twice, or reading the plus as a
  // space, would break the check of the card below.
  expect(sent.feedbackContent).toBe('%u8BD5%u8863%u95F4%20100%2525+%20%u574F%u4E86%20%3Cb%3E%uD83D%uDE00');
  const card = board.locator('.card');
  await expect(card.locator('.row-text')).toHaveText('试衣间 100%25+ 坏了 <b>😀');
  // Authors see a mask in place of their own name; the office sees the real one.
  await expect(card.locator('.row-title')).toHaveText('***');

  const office = await openBoard(phone, 'office');
  await expect(office.locator('.card .row-title')).toHaveText('林静怡');
  await expect((await header(phone)).locator('[val="waitAnswer"] .num')).toHaveText('1');
  const pending = await phone.opened('html/green_channel/wait_answer_list', async () =>
    (await header(phone)).locator('[val="waitAnswer"]').click(),
  );
  // Hides the imported `reply` helper for the rest of this test, where the name stands for the
  // editor page.
  const reply = await phone.opened('html/green_channel/add', () => pending.getByRole('button', { name: '回复' }).click());
  await reply.getByPlaceholder('回复@林静怡').fill('明天来修');
  await commit(phone);
  await phone.expectToast('回复成功');
  await expect(pending.locator('.nodata')).toBeVisible();
  // Type 8 ties a comment to the feedback itself and begins a conversation. The later replies have
  // type 1, and their `ref_id` is the first comment of that conversation.
  expect(phone.requests(saveComment)[0]).toMatchObject({ type: '8', ref_id: db.feedback[0]!.id, content: escape('明天来修') });

  const own = await openBoard(phone);
  await expect((await header(phone)).locator('[val="message"] .num')).toHaveText('1');
  const said = own.locator('.said');
  await expect(said).toHaveText('许文博：明天来修');
  await said.click();
  // The `%21` is typed literally. It would turn into an exclamation mark if the text were decoded
  // once too often.
  await own.getByPlaceholder('回复　许文博').fill('1+1 谢谢%21');
  await own.getByText('发布').click();
  await phone.expectToast('回复成功');
  await expect(said.last()).toHaveText('***回复许文博：1+1 谢谢%21');
  const [first] = db.comments;
  expect(phone.requests(saveComment)[1]).toMatchObject({ type: '1', ref_id: first!.id, reply_comment_id: first!.id });
  // The award page comes up after the reply and is closed before the board is tapped again.
  await dismiss(await phone.page('html/common/gold_award'));
  // Users can't answer their own comments.
  await said.last().click();
  await expect(own.locator('.reply-bar')).toBeHidden();

  const messages = await phone.open('html/green_channel/massage_list', { user: 'office', edition: 'tkw', title: '我的消息' });
  await expect(messages.locator('.message-quote')).toHaveText('许文博回复: 明天来修');
  await expect(messages.locator('.message-about')).toContainText('问题反馈');
  const again = await phone.opened('html/green_channel/add', () => messages.getByRole('button', { name: '回复' }).click());
  await again.getByPlaceholder('回复@林静怡').fill('不客气');
  await commit(phone);
  await phone.expectToast('回复成功');
  // The office answers the second comment, yet `ref_id` still names the first one: the root of the
  // conversation stays, and `reply_comment_id` moves along.
  expect(phone.requests(saveComment)[2]).toMatchObject({ type: '1', ref_id: first!.id, reply_comment_id: db.comments[1]!.id });

  // With `admin: false` the page is told its role and needn't ask for it, so it shows the user's
  // heading and masks the name in the quote.
  const answers = await phone.open('html/green_channel/massage_list', {
    edition: 'tkw',
    title: '我的消息',
    params: { admin: false },
  });
  await expect(answers.locator('.message-quote').first()).toHaveText('***回复许文博: 1+1 谢谢%21');
  await expect(answers.locator('.message-about').first()).toContainText('反馈内容');
  await phone.opened('html/green_channel/add', () => answers.getByRole('button', { name: '回复' }).first().click());
  await expect((await phone.page('html/green_channel/add')).getByPlaceholder('回复@管理员')).toBeVisible();
});

test('a feedback or an answer without an answer keeps its words, and isn’t sent twice without a question', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.feedback = [];
  db.comments = [];
  const board = await openBoard(phone);
  const form = await phone.opened('html/green_channel/add', async () => (await header(phone)).locator('[val="insert"]').click());
  await form.locator('#content').fill('灯坏了 50%');
  await form.getByText('其他').click();
  // The back office stores the feedback but its answer is lost, so the page can't know the
  // outcome. A second tap has to ask before it sends. Declining must leave one record and the
  // typed words.
  phone.lose(`${api}/insert`, 'answer');
  await commit(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await commit(phone);
  await reply(phone, '仍要再提交一次吗', '取消');
  await expect(form.locator('#content')).toHaveValue('灯坏了 50%');
  await phone.back();
  await expect(board.locator('.card')).toHaveCount(1);

  const office = await openBoard(phone, 'office');
  const answer = await phone.opened('html/green_channel/add', () => office.getByRole('button', { name: '回复' }).click());
  await answer.locator('#content').fill('明天来修');
  await commit(phone);
  await phone.expectToast('回复成功');
  const own = await openBoard(phone);
  await own.locator('.said').click();
  // The same loss in the reply line of the board: the comment is stored and appears, while the
  // words stay in the field because no success was reported.
  phone.lose(saveComment, 'answer');
  await typeIn(own.locator('.reply-text'), '谢谢');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(own.locator('.said')).toHaveCount(2);
  await expect(own.locator('.reply-text')).toHaveValue('谢谢');
  expect(db.feedback).toHaveLength(1);
  // Records keep the encoded form, hence the `unescape` before the comparison.
  expect(db.comments.map(({ text }) => unescape(text))).toEqual(['明天来修', '谢谢']);
});

test('a search stays in force in other tabs; who deletes a feedback is asked first', async ({ phone }) => {
  const board = await openBoard(phone);
  const cards = board.locator('.card');
  await expect(cards.first()).toBeVisible();
  await typeIn(board.locator('.ipt'), ' 优惠券 ');
  // Polls, since the request may go out some time after the typing. The blanks around the word are
  // trimmed, and -2 is the value of the tab that shows all labels.
  await expect.poll(() => phone.requests(`${api}/page`).at(-1)).toMatchObject({ labelId: '-2', keyword: '优惠券' });
  await board.getByText('系统问题', { exact: true }).click();
  await expect
    .poll(() => phone.requests(`${api}/page`).at(-1))
    .toMatchObject({ labelId: '1', keyword: '优惠券', isAdmin: 'false' });
  await expect(cards.first()).toBeVisible();
  // Counted once a card of the filtered list is visible, so that the number after deleting is
  // compared with a loaded list.
  const count = await cards.count();
  await cards.first().getByText('删除').click();
  await reply(phone, '确定要删除吗?');
  await phone.expectToast('删除成功');
  await expect(cards).toHaveCount(count - 1);
});

test('without an answer about the role the board says so and tries again', async ({ phone }) => {
  phone.refuse(`${api}/query/admin`, '', 1);
  const board = await openBoard(phone, 'office');
  await expect(board.getByText('获取身份失败')).toBeVisible();
  // While the role is unknown the header has the user's buttons, so a feedback can still be
  // entered. Only one role request is refused, so the retry succeeds and brings the office its own
  // button.
  await expect((await header(phone)).locator('[val="insert"]')).toBeVisible();
  await board.getByText('重试').click();
  await expect(board.locator('.card').first()).toBeVisible();
  await expect((await header(phone)).locator('[val="waitAnswer"] .num')).not.toBeEmpty();
});

test('messages that were read count no more once the board is back', async ({ phone }) => {
  await openBoard(phone);
  const message = (await header(phone)).locator('[val="message"]');
  await expect(message.locator('.num')).not.toBeEmpty();
  const messages = await phone.opened('html/green_channel/massage_list', () => message.click());
  await expect(messages.locator('.row').first()).toBeVisible();
  // Going back makes the board appear again, which loads the counts anew. By then the messages
  // that were listed must no longer count as unread.
  await phone.back();
  await expect(message.locator('.num')).toBeEmpty();
});

test('only head office answers a feedback, and only its author joins in', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Needs a feedback in the prepared data whose author is the first user, whom the checks below
  // take to be the clerk.
  const { id } = db.feedback.find(({ userId }) => userId === db.users[0]!.id)!;
  db.comments = [];
  // Calls the comment service from an unrelated page, so the back office itself must enforce the
  // rules. Going through the feedback pages would only show which buttons they offer.
  const say = async (user: string, type: string, ref_id: string) => {
    const page = await phone.open('html/trial/hello', { user });
    return page.evaluate(async (about) => (await core.Brel.common.addComment({ ...about, content: 'x' }))?.success, {
      type,
      ref_id,
    });
  };
  expect(await say('clerk', '8', id)).toBe(false);
  expect(await say('office', '8', id)).toBe(true);
  // The clerk's refused comment must not have been stored, or it would be picked here in place of
  // the office's answer.
  const [answer] = db.comments;
  expect(await say('manager', '1', answer!.id)).toBe(false);
  expect(await say('clerk', '1', answer!.id)).toBe(true);
});
