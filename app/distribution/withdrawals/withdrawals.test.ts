/*
 * Tests the withdrawal of commissions from the overview of roles to the record and its bills. The
 * main concern is that money goes only once and only in the amount agreed to, even if an answer is
 * lost or the balance changes meanwhile. Most steps tap through the pages; one test calls the
 * service directly, to check the rules that the server itself keeps. Some answers are replaced to
 * get balances and bills that the sample data lacks.
 */
import { asked, expect, reply, tapAgain, tapBar, test } from '../../../tools/testing';
import { commissionsOf, earned, stateOf } from '../../../backoffice/distribution/earnings/commissions';
import { findService } from '../../../backoffice/server/service';
import { edition, rowsOf } from '../fixture';

const service = 'MiraBrelService.drp.withdraw';
const saving = `${service}.BtachSaveWithdrawService`;
const balances = `${service}.QueryMyBalanceService`;
const user = 'manager';
const openCash = { edition, user, title: '提现', params: { drp_role_code: 'FC' } };

test('a distributor withdraws to a new bank card, and the record adds up', async ({ phone }) => {
  test.setTimeout(90_000);
  const overview = await phone.open('html/kqf/cash_apply', {
    edition,
    user,
    title: '提现申请',
    params: { rightBtnText: '申请记录' },
  });
  const [fc, fd] = ['FC', 'FD'].map((role) =>
    overview.locator('.card').filter({ has: overview.getByText(role, { exact: true }) }),
  );
  // The text ends in 元, which parseFloat drops. The amount is kept from here to the end, to be
  // compared with the result, the record and the sum of the bills.
  const amount = await fc!.locator('.figure').first().innerText();
  expect(parseFloat(amount)).toBeGreaterThan(0);
  // The tap is forced because the card looks disabled and Playwright might wait for it in vain.
  // onCashClick has to ignore it, so no window opens.
  await fd!.getByText('去提现').click({ force: true });
  expect(await phone.windows()).toEqual(['test']);

  const earnings = await phone.opened('html/kqf/fc_sy', () => fc!.getByText('去提现').click());
  await expect(earnings.locator('.vektab.active')).toHaveText('可提现');
  const cash = await phone.opened('html/kqf/cash', () => earnings.getByRole('button', { name: '提现' }).click());
  const chooser = await phone.opened('html/kqf/bank_card', () => cash.getByText('中国建设银行').click());
  // The cash page passes the ID of its account as trade_id, and exactly that one card should be
  // marked.
  await expect(chooser.locator('.checked')).toHaveCount(1);

  // The form is left once without saving. The next card must be added only once all the same.
  for (const isLeft of [true, false]) {
    const form = await phone.opened('html/kqf/insert_bank_card', () => tapBar(phone));
    if (isLeft) {
      await phone.back();
      await expect.poll(() => phone.windows()).not.toContain('insert_bank_card');
      continue;
    }
    await form.getByText('保存').click();
    await phone.expectToast('银行信息不能为空');
    const banks = await phone.opened('html/kqf/choose_bank', () => form.locator('output').click());
    await banks.getByText('杭州银行').click();
    await form.getByLabel('卡号').fill('6230 9100 4321');
    await tapAgain(form.getByText('保存'));
  }
  await phone.expectToast('添加成功');
  // toMatchObject compares the length of an array too, so a second saved card would fail here, as
  // would a request from the form that was left.
  expect(phone.requests('MiraBrelService.drp.user.UpdateDrpUserTradeInfoService')).toMatchObject([
    { id: '', trade_channel: '杭州银行', account_number: '6230 9100 4321', trade_type: '0' },
  ]);
  await chooser.getByText('杭州银行').click();
  await expect(cash.locator('.account')).toContainText('杭州银行');

  await cash.getByRole('button', { name: '提现' }).click();
  const result = await phone.opened('html/kqf/cash_result', () => reply(phone, '确定提现?'));
  await expect(result.locator('.record')).toContainText(`￥${parseFloat(amount)}`);
  await expect(result.locator('.record')).toContainText('杭州银行(4321)');
  await phone.back();
  // The back key on the result sends onCashSuccess and closes the cash window as well, so that she
  // lands on the earnings and not on a used form.
  await expect.poll(() => phone.windows()).toEqual(['test', 'fc_sy']);
  await expect(earnings.locator('.vektab.active')).toHaveText('预期收益');
  await expect(earnings.locator('.record .figure').nth(1)).toHaveText('0元');
  // The overview lies at the bottom all the while. It shows 0 only because the event made it load
  // its balances again.
  await expect(fc!.locator('.figure').first()).toHaveText('0元');
  await earnings.getByText('已申请').first().click();
  await earnings.getByText('处理中').first().click();
  await expect(rowsOf(earnings).first()).toContainText('处理中');

  const records = await phone.opened('html/kqf/apply_record', () => earnings.getByRole('button', { name: '申请记录' }).click());
  const first = rowsOf(records).first();
  // Just the last four digits of the new card are shown, and '-' stands for the date as long as
  // the money hasn't arrived.
  await expect(first).toContainText(/尾号4321[^]*到账 -/);
  await expect(first.locator('.figure')).toHaveText(String(parseFloat(amount)));
  const detail = await phone.opened('html/kqf/record_detail', () => first.click());
  const parts = await detail.locator('.list .figure').allInnerTexts();
  // Adds up in whole cents, since sums of decimals drift: 0.1 + 0.2 isn't 0.3. A part of 19.99
  // counts as 1999.
  expect(parts.reduce((sum, part) => sum + Math.round(Number(part) * 100), 0)).toBe(Math.round(parseFloat(amount) * 100));
  await phone.back();
  await records.locator('.states').getByText('已到账').click();
  await expect(records.locator('.list .tag').first()).toHaveText('已到账');
  await expect(records.locator('.list .waiting')).toHaveCount(0);
});

