/*
 * Plays through the group SMS pages as a clerk would: ticking members, writing or picking a text,
 * sending it, and looking at the record. Windows stay open beneath each other, so a test often
 * returns to an earlier one and checks what it kept. Expectations cover both the visible text and
 * the simulated back office, through `db` and the logged requests. An unsent message is a row of
 * `db.groupMessages` with an empty `sentAt`; some tests push one before they open a page, so that
 * the page finds it.
 */
import { expect, reply, tapAgain, tapBar, test, typeIn } from '../../../tools/testing';

const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const opening = { title: '短信群发', params: { rightBtnIcon: 'icon-f012' } };

test('a clerk writes to three members, and the next message starts empty', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await phone.open('html/sms/group_send', opening);
  for (const at of [0, 2, 3]) await page.locator('.vip-list-item').nth(at).click();
  const editor = await phone.opened('html/sms/templates', () => page.getByText('下一步（3）').click());
  await expect(editor.locator('.send-num')).toContainText('3 位');
  // The list stays open below the editor, and must already mark the three as added to the waiting
  // message.
  const added = page.locator('.vip-list-item').first();
  await expect(added).toContainText('已加入待发短信');

  await tapBar(phone);
  const written = editor.locator('.new-temp');
  // With no text typed, the tap must end in a toast. The request count at the end of the test
  // proves that nothing went out here.
  await written.getByText('发送').click();
  await phone.expectToast('请输入短信内容');
  await written.getByRole('textbox').fill('周六新品到店');

  // The text is still there after the clerk has added another member.
  const more = await phone.opened('html/sms/group_send', () => editor.getByText('接收会员').click());
  // Members already in the message are ticked and locked, so they can't be added twice.
  await expect(more.locator('.tick.checked.disabled')).toHaveCount(3);
  // The first row is one of the locked three, so this tap must change nothing. Only the second row
  // is new: the button says 1, and the editor then counts 3 + 1 = 4.
  await more.locator('.vip-list-item').first().click();
  await more.locator('.vip-list-item').nth(1).click();
  const back = await phone.opened('html/sms/templates', () => more.getByText('下一步（1）').click());
  await expect(back.locator('.send-num')).toContainText('4 位');
  await expect(back.locator('.new-temp').getByRole('textbox')).toHaveValue('周六新品到店');

  // The second try uses the template that the first one has saved.
  phone.refuse(`${api}/Mobile_Input_SendMsg`, '短信平台繁忙', 1);
  await back.locator('.new-temp').getByText('发送').click();
  await phone.expectToast('短信平台繁忙');
  const record = await phone.opened('html/sms/send_record', () => tapAgain(back.locator('.new-temp').getByText('发送')));
  // Two taps on send must leave one template with this text. Saving it again on the second try
  // would make two.
  expect(db.messageTemplates.filter(({ text }) => text === '周六新品到店')).toHaveLength(1);
  const newest = record.locator('.row').first();
  await expect(newest).toContainText('周六新品到店');
  await expect(newest).toContainText('4 位会员');
  const receivers = await phone.opened('html/sms/send_record_vips', () => newest.click());
  await expect(receivers.locator('.vip-list-item')).toHaveCount(4);

  // The list of members is still open below. It now shows the next message, which has no members yet.
  await expect.poll(() => phone.windows()).not.toContain('sms_template');
  // The first step back leaves the receivers, the second the record. Each is polled, so that the
  // next step starts from the expected window.
  await phone.back();
  await expect.poll(async () => (await phone.windows()).at(-1)).toBe('send_record');
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('send_record');
  await expect(more.locator('.tick.checked')).toHaveCount(0);
  const empty = await phone.opened('html/sms/templates', () => more.getByText('下一步').click());
  await expect(empty.locator('.send-num')).toContainText('0 位');
  // The text that was sent is now the first stored template, while the field for a new one is
  // empty again.
  await expect(empty.locator('.sms-templates textarea').first()).toHaveValue('周六新品到店');
  await expect(empty.locator('.new-temp textarea')).toHaveValue('');
  // This template has a text, so the missing receivers are what stops it.
  await empty.locator('.sms-templates').getByText('发送', { exact: true }).first().click();
  await phone.expectToast('请先选择接收会员');
  // One request was refused and one accepted. The taps without a text and without receivers added
  // none.
  expect(phone.requests(`${api}/Mobile_Input_SendMsg`)).toHaveLength(2);
});

test('texts stay while the clerk goes back for more members, but not until another day', async ({ phone }) => {
  // Starts from a newly opened list on each call and returns the first template's field, so that a
  // second call shows what a fresh start looks like.
  const write = async () => {
    const members = await phone.open('html/sms/group_send', opening);
    const editor = await phone.opened('html/sms/templates', () => members.getByText('下一步').click());
    return { members, field: editor.locator('.sms-templates textarea').first() };
  };
  const { members, field } = await write();
  // `inputValue` reads at once, so the stored text has to have arrived before it is remembered.
  await expect(field).not.toHaveValue('');
  const saved = await field.inputValue();
  // An emptied field is the hardest edit to keep, because it could be mistaken for one that was
  // never filled.
  await field.fill('');
  await phone.back();
  const again = await phone.opened('html/sms/templates', () => tapAgain(members.getByText('下一步')));
  await expect(again.locator('.sms-templates textarea').first()).toHaveValue('');
  // Opening the list anew brings the stored text back, so the edit was never written to the
  // template itself.
  await expect((await write()).field).toHaveValue(saved);
});

