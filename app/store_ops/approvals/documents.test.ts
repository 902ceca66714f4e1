/*
 * Plays through the approval of documents such as mall activities and discounts on cashier bills,
 * from the list to a decision and its effects. A decision goes out as BBJ6, and for a cashier bill
 * a second request then tells the bill its final outcome. Many tests break one of these two steps,
 * by a refusal or a lost answer, and check that the user can go on without deciding twice. They
 * compare what the pages show with the recorded requests and the backoffice database. The later
 * tests cover the type filter, the period, the sums and the folded log.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { choose, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const checks = 'miraBillsCheckService.flow';
const listing = `${checks}.PageQueryBIllFlowByUserService`;
const telling = `${checks}.UpdateBillUprateCheckService`;
const lines = `${checks}.QueryBillSubService`;

const openList = (phone: TestPhone, user = 'manager', edition?: string) =>
  phone.open('html/flow_bill/flow_bill_list', { user, edition, title: '单据审批' });

const openDocument = (phone: TestPhone, list: Frame, name: string) =>
  phone.opened('html/flow_bill/flow_bill_detail', () => list.locator('.row', { hasText: name }).click());

/**
 * The tap only opens a confirmation, and the request is sent after the reply. The texts must match
 * exactly, since the question repeats the name of the button.
 */
async function decide(phone: TestPhone, page: Frame, decision: '同意' | '驳回'): Promise<void> {
  await tapAgain(page.locator('.deciding').getByText(decision, { exact: true }));
  await reply(phone, `您确定要${decision}吗?`);
}

/** A discount that needs the approval of the store's manager, and if it is large also that of head office. */
function waitingDiscount({ backoffice: { db } }: TestPhone, isLarge: boolean) {
  // The comparison with 0.85 is made first and its result is then compared with isLarge. The rate
  // is the part of the price that remains, so 0.8 is a large discount and 0.9 a small one.
  // Discounts with an outcome are passed over.
  const discount = db.extraDiscounts.find(({ rate, outcome }) => !outcome && rate < 0.85 === isLarge)!;
  return { discount, bill: db.bills.find(({ id }) => id === discount.billId)! };
}

test('a mall activity goes from the manager to head office, and then to the stores', async ({ phone }) => {
  const { name } = phone.backoffice.db.mallActivities.find((one) => one.storeId === '101' && !one.approvedAt)!;
  const list = await openList(phone);
  const tab = list.locator('.vektab').first();
  await expect(tab).toHaveText(/^待审批\(\d+\)$/);
  const count = await list.locator('.row').count();
  // The number in the tab has to agree with the rows drawn. The count is kept, because one
  // decision must lower it by exactly 1.
  await expect(tab).toHaveText(`待审批(${count})`);

  const page = await openDocument(phone, list, name);
  await expect(page.locator('.promotion-depot')).toContainText('[HZ01]杭州湖滨路店');
  await expect(page.locator('.mall-bill')).toContainText('活动编号');
  // The document was only submitted, so there is no decision yet.
  await expect(page.locator('.flow [name="OP_TYPE"]')).toHaveCount(0);
  await page.locator('.remark').fill('地点很好');
  await decide(phone, page, '同意');
  await phone.expectToast('同意成功');
  // The detail page sends its refresh event before it shows the toast and closes, so the list
  // behind it is already up to date.
  await expect(tab).toHaveText(`待审批(${count - 1})`);
  await expect.poll(() => page.isDetached()).toBe(true);

  await list.getByText('已审批', { exact: true }).click();
  const decided = await openDocument(phone, list, name);
  await expect(decided.locator('.log .row').last()).toContainText(/通过\s*审批人：沈佳慧.*审批说明：地点很好/s);
  await expect(decided.locator('.remark')).toHaveValue('地点很好');
  await expect(decided.locator('.remark')).toBeDisabled();
  await expect(decided.locator('.deciding')).toBeHidden();

  // Opens the list of notices anew for each count. Counting doesn't wait for anything, so the
  // first row has to be visible before it, or a list still loading would pass as having no notice.
  const notices = async () => {
    const told = await phone.open('html/promotion/mall/list', { title: '商场活动通知' });
    await expect(told.locator('.row').first()).toBeVisible();
    return told.getByText(name).count();
  };
  // The manager's consent is only the first step. The stores hear of the activity when head office
  // has agreed too, so the count goes from 0 to 1 further down.
  expect(await notices()).toBe(0);
  const office = await openList(phone, 'office');
  // The blanks around the word are deliberate: the last listing request must carry the search text
  // without them.
  await typeIn(office.locator('.ipt'), ' 湖滨路 ');
  await expect(office.locator('.row').filter({ hasNotText: '湖滨路' })).toHaveCount(0);
  await decide(phone, await openDocument(phone, office, name), '同意');
  await phone.expectToast('同意成功');
  expect(await notices()).toBe(1);
  expect(phone.requests(listing).at(-1)).toMatchObject({ typeId: '-2', qryType: '0', search: '湖滨路' });
});

