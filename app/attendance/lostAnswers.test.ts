// What becomes of a change whose answer gets lost.
import { day } from '../../backoffice/server/days';
import { expect, reply, tapAgain, test } from '../../tools/testing';
import { appService, clerkId, officeService, openClockIn, specialService, visitService } from './fixture';

const addSign = `${appService}.VQAddSignedService`;
const silence = '没有收到答复，可能已经成功';

// Two shifts today and no clocks. First one phone loses a request and then an answer, later a
// second phone clocks first; in both cases one clock per shift may remain.
test('a clock counts once, whether its answer is lost or it was made on another phone', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const line = { storeId: '101', userId: clerkId, date: day() };
  db.schedules = ['1', '2'].map((shiftId) => ({ ...line, id: `today${shiftId}`, shiftId }));
  db.clocks = [];
  const page = await openClockIn(phone);
  const end = page.getByRole('button', { name: '下班' });
  await page.locator('.vek-op', { hasText: '晚班' }).click();
  await expect(end).toHaveText(/打卡/);
  const losses: ('request' | 'answer')[] = ['request', 'answer'];
  // A request takes the next loss from the list. The first tap never reaches the server, the
  // second is carried out but its answer is lost. The list covers exactly two requests.
  phone.lose(addSign, () => losses.shift()!);
  await end.click();
  await reply(phone, '确定签到?');
  await phone.expectToast(silence);
  // By now the page shows that there is no clock, so it doesn't ask whether she wants to send it once more.
  await tapAgain(end);
  await reply(phone, '确定签到?');
  // The lost request counts as well, so two are expected although the server has seen one.
  await expect.poll(() => phone.requests(addSign)).toHaveLength(2);
  // The chosen shift stays, although an earlier shift lacks its clocks too.
  await expect(end).toHaveText(/\d\d:\d\d/);
  expect(db.clocks).toMatchObject([{ scheduleId: 'today2', kind: '下班' }]);

  const other = await openClockIn(colleague);
  // Both pages must show the early shift as open before either clocks, so that the first phone
  // later taps on a view that is out of date.
  for (const one of [other, page]) {
    await one.locator('.vek-op', { hasText: '早班' }).click();
    await expect(one.getByRole('button', { name: '下班' })).toHaveText(/打卡/);
  }
  await other.getByRole('button', { name: '下班' }).click();
  await reply(colleague, '确定签到?');
  await expect.poll(() => db.clocks).toHaveLength(2);
  await end.click();
  await reply(phone, '确定签到?');
  // The server refuses the second clock, so the protection doesn't depend on what the page knows.
  await phone.expectToast('该班次已打过下班卡');
  await page.locator('.vek-op', { hasText: '早班' }).click();
  // Chosen again, the shift shows the time that was clocked on the other phone.
  await expect(end).toHaveText(/\d\d:\d\d/);
  expect(db.clocks).toHaveLength(2);
});

test('after silence nobody clocks again before the server has told which clocks there are', async ({ phone }) => {
  const known = { distances: 1, start_sign_time: '', in_date: '' };
  const pages = [
    ['html/OA/bsc_attendce', '上班', `${officeService}.AddOfficeSignService`, `${officeService}.QueryOfficeInfoService`],
    ['html/OA/depot_attendce', '到店', `${visitService}.VqAddUserLogClockinService`, `${visitService}.VqQueryDepotInfoService`],
  ] as const;
  // The same steps run for the office page and the store visit page, which differ in address,
  // button and services.
  for (const [address, name, adding, info] of pages) {
    phone.answer(info, () => known);
    const page = await phone.open(address, { user: 'office', title: '打卡', params: { depot_id: '101' } });
    const button = page.getByRole('button', { name });
    await button.click();
    phone.lose(adding, 'answer');
    // Set before the confirmation, because the page asks for the clocks again right after the lost
    // answer. Until release() that question stays open, and then it tells of a clock at 08:59.
    const release = phone.hold(info, undefined, () => ({ ...known, start_sign_time: '08:59', in_date: '08:59' }));
    await reply(phone, '确定打卡?');
    await phone.expectToast(silence);
    // While the server's word is awaited there is no button, hence no way to clock twice.
    await expect(button).toBeHidden();
    release();
    await expect(button).toHaveText(/08:59/);
  }
});

