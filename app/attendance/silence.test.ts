// What becomes of a change if its answer is lost, or if somebody else has changed the same meanwhile.
import { day } from '../../backoffice/server/days';
import { expect, reply, tapAgain, test } from '../../tools/testing';
import { appService, clerkId, openClockIn, signService, specialService } from './fixture';

/**
 * Named once because the test must lose the answer of exactly the service that the tap on the
 * clock button calls.
 */
const addSign = `${appService}.VQAddSignedService`;
/**
 * The toast after a request whose answer was lost. It leaves open whether the change was made, so
 * the tests below look at the records or at the page once it has appeared.
 */
const silence = '没有收到答复，可能已经成功';

test('a clock counts once, whether its answer is lost or it was made on another phone', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const line = { storeId: '101', userId: clerkId, date: day() };
  // Two shifts on the same day for the same clerk and store, so that the page has to keep them
  // apart. The ids become `today1` and `today2`, and a clock refers to them by `scheduleId`.
  db.schedules = ['1', '2'].map((shiftId) => ({ ...line, id: `today${shiftId}`, shiftId }));
  // Starts without clocks, so the lengths 1 and 2 expected below count only what this test makes.
  db.clocks = [];
  const page = await openClockIn(phone);
  const end = page.getByRole('button', { name: '下班' });
  await page.locator('.vek-op', { hasText: '晚班' }).click();
  await expect(end).toHaveText(/打卡/);
  // Only the answer is lost: the request still reaches the server and the clock is stored. This
  // has to be set before the tap that sends it.
  phone.lose(addSign, 'answer');
  await end.click();
  await reply(phone, '确定签到?');
  await phone.expectToast(silence);
  // The chosen shift stays, although an earlier shift lacks its clocks too.
  await expect(end).toHaveText(/\d\d:\d\d/);
  // For an array `toMatchObject` also compares the length, so this proves a single clock, and that
  // it belongs to the late shift.
  expect(db.clocks).toMatchObject([{ scheduleId: 'today2', kind: '下班' }]);

  // Both pages show the early shift as not yet clocked before either of them clocks it. The first
  // page is therefore out of date when it is tapped later.
  const other = await openClockIn(colleague);
  for (const one of [other, page]) {
    await one.locator('.vek-op', { hasText: '早班' }).click();
    await expect(one.getByRole('button', { name: '下班' })).toHaveText(/打卡/);
  }
  await other.getByRole('button', { name: '下班' }).click();
  await reply(colleague, '确定签到?');
  // The other phone's clock must be in the records before the first phone taps. Otherwise either
  // request could come first, and the refusal might show on the wrong phone.
  await expect.poll(() => db.clocks).toHaveLength(2);
  await end.click();
  await reply(phone, '确定签到?');
  await phone.expectToast('该班次已打过下班卡');
  await page.locator('.vek-op', { hasText: '早班' }).click();
  await expect(end).toHaveText(/\d\d:\d\d/);
  // One clock for each shift: the refused tap has added none.
  expect(db.clocks).toHaveLength(2);
});

test('leave that overlaps another is refused, also from another phone; what follows it isn’t', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // Calls the service without a form. The inner function runs in the browser, where the test's
  // variables don't exist, so the service's name and the fields are handed over as its argument.
  // Only the two times differ between calls.
  const ask = (begin: string, end: string) =>
    page.evaluate(
      ([name, v1]) => core.VekApi.invoke(name as string, v1),
      [
        `${specialService}.SaveSpecialAttAppService`,
        {
          special_shift_id: '61',
          begin_date: `${day(40)} ${begin}`,
          end_date: `${day(40)} ${end}`,
          days: '0',
          hours: '3',
          reason: '搬家',
          appoint_user_id: '',
          depot_id: '101',
          role_id: '2002',
        },
      ],
    );
  // The calls run one after another, because each result depends on which earlier applications
  // were stored.
  const answers = [];
  for (const [begin, end] of [
    ['09:00', '12:00'],
    ['09:00', '12:00'],
    ['11:59', '13:00'],
    ['12:00', '18:00'],
  ] as const)
    answers.push((await ask(begin, end)).success);
  // The first leave is stored and its repetition refused. 11:59 to 13:00 shares one minute with it
  // and is refused too. 12:00 to 18:00 begins exactly when the first ends, and the refused one
  // doesn't block it.
  expect(answers).toEqual([true, false, false, true]);
});