test('a cashier bill gets to know its outcome, and the decision is never sent twice', async ({ phone }) => {
  const { discount, bill } = waitingDiscount(phone, false);
  const [{ price }] = bill.lines;
  // Only the message to the bill is refused. The decision itself is saved, which leaves the
  // document decided while the bill knows nothing of it.
  const mend = phone.refuse(telling, '收银服务繁忙');
  const list = await openList(phone);
  const page = await openDocument(phone, list, bill.code);
  await expect(page.locator('.flow [name="BILL_UP_RATE"]')).toContainText('0.9');
  await page.locator('.remark').fill('老顾客');
  await decide(phone, page, '同意');
  await phone.expectToast('收银服务繁忙');
  // The buttons disappear before the bill is told, so a failure there can't lead to a second
  // decision. Only sending again is left.
  await expect(page.locator('.deciding')).toBeHidden();
  expect(await phone.toasts()).not.toContain('同意成功');
  mend();
  await page.getByText('重新发送').click();
  await phone.expectToast('同意成功');
  await expect.poll(() => page.isDetached()).toBe(true);
  // One BBJ6 request for the whole test shows that sending again repeats the message to the bill
  // and not the decision.
  expect(phone.requests('BBJ6')).toEqual([
    { p0670_id: bill.id, FLOW_STEP_APPROVED: '1', FLOW_STEP_COMMENT: '老顾客', FLOW_TYPE: '160', FLOW_STEP_ID: '7101' },
  ]);
  expect(phone.requests(telling)).toEqual(
    Array.from({ length: 2 }, () => ({ bill_id: bill.id, bill_uprate_check: 2, bill_check_remark: '老顾客' })),
  );
  expect(discount.outcome).toBe('agreed');
  // With one decimal of precision the price may differ by less than 0.05 from nine tenths of the
  // old one, which leaves room for rounding.
  expect(bill.lines[0]!.price).toBeCloseTo(price * 0.9, 1);
});

test('after a decision without an answer the document shows what has come of it, and the bill hears of an end', async ({
  phone,
}) => {
  const large = waitingDiscount(phone, true);
  const small = waitingDiscount(phone, false);
  const list = await openList(phone);
  // The decisions reach the server and are recorded, but the phone doesn't get the answers. The
  // page must therefore ask for the state of the document instead of assuming a failure.
  phone.lose('BBJ6', () => 'answer');
  const first = await openDocument(phone, list, large.bill.code);
  await decide(phone, first, '同意');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(first.locator('.log .row').last()).toContainText('审批人：沈佳慧');
  // The document now waits for head office.
  await expect(first.locator('.deciding')).toBeHidden();
  await phone.back();
  await expect(list.locator('.row', { hasText: large.bill.code })).toHaveCount(0);

  // A refusal is final at the first step, unlike the consent to the large discount above. So this
  // bill does have an outcome to hear, and it is the only one in the requests checked below.
  const last = await openDocument(phone, list, small.bill.code);
  await decide(phone, last, '驳回');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(last.locator('.deciding')).toBeHidden();
  await last.getByText('重新发送').click();
  await phone.expectToast('驳回成功');
  expect(phone.requests(telling)).toMatchObject([{ bill_id: small.bill.id, bill_uprate_check: 3 }]);
  expect(small.discount.outcome).toBe('refused');
  // One decision for each of the two documents: sending again has added none.
  expect(phone.requests('BBJ6')).toHaveLength(2);
});