test('an application without an answer stays in its form, and a decision shows in the application', async ({ phone }) => {
  const { db } = phone.backoffice;
  const form = await phone.open('html/depot/kq_sq', { title: '考勤申请' });
  const values = { special_shift_id: '61', begin_date: `${day(40)} 09:00`, end_date: `${day(40)} 18:00`, days: '1', hours: '8' };
  // The values go straight into the inputs without any chooser. The approver is left to the page,
  // whose own check would otherwise stop the sending.
  for (const [name, value] of Object.entries({ ...values, reason: '搬家' }))
    await form.locator(`[name="${name}"]`).evaluate((field: HTMLInputElement, given) => (field.value = given), value);
  const sending = `${specialService}.SaveSpecialAttAppService`;
  phone.lose(sending, 'answer');
  await form.getByText('提交').click();
  await reply(phone, '您确定要提交吗?');
  await phone.expectToast(silence);
  await expect(form.locator('[name="reason"]')).toHaveValue('搬家');
  await tapAgain(form.getByText('提交'));
  // The second tap brings a warning instead of a request. It is declined, so the count below stays
  // at one.
  await reply(phone, '上一次没有收到答复，可能已经成功', '取消');
  expect(phone.requests(sending)).toHaveLength(1);

  // The application was stored although its answer was lost, so the newest record is the one just
  // sent.
  const { id } = db.specialApplications.at(-1)!;
  phone.lose(`${specialService}.ApproveSpecialAttAppService`, 'answer');
  const detail = await phone.open('html/depot/kq_sp_xq', { user: 'manager', title: '申请详情', params: { id } });
  await detail.getByText('同意').click();
  await reply(phone, '您确定要同意吗?');
  await phone.expectToast(silence);
  // The decision can be seen despite the silence, and the buttons are gone, so it can't be made
  // twice.
  await expect(detail.getByText('已同意')).toBeVisible();
  await expect(detail.locator('.btn')).toHaveCount(0);
});

test('a switch shows what the server has planned, though its answer was lost', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.enabledPlans = [];
  // One shift for one person today, in a month that isn't enabled: the switch starts out on and
  // may be changed.
  db.schedules = [{ id: 'own', storeId: '101', userId: clerkId, date: day(), shiftId: '1' }];
  const page = await phone.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  const toggle = page.getByRole('switch', { name: '林静怡' });
  await expect(toggle).toBeChecked();
  // The bar appears once the month's state is known. A tap before that would be ignored, and the
  // test would wait for a message in vain.
  await expect(page.locator('.foot-bar')).toBeVisible();
  phone.lose('com.kelo.web.service.indexAssignment.AddOrDelplanshiftdetailService', 'answer');
  await toggle.click();
  await phone.expectToast(silence);
  // The server did take her off, so the switch has to follow it and not the failed answer.
  await expect(toggle).not.toBeChecked();
});

test('a month is enabled although the answer was lost, and another manager’s plan is locked by it', async ({
  phone,
  colleague,
}) => {
  phone.backoffice.db.enabledPlans = [];
  const open = (of: typeof phone) => of.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  // Both pages open before the month is enabled, so the colleague's page goes on believing that it
  // is open.
  const [mine, theirs] = [await open(phone), await open(colleague)];
  await expect(theirs.locator('.foot-bar')).toHaveText('启用本月排班');
  phone.lose('keloBrelService.service.indexAssignment.PlanShiftStateUpdateService', 'answer');
  await mine.getByText('启用本月排班').click();
  await reply(phone, '确定启用');
  await phone.expectToast(silence);
  // An enabled month shows itself by the offer to disable it.
  await expect(mine.locator('.foot-bar')).toHaveText('停用本月排班');

  // The colleague's page still lets the tap through. It is the server that refuses, after which
  // the page learns the new state.
  await tapAgain(theirs.getByRole('switch', { name: '林静怡' }));
  await colleague.expectToast('本月排班已启用，请先停用');
  await expect(theirs.locator('.foot-bar')).toHaveText('停用本月排班');
});
