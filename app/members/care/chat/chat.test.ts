import '../../../core/ui/fixture';
import { Refusal } from '../../../../backoffice';
import { timeText } from '../../../../backoffice/server/days';
import { findService } from '../../../../backoffice/server/service';
import { expect, reply, tapAgain, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const service = 'MiraBrelService.clerk_assistant';

/** The conversation with a member, which has `count` messages already. */
function talk(phone: TestPhone, count = 0) {
  const { db } = phone.backoffice;
  const her = db.members.find(({ clerkId }) => clerkId === '3001')!;
  const say = (content: string, minutesAgo = 0, fromMember = true) =>
    db.chatMessages.push({
      id: db.newId(),
      clerkId: '3001',
      memberId: her.id,
      fromMember,
      kind: '0',
      content,
      createdAt: timeText(new Date(Date.now() - minutesAgo * 60_000)),
      read: false,
    });
  db.chatMessages = [];
  for (let at = 0; at < count; at++) say(`第${at + 1}条`, count - at, at % 2 === 0);
  const params = { from_id: '3001', to_id: her.id, vip_info: { vip_id: her.id, vip_name: her.name } };
  return { her, say, open: () => phone.open('html/vip/customService/chatrom', { title: her.name, params }) };
}

test('a clerk sends a text and a photo, and the answer comes by itself', async ({ phone }) => {
  const { say, open } = talk(phone, 50);
  const page = await open();
  const bubbles = page.locator('.bubble');
  await expect(bubbles).toHaveCount(20);
  await expect(bubbles.last()).toHaveText('第50条');
  await expect(bubbles.last()).toBeInViewport();

  await page.getByLabel('消息').fill('<b>新款</b>到了');
  await page.getByText('发送', { exact: true }).click();
  await expect(page.locator('.mine').last()).toHaveText('<b>新款</b>到了');
  await expect(page.getByLabel('消息')).toHaveValue('');

  await page.getByLabel('更多').click();
  await page.getByText('相册').click();
  const tap = (name: string) => phone.top.getByRole('button', { name, exact: true }).click();
  await tap('照片 2');
  await tap('完成');
  await expect(page.locator('.mine.photo')).toHaveCount(1);
  await expect(page.getByText('相册')).toBeHidden();

  say('真好看，我周六来');
  await expect(bubbles.last()).toHaveText('真好看，我周六来');
  await expect(bubbles.last()).toBeInViewport();

  const again = await open();
  await expect(again.locator('.bubble')).toHaveCount(20);
  await expect(again.locator('.mine.photo')).toHaveCount(1);
  // 50 messages, a text, a photo and the answer: each scroll to the top brings 20, of which one is there already.
  for (const count of [39, 53]) {
    await expect(async () => {
      await again.locator('.messages').evaluate((area) => (area.scrollTop = 200));
      await again.locator('.messages').evaluate((area) => (area.scrollTop = 0));
      await expect(again.locator('.bubble')).toHaveCount(count, { timeout: 1000 });
    }).toPass();
  }
  await expect(again.locator('.bubble').first()).toHaveText('第1条');
});

test('a text that is not sent stays, and a blank one is none', async ({ phone }) => {
  const { her, open } = talk(phone, 1);
  const page = await open();
  const input = page.getByLabel('消息');
  const send = page.getByText('发送', { exact: true });
  await expect(page.locator('.bubble')).toHaveCount(1);
  await typeIn(input, '  ');
  const recover = phone.refuse(`${service}.SaveMessageService`);
  await input.fill('您的裙子到了');
  await send.click();
  await phone.expectToast('消息没有发送，请重试');
  await expect(input).toHaveValue('您的裙子到了');
  recover();
  await input.press('Enter');
  await expect(page.locator('.mine')).toHaveText('您的裙子到了');
  await expect.poll(() => phone.requests(`${service}.SaveMessageService`)).toMatchObject([{ type: '0' }, { type: '0' }]);

  // The conversation tells whether the member has got the message. The same text is sent again only after a question.
  for (const [loss, words, answer] of [
    ['answer', '给您留着', '取消'],
    ['request', '周六见', '再次提交'],
  ] as const) {
    phone.lose(`${service}.SaveMessageService`, loss);
    await input.fill(words);
    await tapAgain(send);
    await phone.expectToast('没有收到答复，可能已经成功');
    await expect(input).toHaveValue(words);
    await tapAgain(send);
    await reply(phone, '仍要再提交一次吗', answer);
    await expect(input).toHaveValue(loss === 'answer' ? words : '');
  }
  await expect(page.locator('.mine')).toHaveText(['您的裙子到了', '给您留着', '周六见']);
  await expect(page.locator('.under-way')).toHaveCount(0);

  const quiet = phone.refuse(`${service}.QueryChatMessageService`);
  await expect(page.getByText('消息没有更新，正在重试')).toBeVisible();
  quiet();
  await expect(page.getByText('消息没有更新，正在重试')).toBeHidden();

  const detail = await phone.opened('html/vip/index', () => page.getByLabel('会员详情').click());
  await expect(detail.locator('.record')).toContainText(her.name);
});

test('a message shows while it is on its way, and what is written meanwhile goes out after it', async ({ phone }) => {
  const page = await talk(phone, 1).open();
  const input = page.getByLabel('消息');
  const send = page.getByText('发送', { exact: true });
  const mine = page.locator('.mine');
  const saving = `${service}.SaveMessageService`;
  const release = phone.hold(saving);
  await input.fill('裙子到了');
  await send.click();
  await expect(mine).toHaveText(['裙子到了']);
  await tapAgain(send);
  await input.pressSequentially('周六来试吗？');
  await tapAgain(send);
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  await expect(page.locator('.under-way')).toHaveCount(0);
  await expect(mine).toHaveText(['裙子到了', '周六来试吗？']);
  expect(phone.requests(saving)).toHaveLength(2);

  // The conversation has the next message before the answer to sending it has come.
  let answer!: () => void;
  phone.answer(saving, async (ask) => {
    const saved = await findService(saving)!.handler(ask);
    await new Promise<void>((resolve) => (answer = resolve));
    return saved;
  });
  await input.fill('几点？');
  await tapAgain(send);
  await expect(mine).toHaveCount(3);
  await expect(page.locator('.under-way')).toHaveCount(0);
  await expect(mine).toHaveText(['裙子到了', '周六来试吗？', '几点？']);
  answer();

  // A refused text comes back into the input, even if the clerk has written on.
  const refuse = phone.hold(saving, undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await input.fill('或者');
  await tapAgain(send);
  await input.fill('周日？');
  refuse();
  await phone.expectToast('消息没有发送，请重试');
  await expect(input).toHaveValue('或者 周日？');
  await expect(mine).toHaveCount(3);

  const refuseBoth = phone.hold(saving, undefined, () => Promise.reject(new Refusal('系统繁忙')));
  for (const words of ['或者', '周日？']) {
    await input.fill(words);
    await tapAgain(send);
  }
  await input.fill('都行');
  refuseBoth();
  await expect(input).toHaveValue('或者 周日？ 都行');
});