test('a document on which a colleague has decided meanwhile offers no decision, whatever was typed', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { bill } = waitingDiscount(phone, true);
  // A colleague's consent leaves the large discount waiting for head office, while a refusal ends
  // it. In both cases the document no longer waits for this manager.
  for (const [isAgreed, state] of [
    [true, '审批中'],
    [false, '已驳回'],
  ] as const) {
    const page = await openDocument(phone, await openList(phone), bill.code);
    await page.locator('.remark').fill('老顾客');
    // Added after the page has loaded, so the page still offers a decision that the server will
    // reject.
    db.decisions.push({ type: 160, documentId: bill.id, userId: '3002', isAgreed, remark: '', at: '' });
    await decide(phone, page, '同意');
    await phone.expectToast('单据审批失败');
    await expect(page.locator('.flow .tag')).toHaveText(state);
    await expect(page.locator('.deciding')).toBeHidden();
    // The server's clear refusal removes the bill from the phone's notes. Without a note the typed
    // remark has no further use, and leaving it would make it look like part of the colleague's
    // decision.
    await expect(page.locator('.remark')).toHaveValue('');
    // The colleague has told the bill.
    await expect(page.locator('.unsent')).toBeHidden();
    // Takes the colleague's decision back, so that the next round starts with a document that
    // waits again.
    db.decisions.pop();
  }
});

test('a decision that the server refuses can be made again', async ({ phone }) => {
  const { bill } = waitingDiscount(phone, true);
  const page = await openDocument(phone, await openList(phone), bill.code);
  const mend = phone.refuse('BBJ6');
  await decide(phone, page, '同意');
  await phone.expectToast('单据审批失败');
  // The first listing request comes from the list and the second from the detail page, which
  // checks whether the document still waits. It does, so the buttons stay and the same page can
  // decide again.
  await expect.poll(() => phone.requests(listing)).toHaveLength(2);
  mend();
  await decide(phone, page, '同意');
  await phone.expectToast('同意成功');
});

test('an approver who lost the network and left can tell the bill when the document is opened again', async ({ phone }) => {
  const { discount, bill } = waitingDiscount(phone, false);
  const list = await openList(phone);
  const page = await openDocument(phone, list, bill.code);
  await page.locator('.remark').fill('老顾客');
  phone.lose('BBJ6', 'answer');
  // With this query refused as well, the page can't find out what became of the decision before
  // the user leaves. Only the note in the phone's storage, made before the request was sent,
  // survives.
  const mend = phone.refuse(`${checks}.QueryBillFlowService`);
  await decide(phone, page, '同意');
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.back();
  mend();

  const later = await openList(phone);
  await later.getByText('已审批', { exact: true }).click();
  const row = later.locator('.row', { hasText: bill.code });
  await expect(row).toContainText('收银单还没有收到审批结果');
  const again = await phone.opened('html/flow_bill/flow_bill_detail', () => row.click());
  await again.getByText('重新发送').click();
  await phone.expectToast('同意成功');
  // The reopened page starts with an empty remark and fills in the one recorded by the server.
  // That is how the bill still receives the opinion typed on the earlier page.
  expect(discount).toMatchObject({ outcome: 'agreed', opinion: '老顾客' });
  expect(phone.requests('BBJ6')).toHaveLength(1);
  await expect(later.getByText('收银单还没有收到审批结果')).toHaveCount(0);
});