test('the member tab writes to its whole list', async ({ phone }) => {
  const list = await phone.open('html/index_vip', {
    title: '消费会员',
    params: { filter_condition: '3', rightBtnText: '更多' },
  });
  // Waits for the number to be drawn. Parsing an empty label would give NaN.
  await expect(list.locator('.total')).toHaveText(/^\d+ 位会员$/);
  // `parseInt` stops at the first character that isn't a digit, so "25 位会员" gives 25.
  const count = parseInt((await list.locator('.total').textContent())!);
  await tapBar(phone, '更多');
  await (await phone.page('html/UI/slide_menu_right')).getByText('群发短信').click();
  const editor = await phone.page('html/sms/templates');
  await expect(editor.locator('.send-num')).toContainText(`${count} 位`);
  const template = editor.locator('.sms-templates .sms-template').first();
  await template.getByRole('textbox').fill('节日快乐，到店有礼');
  await template.getByText('发送').click();
  await phone.expectToast('发送短信成功');
  const { db } = phone.backoffice;
  expect(db.groupMessages.at(-1)).toMatchObject({ text: '节日快乐，到店有礼' });
  // The edited text must be stored in one template, not in several.
  expect(db.messageTemplates.filter(({ text }) => text === '节日快乐，到店有礼')).toHaveLength(1);
});

test('a condition and a search narrow the list, and all of its loaded rows are ticked at once', async ({ phone }) => {
  const page = await phone.open('html/sms/group_send', opening);
  await expect(page.locator('.vip-list-item').first()).toBeVisible();
  await page.getByText('全选').click();
  // The number in the brackets depends on how many rows are loaded, so only its presence is
  // checked. Without ticks the button has no brackets.
  await expect(page.locator('#nextBtn')).toHaveText(/下一步（\d+）/);
  await tapAgain(page.getByText('取消'));
  await expect(page.locator('#nextBtn')).toHaveText('下一步');

  await page.getByText('筛选').click();
  await page.getByText('近30天消费').click();
  // `find` gives undefined until the request has been made, which fails the match and lets the
  // poll go on. A new condition has to start at the first page, "0".
  await expect
    .poll(() => phone.requests(`${api}/Mobile_Output_SendMsgVipList`).find(({ cond }) => cond === '3'))
    .toMatchObject({ pageindex: '0' });
  const box = page.getByPlaceholder('姓名、手机号或卡号');
  await typeIn(box, '没有这个人');
  await expect(page.getByText('暂无数据')).toBeVisible();
});

test('who is ticked stays so while others are searched for, and gets the SMS too', async ({ phone }) => {
  const page = await phone.open('html/sms/group_send', opening);
  const rows = page.locator('.vip-list-item');
  // The names are read before any search, while the three rows are still in the list.
  const names = await Promise.all([0, 1, 2].map((at) => rows.nth(at).locator('.row-title b').textContent()));
  for (const at of [0, 1]) await rows.nth(at).click();
  const box = page.getByPlaceholder('姓名、手机号或卡号');
  await typeIn(box, names[2]!);
  // Waits for the search result, since ticking all rows of the old list would spoil the count
  // below.
  await expect(rows.first()).toContainText(names[2]!);
  await expect(page.getByText('另有 2 位')).toBeVisible();
  // None of the members in the list is ticked yet.
  await page.getByText('全选').click();
  await expect(page.getByText('取消')).toBeVisible();
  // The two hidden members plus the rows found. If the name fits one member, this is 2 + 1 = 3.
  const count = 2 + (await rows.count());
  await typeIn(box, '没有这个人');
  // No row matches now, so everyone who is ticked is out of sight and has to be in this number.
  await expect(page.getByText(`另有 ${count} 位`)).toBeVisible();
  // Clearing the search brings the rows back, and the second one must still have its tick.
  await typeIn(box, '');
  await expect(rows.nth(1).locator('.tick')).toHaveClass(/checked/);
  const editor = await phone.opened('html/sms/templates', () => page.getByText(`下一步（${count}）`).click());
  await expect(editor.locator('.send-num')).toContainText(`${count} 位`);
  // Once the ticked members are handed to the message, the list below has no ticks left to hand
  // over.
  await expect(page.locator('#nextBtn')).toHaveText('下一步');
});

