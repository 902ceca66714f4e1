/*
 * Plays the invitation pages against the test backoffice. The first test follows one invitation
 * from the clerk's form through a sale to the reports of manager and head office, so its steps
 * depend on each other's records. The others fix the history's wording, saving after a refusal or
 * a lost answer, and the form in which sums are shown. `uninvited` empties the invitations, so the
 * counts start from nothing.
 */
import '../../../core/ui/fixture';
import type { Frame, Locator } from '@playwright/test';
import { day } from '../../../../backoffice/server/days';
import { expect, reply, tapAgain, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';
import { sell } from '../../detail/fixture';

const path = 'mira-service-mobile/api/mobile/vipinvite';

/** A member of the signed-in clerk. Nobody has been invited yet. */
function uninvited({ backoffice: { db } }: TestPhone) {
  db.invitations = [];
  // The mobile number is required because the first test finds her by typing it into the search.
  return db.members.find(({ clerkId, mobile }) => clerkId === '3001' && mobile)!;
}

/** Chooses this day in the picker that a tap opens. */
async function choose(phone: TestPhone, opener: Locator, date: string) {
  const picker = await phone.opened('html/UI/datechoose_pop', () => tapAgain(opener));
  // The picker answers with the parts of the date as strings, so "2030-05-01" is split into year,
  // month and day.
  const [year, month, of] = date.split('-');
  await picker.evaluate(
    (parts) => {
      core.VekApiUI.answer(parts);
      device.windows.closeFrame();
    },
    { year, month, day: of },
  );
}

/**
 * The figures come as the sum first and then four counts.
 */
const report = (page: Frame) => page.locator('.record .figure');

test('a clerk invites a member and sells to her; her manager and head office see it', async ({ phone }) => {
  const her = uninvited(phone);
  const members = await phone.open('html/index_vip', { edition: 'nolva', title: '会员' });
  await typeIn(members.getByPlaceholder('姓名、手机号或卡号'), her.mobile);
  await expect(members.locator('.row')).toHaveCount(1);
  await members.getByLabel('更多').click();
  const page = await phone.opened('html/vip/invite/index', () => members.getByText('客户邀约').click());
  await page.getByText('确定').click();
  await phone.expectToast('请先选择预约结果');
  await page.getByText('预约到店').click();
  const dateRow = page.locator('.form-row.date');
  // The form accepts only days after today, so this choice brings up the message and the next one,
  // two days ahead, goes through.
  await choose(phone, dateRow, day());
  await phone.expectToast('请选择今天以后的日期');
  await choose(phone, dateRow, day(2));
  await tapAgain(page.getByText('确定'));
  const manage = await phone.opened('html/vip/invite/invite_manage', () => page.getByText('查看邀约管理').click());
  const own = await phone.page('html/vip/invite/invite_transfer');
  // One invitation with an appointment and no purchase yet: the sum is a bare 0 without a unit,
  // and the last two counts are 0.
  await expect(report(own)).toHaveText(['0', '1', '1', '0', '0']);

  await manage.getByText('邀约中会员列表').click();
  const waiting = await phone.page('html/vip/invite/invite_vip');
  await expect(waiting.locator('.vip-total')).toHaveText('1');
  await choose(phone, waiting.getByText('改日期'), day(5));
  await phone.expectToast('修改成功');
  await expect(waiting.locator('.row')).toContainText(day(5));
  // Moving the day from two to five days ahead has changed the one invitation; a second entry
  // would fail this match.
  expect(phone.backoffice.db.invitations).toMatchObject([{ memberId: her.id, appointmentAt: `${day(5)} 23:59:59`, result: '1' }]);

  const { bill } = sell(phone, her.id);
  // Without followers the option to follow her is offered, and the check below can tell who was
  // added.
  her.followerIds = [];
  const manageAs = (user: string) =>
    phone.opened('html/vip/invite/invite_transfer', () =>
      phone.open('html/vip/invite/invite_manage', { edition: 'nolva', user, title: '邀约管理' }),
    );
  const store = await manageAs('manager');
  await expect(store.getByText('店铺邀约效果')).toBeVisible();
  // The sale of 600 raises the sum and the last two counts; the invitation and its success were
  // there before.
  await expect(report(store)).toHaveText(['600元', '1', '1', '1', '1']);
  await expect(store.locator('.list > * .common-list-item').first()).toHaveText(/林静怡\s*1\s*1\s*1\s*600元/);
  const buyers = await phone.opened('html/vip/invite/invite_vip_list', () => store.getByText('购买会员').click());
  await expect(buyers.locator('.row')).toContainText(her.name);
  // A manager follows the member for the clerk who looks after her.
  await buyers.getByLabel('更多').click();
  const follow = buyers.locator('.options').getByText('关注', { exact: true });
  await follow.click();
  await phone.expectToast('关注会员成功');
  await expect(follow).toBeHidden();
  // The manager tapped, but the follower is the clerk 3001, who looks after the member.
  expect(her.followerIds).toEqual(['3001']);

  const all = await manageAs('office');
  await expect(all.getByText('整体邀约效果')).toBeVisible();
  // Each tap on a row opens a narrower report: from all stores to one store, and from there to one
  // clerk.
  const inStore = await phone.opened('html/vip/invite/invite_transfer', () => all.getByText('杭州湖滨路店').click());
  const ofClerk = await phone.opened('html/vip/invite/invite_transfer', () => inStore.getByText('林静怡').click());
  await expect(report(ofClerk)).toHaveText(['600元', '1', '1', '1', '1']);
  // A report opened for a named clerk has no further rows to break down, so `showDetail` isn't
  // called and the part stays hidden.
  await expect(ofClerk.locator('.detail')).toBeHidden();
  const orders = await phone.opened('html/vip/invite/invite_orders', () => ofClerk.getByText('购买订单').click());
  const order = await phone.opened('html/order/retail/detail', () => orders.getByText(bill.code).click());
  await expect(order.locator('body')).toContainText(bill.code);
});

test('the history tells who bought, and who has let the day pass', async ({ phone }) => {
  const her = uninvited(phone);
  // Of the members who haven't bought, the one expected today shows no purchase state yet, while
  // yesterday's two do, whether IS_BUY is '0' or missing. The last one has bought, so her state
  // shows although her day is still to come.
  const rows = [
    { RESULT: 1, INVITE_DATE: day(), IS_BUY: 0 },
    { RESULT: 1, INVITE_DATE: day(-1), IS_BUY: '0' },
    { RESULT: 1, INVITE_DATE: day(-1) },
    { RESULT: 2, INVITE_DATE: day(3), IS_BUY: 1, BUY_SUM: 300 },
  ];
  phone.answer(`${path}/page/invite`, () => ({ data: rows, total: rows.length }));
  const page = await phone.open('html/vip/invite/index', { title: '会员邀约', params: { vip_id: her.id } });
  const history = page.locator('.history .row');
  await expect(history.locator('.row-title')).toHaveText(['预约到店', '预约到店未购买', '预约到店未购买', '再考虑已购买']);
  await expect(history.last()).toContainText('¥300');

  // While the service refuses, the form must stay open; once `recover` has run, the same choice is
  // submitted again without being entered anew.
  const recover = phone.refuse(`${path}/update/invite`, '系统繁忙');
  await page.locator('form').getByText('不来').click();
  await page.getByText('确定').click();
  await phone.expectToast('系统繁忙');
  recover();
  await tapAgain(page.getByText('确定'));
  await expect(page.getByText('邀约结果已保存')).toBeVisible();
  // The invitation keeps its day, and lasts until the end of it.
  expect(phone.requests(`${path}/update/invite`).at(-1)).toMatchObject({ inviteResult: '3', inviteDate: `${day()} 23:59:59` });
});

test('an invitation whose answer was lost shows in the history, and isn’t written twice without a question', async ({
  phone,
}) => {
  const her = uninvited(phone);
  const page = await phone.open('html/vip/invite/index', { title: '会员邀约', params: { vip_id: her.id } });
  await expect(page.locator('.history')).toHaveText('暂无数据');
  // The backoffice stores the invitation and only its reply gets lost, which is why the history
  // can list it.
  phone.lose(`${path}/update/invite`, 'answer');
  await page.locator('form').getByText('再考虑').click();
  await page.getByText('确定').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.history .row-title')).toHaveText(/再考虑/);
  await tapAgain(page.getByText('确定'));
  // Declining the question sends nothing more, so exactly one invitation remains.
  await reply(phone, '仍要再提交一次吗', '取消');
  expect(phone.backoffice.db.invitations.filter(({ memberId }) => memberId === her.id)).toHaveLength(1);
});

test('sums are told in yuan and in ten thousands', async ({ phone }) => {
  let BUY_SUM = 0;
  // The answer reads `BUY_SUM` when the request comes, so each round sets it before opening the
  // page.
  phone.answer(`${path}/query/inversion/total`, () => ({ BUY_SUM }));
  // From 10000 on, sums are divided: 12345 becomes 1.2345 and shows as 1.23. The unit is chosen
  // before rounding, so 9999.96 stays in yuan and rounds to 10000元, not 1万元. Zero has no unit.
  for (const [sum, shown] of [
    [12345, '1.23万元'],
    [15000, '1.5万元'],
    [9999.96, '10000元'],
    [0, '0'],
  ] as const) {
    BUY_SUM = sum;
    const page = await phone.open('html/vip/invite/invite_transfer', { title: '邀约管理' });
    await expect(report(page).first()).toHaveText(shown);
  }
});