test('a discount that comes after the money changes nothing', async ({ phone }) => {
  const { discount, bill } = waitingDiscount(phone, false);
  const [{ price }] = bill.lines;
  const list = await openList(phone);
  const page = await openDocument(phone, list, bill.code);
  const payment = { id: 'P1', billId: bill.id, storeId: bill.storeId, payType: 'WXPAY', amount: 734 };
  // The payment arrives while the document is open, after the list and the page have loaded. The
  // approval must then fail and leave both the price and the outcome untouched.
  phone.backoffice.db.payments.push({ ...payment, state: 'paid' });
  bill.state = 'open';
  await decide(phone, page, '同意');
  await phone.expectToast('单据审批失败');
  expect([bill.lines[0]!.price, discount.outcome]).toEqual([price, undefined]);
  const later = await openList(phone);
  // Waits for a loaded list, since the check for 0 rows would also hold before any row was drawn.
  await expect(later.locator('.row').first()).toBeVisible();
  await expect(later.locator('.row', { hasText: bill.code })).toHaveCount(0);
});

test('the types to show are chosen in a panel, which shows those in force', async ({ phone }) => {
  phone.answer(`${checks}.ListQueryFlowTypeService`, () =>
    ['补货申请', '费用报销', '整单折扣'].map((TYPE_NAME, at) => ({
      TYPE_NAME,
      TYPE_ID: [0, 100, 160][at],
      SELECTED: at ? '1' : '0',
    })),
  );
  const list = await openList(phone);
  const openFilter = () => phone.opened('html/flow_bill/search_filter', () => tapAgain(list.getByText('筛选')));
  const asked = () => phone.requests(listing).map(({ typeId }) => typeId);
  const panel = await openFilter();
  // The list is not filtered yet, so the panel shows "全部" instead of the server's default types.
  await expect(panel.locator('.checked')).toHaveText(['全部']);
  await panel.getByText('补货申请').click();
  await panel.getByText('费用报销').click();
  await panel.getByText('确定').click();
  // The first request asks for "-2", the unfiltered list, and the second for the ids of the two
  // chosen types joined by a comma.
  await expect.poll(asked).toEqual(['-2', '0,100']);

  await list.locator('.row', { hasText: '费用报销' }).click();
  await phone.expectToast('该类型单据审批正在开发中,暂时无法查看');
  expect(await phone.windows()).not.toContain('flow_bill_detail');

  const again = await openFilter();
  await expect(again.locator('.checked')).toHaveText(['补货申请', '费用报销']);
  const asking = `${checks}.ListQueryFlowTypeService`;
  // The panel asks for the types whenever the test opens it, so the reset is measured as one
  // request more than before.
  const before = phone.requests(asking).length;
  await again.getByText('重置').click();
  await expect.poll(() => phone.requests(asking)).toHaveLength(before + 1);
  await expect(again.locator('.checked')).toHaveText(['全部']);
  // A click goes to the centre of an element by default. The position moves it near the left edge
  // of the mask. After the reset the list asks for -2 again, this time as a number.
  await again.locator('.dialog-mask').click({ position: { x: 5, y: 200 } });
  await expect.poll(asked).toEqual(['-2', '0,100', -2]);
});

test('one edition asks for a period', async ({ phone }) => {
  const list = await openList(phone, 'manager', 'vuq');
  await expect(list.locator('.row').first()).toBeVisible();
  const shell = await phone.page('base');
  await shell.getByText('近7天').click();
  await choose(phone, '昨日');
  await expect(shell.getByText('昨日')).toBeVisible();
  const asked = () => phone.requests(listing).map(({ begDate, endDate }) => [begDate, endDate]);
  // Seven days include today, so the period begins six days back. Yesterday begins and ends on the
  // same date, from its first to its last second.
  await expect.poll(asked).toEqual([
    [`${day(-6)} 00:00:00`, `${day()} 23:59:59`],
    [`${day(-1)} 00:00:00`, `${day(-1)} 23:59:59`],
  ]);
});

