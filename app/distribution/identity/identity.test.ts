/*
 * Plays the way to a role from the terms to the application, and checks both what the user sees
 * and which requests reach the back office. The first test goes on to a sale, to prove that the
 * new role earns. The others cover the search for a referrer, a lost request, a refusal and a lost
 * answer.
 */
import { dismiss, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import { goods, PatientClerk } from '../../cashier/fixture';
import { edition, rowsOf } from '../fixture';

const applying = 'MiraBrelService.drp.user.ApplyForDrpIdentityService';
const searching = 'MiraBrelService.drp.user.PageQueryIntroducerListService';

test('a clerk becomes an FC by her referrer’s mobile number, and earns on what she sells', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const manager = db.users.find(({ code }) => code === 'manager')!;
  let home = await phone.open('html/index_my_kqf', { edition });
  const terms = await phone.opened('html/kqf/apply', () => home.getByText('申请成为FC', { exact: true }).click());
  await terms.getByRole('button').click();
  await phone.expectToast('请仔细阅读条款并同意');
  await terms.getByText('我已阅读并同意').click();
  const choice = await phone.opened('html/kqf/choose_referrer', () => tapAgain(terms.getByRole('button', { name: '申请成为' })));
  // The terms have closed themselves, so only the choice lies above the test's own window.
  await expect.poll(() => phone.windows()).toEqual(['test', 'choose_referrer']);

  const apply = choice.getByText('用手机号申请');
  // The faults stand in the order of the checks: empty, malformed, then well formed but unknown.
  // The first two stop in the page, and only the third number is sent to the look-up.
  for (const [typed, fault] of [
    ['', '手机号不能为空'],
    ['12345', '手机号格式不正确'],
    ['13800000000', '该推荐人不存在,请重新填写'],
  ] as const) {
    await choice.locator('.ipt').fill(typed);
    await tapAgain(apply);
    await phone.expectToast(fault);
  }
  await choice.locator('.ipt').fill(manager.mobile);
  const question = `确定将${manager.name}(manager)绑定为您的推荐人,并申请成为FC吗?`;
  await tapAgain(apply);
  await reply(phone, question);
  await dismiss(await phone.page('html/kqf/apply_success'));
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await expect(home.getByText('FC预期收益')).toBeVisible();
  // Exactly one application is sent: the three faulty numbers before it never got as far as this
  // service.
  expect(phone.requests(applying)).toEqual([{ user_id: '3001', drp_role_code: 'FC', introducer_id: manager.id }]);

  await new PatientClerk(phone, { edition, code: goods(phone)[0]!.id }).sell();
  // The clerk is user 3001, the same id as in the application above, so this is the bill of her
  // own sale.
  const bill = db.bills.find(({ state, distributorId }) => state === 'settled' && distributorId === '3001')!;
  home = await phone.open('html/index_my_kqf', { edition });
  const earnings = await phone.opened('html/kqf/fc_sy', () => home.getByText('FC预期收益').click());
  await expect(rowsOf(earnings)).toHaveCount(1);
  const detail = await phone.opened('html/kqf/bill_detail', () => earnings.getByText(bill.code).click());
  const { amount } = bill.payments[0]!;
  // The cards are compared in order and number. The FC rates apply to the amount paid, and the FCP
  // takes 10% of each FC commission: a sale of 100 gives 5 and 3, and from these 0.5 and 0.3.
  await expect(detail.locator('.shares .card')).toHaveText([
    new RegExp(`FC服务佣金[^]*实销金额\\(${amount}\\)\\*5%\\s*归属于林静怡`),
    new RegExp(`流量佣金[^]*实销金额\\(${amount}\\)\\*3%\\s*归属于林静怡`),
    /FCP佣金[^]*FC服务佣金\([\d.]+\)\*10%\s*归属于沈佳慧[^]*FC流量佣金\([\d.]+\)\*10%\s*归属于沈佳慧/,
    /SMB佣金\s*无/,
  ]);
});

test('a referrer is searched in capitals and chosen, and silence keeps the choice', async ({ phone }) => {
  const choice = await phone.open('html/kqf/choose_referrer', { edition, title: '选择推荐人', params: { drp_role_code: 'FC' } });
  const apply = choice.getByRole('button', { name: '申请', exact: true });
  // No list exists before the first search, so there is nothing to choose and the tap below only
  // brings the toast.
  await expect(choice.locator('.list')).toBeEmpty();
  await apply.click();
  await phone.expectToast('请选择推荐人');
  await typeIn(choice.locator('.ipt'), ' hz0 ');
  await expect(choice.locator('.ipt')).toHaveValue('HZ0');
  await rowsOf(choice).nth(1).click();
  // Counted before the application, so that a higher number later proves a reload of the list.
  // Without that proof the check of the radio could pass on the old rows.
  const searches = phone.requests(searching).length;
  phone.lose(applying, 'request');
  await tapAgain(apply);
  await reply(phone, '确定申请?');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect.poll(() => phone.requests(searching).length).toBeGreaterThan(searches);
  await expect(choice.locator('.radio.checked')).toHaveCount(1);
  await tapAgain(apply);
  await reply(phone, '仍要再提交一次吗');
  // The phone's back key closes the message too.
  await phone.page('html/kqf/apply_success');
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a refused application ends with its window, once the person has read why', async ({ phone }) => {
  phone.refuse(applying, '名额已满');
  const choice = await phone.open('html/kqf/choose_referrer', { edition, title: '选择推荐人', params: { drp_role_code: 'FC' } });
  await typeIn(choice.locator('.ipt'), 'HZ0');
  await rowsOf(choice).first().click();
  await choice.getByRole('button', { name: '申请', exact: true }).click();
  await reply(phone, '确定申请?');
  await phone.expectToast('名额已满');
  await expect.poll(() => phone.windows()).toEqual([]);
  // The message of success would be a frame, not a window, so the empty list of windows alone
  // doesn't rule it out.
  expect(phone.top.frames().some((frame) => frame.url().includes('apply_success'))).toBe(false);
});

test('an FCP needs nobody, and gets the role once', async ({ phone }) => {
  const terms = await phone.open('html/kqf/apply', { edition, title: '申请成为FCP', params: { drp_role_code: 'FCP' } });
  await terms.getByText('我已阅读并同意').click();
  phone.lose(applying, 'answer');
  const apply = terms.getByRole('button', { name: '申请成为' });
  await tapAgain(apply);
  await reply(phone, '确定申请?');
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(apply);
  await reply(phone, '仍要再提交一次吗', '取消');
  // The one request is the first, whose answer was lost. Cancelling the second question sends
  // nothing, and the introducer is empty because an FCP needs none.
  expect(phone.requests(applying)).toEqual([{ user_id: '3001', drp_role_code: 'FCP', introducer_id: '' }]);
});