test('nobody gets an SMS unseen: who is ticked out of sight, was chosen earlier or comes from another phone', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  // These members were chosen yesterday, and the message was never sent. The list doesn't show them.
  const message = { id: db.newId(), userId: '3001', memberIds: ['1', '2'], text: '', sentAt: '' };
  // The row has to exist before the page opens, so that the page takes up this message with its
  // two members.
  db.groupMessages.push(message);
  const page = await phone.open('html/sms/group_send', opening);
  const rows = page.locator('.vip-list-item');
  const second = (await rows.nth(1).locator('.row-title b').textContent())!;
  for (const at of [0, 1]) await rows.nth(at).click();
  // Searching for the second name hides the first member, who is still ticked.
  await typeIn(page.getByPlaceholder('姓名、手机号或卡号'), second);
  // Agreeing to the question unticks the hidden member, which leaves 1 on the button. With the two
  // from yesterday the editor counts 3.
  await page.getByText('另有 1 位').click();
  await reply(phone, '有 1 位不在当前列表');
  const editor = await phone.opened('html/sms/templates', () => tapAgain(page.getByText('下一步（1）')));
  await expect(editor.locator('.send-num')).toContainText('3 位');

  // Changes the row in the back office while the editor is open, as another phone would. The
  // editor still shows 3, but the server now has 5.
  message.memberIds.push('3', '4');
  const send = editor.getByText('发送', { exact: true }).nth(1);
  await send.click();
  await reply(phone, '接收会员已从 3 位变为 5 位', '取消');
  await expect(editor.locator('.send-num')).toContainText('5 位');
  expect(phone.requests(`${api}/Mobile_Input_SendMsg`)).toEqual([]);
  // The editor has shown the new number by now, so this tap goes through without another question.
  await tapAgain(send);
  await phone.expectToast('发送短信成功');
});

test('a connection that is back brings both the templates and the number of members', async ({ phone }) => {
  const message = { id: phone.backoffice.db.newId(), userId: '3001', memberIds: ['1'], text: '', sentAt: '' };
  phone.backoffice.db.groupMessages.push(message);
  // Each call returns a function that ends its refusal, so both services can be restored later.
  const restores = ['Mobile_Output_MsgVipNum', 'Mobile_Output_MsgTemp'].map((name) => phone.refuse(`${api}/${name}`, '系统繁忙'));
  const page = await phone.open('html/sms/templates', { title: '发送短信', params: { msg_id: message.id } });
  for (const missing of ['接收会员人数', '短信模板列表'])
    await expect(page.getByText(`获取${missing}失败：系统繁忙`)).toBeVisible();
  for (const restore of restores) restore();
  // One retry is tapped, yet both the number and the templates have to come back.
  await page.getByText('重试').last().click();
  await expect(page.locator('.send-num')).toContainText('1 位');

  // Reading the templates anew keeps the typed text, and removes a template that the server has deleted.
  const templates = page.locator('.sms-template:visible');
  const count = await templates.count();
  await templates.first().getByRole('textbox').fill('周末见');
  // The server carries out the deletion and only its answer is lost, so the list must be read
  // again to learn the result.
  phone.lose(`${api}/Mobile_Delete_MsgTemp`, 'answer');
  await templates.nth(1).getByText('删除').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(templates).toHaveCount(count - 1);
  await expect(templates.first().getByRole('textbox')).toHaveValue('周末见');
  // Counted just before the pull, so that exactly one further reading can be expected.
  const asked = phone.requests(`${api}/Mobile_Output_MsgTemp`).length;
  await phone.pull();
  await expect.poll(() => phone.requests(`${api}/Mobile_Output_MsgTemp`).length).toBe(asked + 1);
  await expect(templates.first().getByRole('textbox')).toHaveValue('周末见');
});

test('a message without an answer leads to those that were sent, and nobody gets it twice without a question', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const message = { id: db.newId(), userId: '3001', memberIds: [db.members[0]!.id], text: '', sentAt: '' };
  db.groupMessages.push(message);
  const sending = `${api}/Mobile_Input_SendMsg`;
  // Holds back the number of members until `count` is called.
  const count = phone.hold(`${api}/Mobile_Output_MsgVipNum`);
  const page = await phone.open('html/sms/templates', { title: '发送短信', params: { msg_id: message.id } });
  const send = page.getByText('发送', { exact: true }).nth(1);
  // The message isn't sent before the clerk knows the number of members.
  await send.click();
  // The answer arrives after the tap, so the clerk is first asked about the number and can still
  // refuse.
  count();
  await reply(phone, '接收会员共 1 位', '取消');
  // The message isn't sent when its text could not be saved.
  phone.lose(`${api}/Mobile_Update_MsgTemp`, 'answer');
  await tapAgain(send);
  await phone.expectToast('发送失败，请重试');
  // The text is saved before the message is sent, so a save without an answer must stop the
  // sending.
  expect(phone.requests(sending)).toEqual([]);

  // Here the message does go out and only the answer is lost. The record then lists it with its
  // one member.
  phone.lose(sending, 'answer');
  await tapAgain(send);
  const record = await phone.opened('html/sms/send_record', () => reply(phone, '没有收到答复，短信可能已经发出', '查看记录'));
  await expect(record.locator('.row').first()).toContainText('1 位会员');
  await phone.back();
  // The question also comes when the text is another one.
  for (const at of [1, 2]) {
    await tapAgain(page.getByText('发送', { exact: true }).nth(at));
    await reply(phone, '仍要再提交一次吗', '取消');
  }
  // Still the single request whose answer was lost: both cancelled questions sent nothing.
  expect(phone.requests(sending)).toHaveLength(1);
});