/**
 * Prices are per piece: a tag price of 500 with 2 pieces adds 1,000 to the tag amount.
 */
const line = (tag: number, special: number, price: number, nums = 1, more = {}) => ({
  BILLSUB_XPRICE: tag,
  BILLSUB_SPECIAL_JPRICE: special,
  BILLSUB_SPECIAL_PRICE: price,
  BILLSUB_NUMS: nums,
  ...more,
});
const gift = { BILLSUB_FREE: '1', BILLSUB_UP_RATE: '1' };

/**
 * In the first case the tag amount is 2 × 500 = 1,000, with the gift's 99 shown apart. The gift's
 * other prices do count: 2 × 450 + 10 = 910 gives 0.91, and 2 × 400 + 5 = 805 gives 0.805, shown
 * as 0.81. In the last case the tag amount is 0, so nothing can be divided by it: the present rate
 * shows 1 and the requested one a dash. The listed texts must match in number and order, so the
 * cases without gifts also prove that no gift entry appears.
 */
const sums: [name: string, rows: object[], shown: (string | RegExp)[], isSpecial: string][] = [
  [
    'gifts are counted apart',
    [line(500, 450, 400, 2), line(99, 10, 5, 1, gift)],
    ['吊牌金额¥1,000，2 件', '赠品¥99，1 件', '现价金额¥910，折扣 0.91', '申请金额¥805，折扣 0.81'],
    '1',
  ],
  [
    'a special price counts also without a present one',
    [line(1000, 0, 800)],
    ['吊牌金额¥1,000，1 件', '现价金额¥0，折扣 0', '申请金额¥800，折扣 0.8'],
    '1',
  ],
  [
    'without a tag price there is no rate',
    [line(0, 10, 8)],
    ['吊牌金额¥0，1 件', '现价金额¥10，折扣 1', '申请金额¥8，折扣 -'],
    '0',
  ],
];

test('what the goods of a document come to', async ({ phone }) => {
  const { bill } = waitingDiscount(phone, false);
  for (const [name, rows, shown, isSpecial] of sums) {
    phone.answer(lines, () => rows);
    const params = { p0670_id: bill.id, flow_type: 160, qryType: '0', step_id_current: '7101' };
    const page = await phone.open('html/flow_bill/flow_bill_detail', { user: 'manager', title: name, params });
    await expect(page.locator('.sums .fact'), name).toHaveText(shown);
    await expect(page.locator('.sums [special]'), name).toHaveAttribute('special', isSpecial);
  }
});

test('a long log is folded', async ({ phone }) => {
  const { bill } = waitingDiscount(phone, false);
  // Six entries are one more than the folded log shows. The type is displayed as 同意 and the time
  // loses its seconds.
  phone.answer('BBJ0', () => ({
    data: Array.from({ length: 6 }, () => ({ OP_TYPE: '通过[完成]', OP_DATE: '2024-05-01 09:08:07' })),
  }));
  const params = { p0670_id: bill.id, flow_type: 160, qryType: '1', step_id_current: '' };
  const page = await phone.open('html/flow_bill/flow_bill_detail', { user: 'manager', title: '单据详情', params });
  // The locator is evaluated anew at each check and counts visible rows only, so folded entries
  // may stay in the page.
  const entries = page.locator('.log .row:visible');
  await expect(entries).toHaveCount(5);
  await expect(entries.first()).toContainText(/同意.*审批时间：2024-05-01 09:08/s);
  await page.getByText('点击查看更多').click();
  await expect(entries).toHaveCount(6);
  await tapAgain(page.getByText('点击收起'));
  await expect(entries).toHaveCount(5);
});