test('a bank card whose answer is lost is in the form again, and isn’t added twice without a question', async ({ phone }) => {
  const params = { rightBtnIcon: 'icon-add' };
  const cards = await phone.open('html/kqf/bank_card', { edition, user, title: '选择银行卡', params });
  await rowsOf(cards).first().waitFor();
  const count = await rowsOf(cards).count();
  const form = await phone.opened('html/kqf/insert_bank_card', () => tapBar(phone));
  const banks = await phone.opened('html/kqf/choose_bank', () => form.locator('output').click());
  await banks.getByText('杭州银行').click();
  await form.getByLabel('卡号').fill('6230 9100 4321');
  // The request arrives and only its answer is lost, so the card is saved although the page can't
  // know it.
  phone.lose('MiraBrelService.drp.user.UpdateDrpUserTradeInfoService', 'answer');
  const again = await phone.opened('html/kqf/insert_bank_card', () => tapAgain(form.getByText('保存')));
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(again.getByLabel('卡号')).toHaveValue('6230 9100 4321');
  await again.getByText('保存').click();
  await reply(phone, '仍要再提交一次吗', '取消');
  // One more than before: the first request did add the card, and the cancelled question added no
  // other.
  await expect(rowsOf(cards)).toHaveCount(count + 1);
  expect(await phone.windows()).toEqual(['test']);
});

test('nothing is withdrawn without money, from a frozen role, or twice because an answer was lost', async ({ phone }) => {
  // Returns can push a balance below zero. The loop in agreeOnAmount then doesn't run at all, so
  // the toast comes without a question.
  phone.answer(balances, () => [{ DRP_ROLE_CODE: 'FC', BALANCE: -12.3, ROLE_STATE: 1 }]);
  let cash = await phone.open('html/kqf/cash', openCash);
  await expect(cash.locator('.figure')).toHaveText('-12.3元');
  await cash.getByRole('button', { name: '提现' }).click();
  await phone.expectToast('当前没有可提现金额');

  // There is money this time, so only the frozen state can be what disables the button.
  phone.answer(balances, () => [{ DRP_ROLE_CODE: 'FC', BALANCE: 99, ROLE_STATE: '2' }]);
  cash = await phone.opened('html/kqf/cash', () => phone.launch('html/kqf/cash', openCash));
  await expect(cash.getByRole('button', { name: '提现' })).toBeDisabled();

  // Puts the real service back in place of the fixed balances, so that the withdrawal below really
  // lowers the amount.
  phone.backoffice.answer(balances, (ask) => findService(balances)!.handler(ask));
  phone.lose(saving, 'answer');
  cash = await phone.opened('html/kqf/cash', () => phone.launch('html/kqf/cash', openCash));
  await expect(cash.locator('.account')).toContainText('中国建设银行');
  await cash.getByRole('button', { name: '提现' }).click();
  await reply(phone, '确定提现?');
  await reply(phone, '没有收到答复，提现可能已经提交');
  // The withdrawal went through although its answer was lost. With 0 left, the next taps end in
  // the toast before anything is sent.
  await expect(cash.locator('.figure')).toHaveText('0元');
  await tapAgain(cash.getByRole('button', { name: '提现' }));
  await phone.expectToast('当前没有可提现金额');
  expect(phone.requests(saving)).toHaveLength(1);
});

test('the amount that goes is the one that was agreed to, however long she reads the question', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The test changes this record directly, so it must be one that still counts towards the
  // withdrawable sum.
  const open = commissionsOf(db, '3002', 'FC').find((one) => stateOf(db, one) === 'withdrawable')!;
  // Returns the new total in the form that the page uses in its question and its figure.
  const earnMore = (more: number) => {
    open.amount += more;
    return `${earned(db, '3002', 'FC').withdrawable}元`;
  };
  const cash = await phone.open('html/kqf/cash', openCash);
  await expect(cash.locator('.account')).toContainText('中国建设银行');
  // The page has read the balance already, so it still shows the old amount when she taps. The
  // first yes is for that amount; the new reading differs, and she is asked again with the new
  // one.
  const more = earnMore(100);
  const button = cash.getByRole('button', { name: '提现' });
  await button.click();
  await reply(phone, '确定提现?');
  await reply(phone, `可提现金额已变为${more}，确定提现?`, '取消');
  // Although she cancelled, the figure is the new one, because the page draws each reading before
  // it asks again.
  await expect(cash.locator('.figure')).toHaveText(more);

  await tapAgain(button);
  // Waits until the question is open without answering it, so that the 5 come in while she reads.
  await asked(phone, '确定提现?');
  const most = earnMore(5);
  await reply(phone, '确定提现?');
  const result = await phone.opened('html/kqf/cash_result', () => reply(phone, `可提现金额已变为${most}，确定提现?`));
  await expect(result.locator('.record')).toContainText(`￥${parseFloat(most)}`);
  // Only the second round leads to a request. The cancelled one and the extra question have sent
  // nothing.
  expect(phone.requests(saving)).toHaveLength(1);
});