test('an application without an answer stays in its form, and a decision shows in the application', async ({ phone }) => {
  const { db } = phone.backoffice;
  const form = await phone.open('html/depot/kq_sq', { title: '考勤申请' });
  const values = { special_shift_id: '61', begin_date: `${day(40)} 09:00`, end_date: `${day(40)} 18:00`, days: '1', hours: '8' };
  // Sets the fields by their names, without the form's pickers. Assigning `value` fires no input
  // or change event.
  for (const [name, value] of Object.entries({ ...values, reason: '搬家' }))
    await form.locator(`[name="${name}"]`).evaluate((field: HTMLInputElement, given) => (field.value = given), value);
  const sending = `${specialService}.SaveSpecialAttAppService`;
  phone.lose(sending, 'answer');
  await form.getByText('提交').click();
  await reply(phone, '您确定要提交吗?');
  await phone.expectToast(silence);
  await expect(form.locator('[name="reason"]')).toHaveValue('搬家');
  // A second tap asks first, since the application may already be stored. After the answer "取消"
  // nothing more is sent, so the count of requests stays at 1.
  await tapAgain(form.getByText('提交'));
  await reply(phone, '上一次没有收到答复，可能已经成功', '取消');
  expect(phone.requests(sending)).toHaveLength(1);

  // The single request has stored its application last, so the last record is the one to decide
  // on.
  const { id } = db.specialApplications.at(-1)!;
  phone.lose(`${specialService}.ApproveSpecialAttAppService`, 'answer');
  const detail = await phone.open('html/depot/kq_sp_xq', { user: 'manager', title: '申请详情', params: { id } });
  await detail.getByText('同意').click();
  await reply(phone, '您确定要同意吗?');
  await phone.expectToast(silence);
  // The decision was stored although its answer was lost, so the page must show it and offer no
  // further button.
  await expect(detail.getByText('已同意')).toBeVisible();
  await expect(detail.locator('.btn')).toHaveCount(0);
});

test('who decides on an application that was withdrawn meanwhile reads so, and can’t try again', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  // Needs a make-up application of the clerk that is still undecided, state `'0'`; without one the
  // test fails here.
  const { id } = db.makeUps.find(({ userId, state }) => userId === clerkId && state === '0')!;
  const params = { id, state: -1 };
  const detail = await phone.open('html/OA/attendance_application_info', { user: 'manager', title: '补打记录', params });
  // The manager's page must have loaded the application as undecided before it is withdrawn, or
  // there would be no button left to tap.
  await expect(detail.getByText('待审批')).toBeVisible();
  // This page only serves as a place from which the clerk's phone can call the service.
  const clerk = await colleague.open('html/trial/hello');
  await clerk.evaluate(
    ([service, one]) => core.VekApi.invoke(service!, { id: one, state: '-1' }),
    [`${signService}.UpdateAttendanceApplicationService`, id],
  );
  await detail.locator('.btn.primary').click();
  await reply(phone, '您确定要同意吗?');
  await phone.expectToast('该申请已处理');
  await expect(detail.getByText('已撤回')).toBeVisible();
  await expect(detail.locator('.btn')).toHaveCount(0);
});

test('a switch shows what the server has planned, though its answer was lost', async ({ phone }) => {
  const { db } = phone.backoffice;
  // An enabled month refuses changes to its shifts, as the next test shows, so none may be enabled
  // here.
  db.enabledPlans = [];
  // The clerk's one shift today makes the switch start as on; the tap therefore removes a shift.
  db.schedules = [{ id: 'own', storeId: '101', userId: clerkId, date: day(), shiftId: '1' }];
  const page = await phone.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  const toggle = page.getByRole('switch', { name: '林静怡' });
  await expect(toggle).toBeChecked();
  await expect(page.locator('.foot-bar')).toBeVisible();
  phone.lose('com.kelo.web.service.indexAssignment.AddOrDelplanshiftdetailService', 'answer');
  await toggle.click();
  await phone.expectToast(silence);
  await expect(toggle).not.toBeChecked();
});

test('a month is enabled although the answer was lost, and another manager’s plan is locked by it', async ({
  phone,
  colleague,
}) => {
  phone.backoffice.db.enabledPlans = [];
  const open = (of: typeof phone) => of.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  // Both pages are opened before the month is enabled, so the colleague's page still offers to
  // enable it.
  const [mine, theirs] = [await open(phone), await open(colleague)];
  await expect(theirs.locator('.foot-bar')).toHaveText('启用本月排班');
  phone.lose('keloBrelService.service.indexAssignment.PlanShiftStateUpdateService', 'answer');
  await mine.getByText('启用本月排班').click();
  await reply(phone, '确定启用');
  await phone.expectToast(silence);
  await expect(mine.locator('.foot-bar')).toHaveText('停用本月排班');

  // The colleague's switch still looks usable, but the server's refusal brings the page up to
  // date: its foot bar changes from enabling to disabling.
  await tapAgain(theirs.getByRole('switch', { name: '林静怡' }));
  await colleague.expectToast('本月排班已启用，请先停用');
  await expect(theirs.locator('.foot-bar')).toHaveText('停用本月排班');
});
