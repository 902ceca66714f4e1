/*
 * Checks that a member's money is neither lost nor taken or credited twice when a top-up is cut
 * short: by the back key, a lost answer, a dead line or the end of the app. The tests steer the
 * server's answers, change its payments directly, and then compare the balance with the number of
 * requests. A held request stands for an answer on its way, and a restart for an app that ended
 * before it came. The plan used throughout costs 500 and credits 550.
 */
import type { Frame } from '@playwright/test';
import { type Handler, Refusal } from '../../../backoffice/server/service';
import { asked, expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { paymentCodes as codes } from '../../cashier/fixture';
import {
  buy,
  checked,
  expectBackAtPlans,
  issued,
  memberOf,
  open,
  payBy,
  procedure,
  real,
  scanned,
  showQrCode,
  silence,
  written,
} from './fixture';

/**
 * Changes the payment on the server alone, as when the customer pays on her own phone. The page
 * learns of it only through its next check.
 */
function payFirstQrCode({ backoffice: { db } }: TestPhone): void {
  db.payments.find(({ id }) => id === db.topUps[0]!.id)!.state = 'paid';
}

const records = 'MiraBrelService.vip_purse.QueryVipPurseRecordService';
/**
 * Dialogs are frames of their own, so an empty list means that nobody is being asked anything.
 */
const questions = ({ top }: TestPhone) => top.frames().filter((frame) => /transparent_pop/.test(frame.url()));

/** Stops the page's regular queries. A payment is then found only by what the clerk does. */
const holdPolls = (page: Frame) =>
  page.evaluate(() => {
    // The 5000 must equal `pauseMilliseconds` of the code page. Timers of that length never run,
    // all others do. If the two differed, the regular checks could find the payment and the tests
    // would pass without the step they are about.
    const wait = window.setTimeout;
    Object.assign(window, { setTimeout: (act: () => void, time?: number) => (time === 5000 ? 0 : wait(act, time)) });
  });

/** Expects the dialog to stay open after the back key. The dialog reacts at once, so there is no need to wait longer. */
async function expectToOutlastBack(phone: TestPhone, question: RegExp) {
  const dialog = await asked(phone, question);
  // The title changes in a later task than the key event, so the handlers that run during the
  // event are done by then. Seeing the title proves that the key reached the dialog, which a
  // dialog merely staying open would not.
  await dialog.evaluate(() => device.events.on('keyback', () => setTimeout(() => (document.title = 'heard'))) && undefined);
  await phone.back();
  await expect.poll(() => dialog.title()).toBe('heard');
  await expect(dialog.getByText(question)).toBeVisible();
}

// Each entry is a way to turn away from the QR code that is shown. All three have to look for a
// payment first.
for (const [how, leave] of [
  ['going back', (phone: TestPhone) => phone.back()],
  ['turning to the scanner', (_: TestPhone, page: Frame) => page.getByText('扫码收款').click()],
  ['asking for a new code', (_: TestPhone, page: Frame) => tapAgain(page.getByText('重新获取二维码'))],
] as const) {
  test(`${how} first credits a QR code that was just paid, also a former one`, async ({ phone }) => {
    const her = memberOf(phone);
    const page = await buy(phone, await open(phone, 'topup_plan', her.id));
    await holdPolls(page);
    await showQrCode(page);
    const picture = page.getByAltText('收款二维码');
    // Kept to notice the second code: the picture is there all the time, and only its source
    // changes.
    const former = (await picture.getAttribute('src'))!;
    await page.getByText('重新获取二维码').click();
    await expect(picture).not.toHaveAttribute('src', former);
    // Lets these checks go out while the first code is still unpaid, so that the payment is left
    // for the step under test to find.
    await expect.poll(() => phone.requests(checked).length).toBeGreaterThan(1);
    payFirstQrCode(phone);
    await leave(phone, page);
    await expect.poll(() => her.walletBalance).toBe(550);
    await expectBackAtPlans(phone);
    // The two codes are the first and its replacement. Asking for a new one after the payment must
    // not issue a third.
    expect(phone.requests(issued)).toHaveLength(2);
  });
}

test('who goes back while a second QR code is being made credits the first, which was just paid', async ({ phone }) => {
  const her = memberOf(phone);
  const page = await buy(phone, await open(phone, 'topup_plan', her.id));
  await holdPolls(page);
  await showQrCode(page);
  // Held only after the first code is shown, so the second request stays open while the clerk goes
  // back, and the credit can come from the first code alone.
  phone.hold(issued);
  await page.getByText('重新获取二维码').click();
  await expect.poll(() => phone.requests(issued)).toHaveLength(2);
  payFirstQrCode(phone);
  await phone.back();
  await expect.poll(() => her.walletBalance).toBe(550);
  await expectBackAtPlans(phone);
});

test('an unpaid QR code is kept and credits nothing; one that cannot be checked is asked about', async ({ phone }) => {
  const page = await buy(phone, await open(phone, 'topup_plan', memberOf(phone).id));
  await showQrCode(page);
  await page.getByText('扫码收款').click();
  await expect(phone.top.locator('.scan-view')).toBeVisible();
  await showQrCode(page);
  // Turning to the scanner and back shows the code that was already issued.
  expect(phone.requests(issued)).toHaveLength(1);
  // Without an answer the page cannot tell unpaid from paid, so it asks. With the real answer,
  // unpaid, it closes without a question.
  phone.answer(checked, silence);
  await phone.back();
  await reply(phone, '无法查询二维码是否已付款', '继续等待');
  expect(await phone.windows()).toContain('vip_purse_pay_code');
  phone.answer(checked, real(checked));
  await phone.back();
  await expectBackAtPlans(phone);
  expect(phone.requests(written)).toEqual([]);
});

test('on a dead line the clerk may leave before a QR code has come, and is soon asked about one that was shown', async ({
  phone,
}) => {
  const plans = await open(phone, 'topup_plan', memberOf(phone).id);
  // No code has been shown yet, so nobody can have paid and the clerk may leave without a
  // question.
  const release = phone.hold(issued);
  await (await buy(phone, plans)).getByText('二维码收款').click();
  await expect.poll(() => phone.requests(issued)).toHaveLength(1);
  await phone.back();
  await expectBackAtPlans(phone);
  release();

  await showQrCode(await buy(phone, plans));
  const answer = phone.hold(checked);
  // The clock is replaced before the back key, so that the waiting time which begins there can be
  // skipped instead of sat through.
  await phone.top.clock.install();
  await phone.back();
  await expect.poll(() => phone.requests(checked).length).toBeGreaterThan(1);
  await phone.top.clock.fastForward(5000);
  await reply(phone, '无法查询二维码是否已付款', '顾客未付款');
  await expectBackAtPlans(phone);
  answer();
});

test('who leaves a QR code that the server calls unpaid by a failure is asked nothing, until it is known to be paid', async ({
  phone,
}) => {
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  await showQrCode(await buy(phone, plans));
  // The server does answer here, though with a failure, and that differs from silence: the clerk
  // leaves without a question. The payment is still remembered, and the next tap on an amount
  // finds it.
  const recover = phone.refuse(checked, '系统繁忙');
  payFirstQrCode(phone);
  await phone.back();
  await expectBackAtPlans(phone);
  recover();
  await plans.locator('.vek-op', { hasText: '¥550' }).click();
  await reply(phone, '尚未到账', '充值到账');
  await expect.poll(() => her.walletBalance).toBe(550);
});

test('while nobody can say whether a QR code is paid no other money is taken, and waiting finds the payment', async ({
  phone,
}) => {
  const her = memberOf(phone);
  const page = await buy(phone, await open(phone, 'topup_plan', her.id));
  await showQrCode(page);
  await page.getByText('扫码收款').click();
  await expect(phone.top.locator('.scan-view')).toBeVisible();
  phone.answer(checked, silence);
  payFirstQrCode(phone);
  await phone.showCode(codes.good);
  await asked(phone, '无法查询二维码是否已付款');
  // The real answer is put back before the clerk chooses to wait, because the checks that follow
  // have to find the payment.
  phone.answer(checked, real(checked));
  await reply(phone, '无法查询二维码是否已付款', '继续等待');
  await expect.poll(() => her.walletBalance).toBe(550);
  // The code that was shown to the scanner was never charged. Otherwise the member would have paid
  // 500 twice.
  expect(phone.requests(scanned)).toEqual([]);
});

test('a scanned payment is waited for, and one without an answer is not called failed', async ({ phone }) => {
  const her = memberOf(phone);
  const page = await buy(phone, await open(phone, 'topup_plan', her.id));
  phone.answer(scanned, silence);
  await phone.showCode(codes.good);
  await expectToOutlastBack(phone, /顾客可能已经付款/);
  await reply(phone, /顾客可能已经付款.*核对/);

  let finish: (() => void) | undefined;
  // The payment is made on the server only when `finish` is called. Until the request has arrived
  // `finish` is undefined, so waiting for it makes sure that the back key is pressed while the
  // payment is under way.
  phone.answer(scanned, (ask) => new Promise((resolve) => (finish = () => resolve(real(scanned)(ask)))));
  await page.getByText('扫码收款').click();
  await phone.showCode(codes.good);
  await expect.poll(() => finish).toBeDefined();
  await phone.back();
  await phone.expectToast('正在等待支付结果，请稍候');
  finish!();
  await expect.poll(() => her.walletBalance).toBe(550);
});

test('a payment that the server refuses for want of a login was not made', async ({ phone }) => {
  await buy(phone, await open(phone, 'topup_plan', memberOf(phone).id));
  // Makes the login invalid on the server. It refuses before any money moves, so the page may say
  // plainly that the payment failed, instead of warning that the customer may have paid.
  phone.backoffice.db.sessionSecret += '+';
  await phone.showCode(codes.good);
  await expect((await asked(phone, '登录信息已失效')).getByText('支付失败')).toBeVisible();
});

test('a write that failed is tried again, one whose answer was lost is found, and both credit once', async ({ phone }) => {
  const her = memberOf(phone);
  await buy(phone, await open(phone, 'topup_plan', her.id));
  // The first write is refused and changes nothing. The second is carried out, but its answer is
  // replaced by silence. Further writes would get the real answer and show up in the count below.
  const tries: Handler[] = [() => Promise.reject(new Refusal('系统繁忙')), (ask) => real(written)(ask) ?? silence()];
  phone.answer(written, (ask) => (tries.shift() ?? real(written))(ask));
  await phone.showCode(codes.good);
  await reply(phone, /增加会员账号金额失败，支付单号：\d+/, '重试');
  await phone.expectToast('充值成功');
  expect(her.walletBalance).toBe(550);
  // One refused write and one whose answer was lost. The phone found the second on the server,
  // since a third request would make this 3.
  expect(phone.requests(written)).toHaveLength(2);
});

async function restart(phone: TestPhone) {
  await phone.restart();
  await phone.top.waitForFunction(() => window.phone?.ready);
}

test('a write that the app has not outlived is made with the next top-up page, unless nobody wants it', async ({ phone }) => {
  const her = memberOf(phone);
  await buy(phone, await open(phone, 'topup_plan', her.id));
  // This write never ends and changes nothing on the server, so the app is restarted with the
  // money taken and the wallet still empty.
  phone.answer(written, () => new Promise(() => {}));
  await phone.showCode(codes.good);
  await expect.poll(() => phone.requests(written).length).toBe(1);
  await restart(phone);
  phone.answer(written, real(written));
  // Another record's number may contain the number of this payment.
  const { db } = phone.backoffice;
  const former = db.walletRecords.find(({ type }) => type === '0')!;
  // If the payment had the number 25, this record would get 125. A search for 25 that accepts a
  // part of a number would take the payment as credited, and the member would lose it.
  db.walletRecords.push({ ...former, id: `1${db.topUps[0]!.id}`, memberId: her.id });
  // The first round gives up at the second question and credits nothing, so the next page has to
  // ask both again. The second round writes.
  for (const answer of ['取消', '再次提交']) {
    await open(phone, 'topup_plan', her.id);
    await reply(phone, /已收款，但尚未到账，支付单号：\d+/, '充值到账');
    await reply(phone, '可能已经成功', answer);
  }
  await phone.expectToast('充值成功');
  expect(her.walletBalance).toBe(550);
});

test('a QR code that was paid when the app had ended is credited with the next top-up page, once', async ({ phone }) => {
  const her = memberOf(phone);
  await showQrCode(await buy(phone, await open(phone, 'topup_plan', her.id)));
  await restart(phone);
  payFirstQrCode(phone);
  // The other top-up page is opened on purpose: what is kept belongs to the member and not to the
  // page where she bought.
  await open(phone, 'free_charge', her.id);
  await reply(phone, /已收款，但尚未到账，支付单号：\d+/, '充值到账');
  await phone.expectToast('充值成功');
  const plans = await open(phone, 'topup_plan', her.id);
  await expect(plans.getByText('¥550')).toBeVisible();
  // Opening one more page brought no second write.
  expect([her.walletBalance, phone.requests(written).length]).toEqual([550, 1]);
});

test('who pays after the clerk has gone back is credited when her own wallet is opened, now or later', async ({ phone }) => {
  const { db } = phone.backoffice;
  const two = db.members.filter(({ storeId, walletBalance }) => storeId === '101' && !walletBalance).slice(0, 2);
  for (const { id } of two) {
    await showQrCode(await buy(phone, await open(phone, 'topup_plan', id)));
    await phone.back();
    await expectBackAtPlans(phone);
  }
  // Marks the payments of both members as paid, and leaves those that belong to no top-up alone.
  for (const payment of db.payments) if (db.topUps.some(({ id }) => id === payment.id)) payment.state = 'paid';
  // The top-ups stand in the order in which they were bought, so the first text belongs to the
  // first member.
  const [first, second] = db.topUps.map(({ id }) => `已收款，但尚未到账，支付单号：${id}`);
  const wallet = await open(phone, 'index', two[0]!.id);
  // The back key closes the question without an answer, which means later: the payment stays and a
  // page opened afterwards asks again.
  const leaveForLater = async () => {
    const question = await asked(phone, first!);
    await phone.back();
    await expect.poll(() => question.isDetached()).toBe(true);
    // The page hears of the answer a moment later, and stays open until then.
    await phone.top.waitForTimeout(500);
  };
  await leaveForLater();
  await wallet.getByText('方案充值').click();
  await leaveForLater();
  // Counted before going back, so that one more search proves that the wallet looked again. Only
  // then does the absence of a question mean something.
  const searches = phone.requests(records).length;
  await phone.back();
  // The wallet finds the payment again, but doesn't ask a second time.
  await expect.poll(() => phone.requests(records).length).toBe(searches + 1);
  await phone.top.waitForTimeout(500);
  expect(questions(phone)).toEqual([]);
  await tapAgain(wallet.getByText('方案充值'));
  await reply(phone, first!, '充值到账');
  await phone.expectToast('充值成功');
  // Opening the first member's wallet credited her alone, although the second had paid as well.
  expect(two.map(({ walletBalance }) => walletBalance)).toEqual([550, 0]);

  // One tap on the wrong button must not lose the other member's money.
  const before = phone.requests(checked).length;
  // Cancelling the second question keeps the payment, so it is asked about at the next opening.
  // Confirming it drops the payment for good.
  for (const answer of ['取消', '不再提醒']) {
    await open(phone, 'index', two[1]!.id);
    await reply(phone, second!, '已另行处理');
    await reply(phone, '确定500元已另行处理？', answer);
  }
  const last = await open(phone, 'index', two[1]!.id);
  await expect(last.locator('.figure')).toHaveText('0元');
  // One check for each of the two openings in the loop. The third opening makes none, because
  // nothing is kept any more.
  expect(phone.requests(checked)).toHaveLength(before + 2);
});

async function payInCash(phone: TestPhone, plans: Frame) {
  await plans.locator('.vek-op', { hasText: '¥550' }).click();
  await payBy(phone, '现金');
  await reply(phone, '是否确定现金已收款');
}

// The amount in the message is the price of 500 and not the credited 550, since it tells the clerk
// what the member may have paid.
for (const [way, take, words] of [
  [
    'by code',
    async (phone: TestPhone, plans: Frame) => (await buy(phone, plans)) && phone.showCode(codes.good),
    /充值500元：没有收到支付结果，顾客可能已经付款/,
  ],
  ['in cash', payInCash, /充值500元：.*请勿再向顾客收款/],
] as const) {
  test(`a payment ${way} that the app has not outlived is told before she is asked for money again`, async ({ phone }) => {
    const her = memberOf(phone);
    const service = way === 'by code' ? scanned : procedure('VipPursesummit');
    // The request arrives but gets no answer, so the note that was kept before sending is still
    // there after the restart.
    phone.hold(service);
    await take(phone, await open(phone, 'topup_plan', her.id));
    await expect.poll(() => phone.requests(service)).toHaveLength(1);
    await restart(phone);
    await open(phone, 'topup_plan', her.id);
    await reply(phone, words);
    // The note was dropped when it was shown, so the second page must stay silent.
    await open(phone, 'free_charge', her.id);
    await expect(async () => expect(await phone.top.locator('.loader:visible').count()).toBe(0)).toPass();
    expect(questions(phone)).toEqual([]);
  });
}

test('a wallet that loads slowly says nothing of a payment that is under way', async ({ phone }) => {
  // The wallet looks for open payments once its record has loaded. Holding the record moves that
  // search into the time when the page above is taking money, and there the wallet must not speak
  // of a payment that is merely still running.
  const load = phone.hold('MiraBrelService.vip_purse.QueryVipPurseService');
  const pay = phone.hold(procedure('VipPursesummit'));
  const wallet = await open(phone, 'index', memberOf(phone).id);
  const plans = await phone.opened('html/vip/purse/topup_plan', () => wallet.getByText('方案充值').click());
  await payInCash(phone, plans);
  await expect.poll(() => phone.requests(procedure('VipPursesummit'))).toHaveLength(1);
  load();
  await expect(wallet.locator('.figure')).toHaveText('0元');
  pay();
  await phone.expectToast('充值成功');
  // The wallet had already loaded with 0. It shows 550 now because the top-up page sent its event
  // after the credit.
  await phone.back();
  await expect(wallet.locator('.figure')).toHaveText('550元');
  expect(questions(phone)).toEqual([]);
});

test('who has paid after the clerk went back is not asked for her money again', async ({ phone }) => {
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  await showQrCode(await buy(phone, plans));
  await phone.back();
  await expectBackAtPlans(phone);
  payFirstQrCode(phone);
  await plans.locator('.vek-op', { hasText: '¥550' }).click();
  await reply(phone, '有一笔500元的充值已收款，但尚未到账', '充值到账');
  await phone.expectToast('充值成功');
  expect([her.walletBalance, phone.requests(written).length]).toEqual([550, 1]);
  // The sheet with the pay types was never opened: the tap settled the earlier payment and did not
  // start a new one.
  expect(phone.top.frames().filter((frame) => /choose_pay_type/.test(frame.url()))).toEqual([]);
});

test('of two pages that find the same payment, only the upper one asks', async ({ phone }) => {
  const her = memberOf(phone);
  await showQrCode(await buy(phone, await open(phone, 'topup_plan', her.id)));
  await phone.back();
  await expectBackAtPlans(phone);
  payFirstQrCode(phone);
  // Both pages send their check before either gets an answer, so they learn of the payment
  // together and only their position can decide which one asks.
  const answer = phone.hold(checked);
  const before = phone.requests(checked).length;
  const wallet = await open(phone, 'index', her.id);
  await expect.poll(() => phone.requests(checked).length).toBe(before + 1);
  await wallet.getByText('方案充值').click();
  await expect.poll(() => phone.requests(checked).length).toBe(before + 2);
  answer();
  await reply(phone, '已收款，但尚未到账', '充值到账');
  await phone.expectToast('充值成功');
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await expect(wallet.locator('.figure')).toHaveText('550元');
  expect(questions(phone)).toEqual([]);
});

test('a reply that says nothing brings no money, and credits none', async ({ phone }) => {
  const her = memberOf(phone);
  await buy(phone, await open(phone, 'topup_plan', her.id));
  // The request succeeds but carries no payment. That counts as unknown and not as paid, so the
  // clerk is told to check and nothing is written.
  phone.answer(scanned, () => new Response('[]'));
  await phone.showCode(codes.good);
  await reply(phone, /顾客可能已经付款.*核对/);
  expect(phone.requests(written)).toEqual([]);
});

test('who gives up on a write without an answer sees the balance that the server has', async ({ phone }) => {
  const her = memberOf(phone);
  const detail = await phone.open('html/vip/index', { params: { vip_id: her.id } });
  await detail.getByText('会员钱包').click();
  const wallet = await phone.page('html/vip/purse/index');
  await wallet.getByText('方案充值').click();
  await buy(phone, await phone.page('html/vip/purse/topup_plan'));
  // The write reaches the server, its answer does not come back, and the search for the record
  // does not even get there. The phone cannot find out what happened, but the balance on the
  // server is already 550.
  phone.lose(written, 'answer');
  phone.lose(records, 'request');
  await phone.showCode(codes.good);
  await expectToOutlastBack(phone, /会员账号可能已经到账，支付单号：\d+/);
  await reply(phone, '会员账号可能已经到账', '取消');
  await phone.back();
  // The clerk gave up, yet both pages below show the server's balance instead of the one they had
  // loaded.
  await expect(wallet.locator('.figure')).toHaveText('550元');
  await phone.back();
  await expect(detail.locator('.vip-wallet')).toHaveText('550元');
});

test('cash that the phone could not record without a connection is recorded later, and credited once', async ({ phone }) => {
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  await plans.locator('.vek-op', { hasText: '¥550' }).click();
  await payBy(phone, '现金');
  // The line is cut after the pay type has been chosen, so that recording the cash is what fails.
  // The request never left, so the phone can say that nothing was recorded, and a second try is
  // harmless.
  await phone.network('lost');
  await reply(phone, '是否确定现金已收款');
  await phone.expectToast('收款没有登记：网络异常,请求中断');
  await phone.network('good');
  await payInCash(phone, plans);
  await phone.expectToast('充值成功');
  expect(her.walletBalance).toBe(550);
});

test('cash whose answer was lost is not asked for again, and neither taps nor the back key disturb a write', async ({
  phone,
}) => {
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  // Both clicks happen in one go inside the page, before a sheet can cover the tiles. Only one of
  // the two may become a top-up.
  const tapTwoAmounts = () =>
    plans.locator('.vek-op').evaluateAll((tiles: HTMLElement[]) => [1, 2].forEach((at) => tiles[at]!.click()));
  async function payCash() {
    await expect(plans.getByText('¥550')).toBeVisible();
    await tapTwoAmounts();
    await payBy(phone, '现金');
    await reply(phone, '是否确定现金已收款');
  }
  // Only the first answer is lost: afterwards the list is empty, `shift` gives undefined, and the
  // request goes through.
  const losses = ['answer' as const];
  phone.lose(procedure('VipPursesummit'), () => losses.shift());
  await payCash();
  await reply(phone, /钱包尚未到账.*请勿再向顾客收款/);
  // The cash is recorded on the server, but the wallet gets its money by a separate write, which
  // was not sent without a confirmed payment.
  expect(her.walletBalance).toBe(0);

  let finish: (() => void) | undefined;
  phone.answer(written, (ask) => new Promise((resolve) => (finish = () => resolve(real(written)(ask)))));
  await payCash();
  await expect.poll(() => finish).toBeDefined();
  // The write is still open here, so these taps must start nothing and the back key must not close
  // the page.
  await tapTwoAmounts();
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  finish!();
  await phone.expectToast('充值成功');
  expect(her.walletBalance).toBe(550);
  // One record for each of the two rounds. The taps during the write would have added a third.
  expect(phone.requests(procedure('VipPursesummit'))).toHaveLength(2);
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});