// Calls the service from inside a page, past the checks of the cash page. The help page serves
// only as a place to run the call.
test('a withdrawal takes only the own money of an open role, to an own card, and once', async ({ phone }) => {
  const page = await phone.open('html/kqf/fc_help', { edition, user, title: '帮助' });
  const own = { user_id: '3002', user_contact: user, drp_role_code: 'FC' };
  const card = { trade_channel: '中国建设银行', account_number: '6217001540012736945' };
  // The order matters. The three refused requests must leave the balance untouched, or the fourth
  // couldn't succeed; the fourth takes everything, so that the same request finds nothing the
  // fifth time.
  for (const [changes, reason] of [
    [{ user_id: '3001' }, '没有权限'],
    [{ drp_role_code: 'FD' }, '该身份已冻结或未开通，不能提现'],
    [{ trade_channel: '招商银行', account_number: '6214835710923408' }, '银行卡不存在'],
    [{}, ''],
    [{}, '当前没有可提现金额'],
  ] as const) {
    const withdraw = JSON.stringify({ ...own, ...card, ...changes });
    // The function runs in the browser and can't see the variables of the test, so the name and
    // the data go in as an argument.
    const answer = page.evaluate(([name, sent]) => core.VekApi.invoke(name, { withdraw: sent }), [saving, withdraw] as const);
    expect((await answer).msg).toBe(reason);
  }
});

test('who has no bank card is told to add one', async ({ phone }) => {
  // Must happen before the page opens, because it loads the accounts at the start. Without any, it
  // falls back to an account with an empty ID, which gives the invitation to add a card.
  phone.backoffice.db.payoutAccounts = [];
  const cash = await phone.open('html/kqf/cash', openCash);
  await expect(cash.locator('.account')).toContainText('请添加银行卡');
  await cash.getByRole('button', { name: '提现' }).click();
  await phone.expectToast('请选择银行卡');
});

test('a withdrawal also leads to the cards that were sold', async ({ phone }) => {
  // Needs a commission that is both for a card and already withdrawn, since its withdrawalId opens
  // the page.
  const sold = phone.backoffice.db.commissions.find(
    ({ ownerId, ofCard, withdrawalId }) => ownerId === '3002' && ofCard && withdrawalId,
  )!;
  const params = { withdraw_id: sold.withdrawalId, drp_role_code: 'FC', withdraw_fsums: '1' };
  const page = await phone.open('html/kqf/record_detail', { edition, user, title: '申请记录详情', params });
  const line = rowsOf(page).filter({ hasText: sold.billId });
  const bill = await phone.opened('html/kqf/bill_detail', () => line.click());
  await expect(bill.locator('.record')).toContainText(sold.billId);
});

test('goods that went to and fro stand under their sale, in order', async ({ phone }) => {
  // Makes a line of the answer; the lines after the type are nested under it. Without a type it is
  // a sale.
  const line = (BILL_CODE: string, sum: unknown, RETURN_TYPE = '', ...SUB_WITHDRAW_LIST: object[]) => ({
    BILL_CODE,
    BILL_FSUMS: 100,
    WITHDRAW_FSUMS_SUB: sum,
    RETURN_TYPE,
    SUB_WITHDRAW_LIST,
  });
  // C hangs under B and B under A, so the test covers two levels. The sums include a third decimal
  // and a text that is no number.
  phone.answer('MiraBrelService.drp.background.withdraw.QueryWithdrawSubService', () => [
    line('A', 19.99, '', line('B', -3.456, '2', line('C', 'x', '1')), line('D', 1, '3')),
    line('E', 0),
  ]);
  const params = { withdraw_id: '860001', drp_role_code: 'FC', withdraw_fsums: '17.53' };
  const page = await phone.open('html/kqf/record_detail', { edition, user, title: '申请记录详情', params });
  await expect(page.locator('.row-title')).toHaveText(['A', '换B', '退C', 'D', 'E']);
  // -3.456 is rounded to -3.46 and 'x' becomes 0. The shown figures add up to the 17.53 in the
  // head: 19.99 - 3.46 + 0 + 1 + 0.
  await expect(page.locator('.list .figure')).toHaveText(['19.99', '-3.46', '0', '1', '0']);
  // A negative sum is green, while a sum of 0, as on the last line, keeps the red of the others.
  await expect(page.locator('.list .figure').nth(1)).toHaveCSS('color', 'rgb(2, 188, 1)');
  await expect(page.locator('.list .figure').last()).toHaveCSS('color', 'rgb(255, 0, 46)');
});
