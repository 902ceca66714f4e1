/*
 * These tests take a touch plan through the app as a member's clerk and manager meet it: adding,
 * approving, summing up, editing and deleting. Each test first shapes the records of
 * `phone.backoffice.db` or the answers of its services, then opens a page and checks toasts, rows
 * and the requests that were sent. The pages and the back office share these records, so a change
 * that a test makes must come before the page that should load it is opened. The first test is one
 * long chain in which each step needs the plan state that the step before has left.
 */
import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { enter, expect, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { chooseIn, rowOf, takeToday, fillRow } from '../archive/fixture';
import { countIn, expectClosed, openList, planIn, plans, unplanned } from './fixture';

const inserting = `${plans}.TochPlanInsertService`;

/** A row of the stage that is shown. */
const inStage = (page: Frame, label: string) => page.locator('.vektabcontent.active .form-row').filter({ hasText: label });

/**
 * Fills the three tasks and the day of one stage. `inStage` looks in the active tab alone, so the
 * caller must bring the stage to the front first.
 */
async function fillStage(phone: TestPhone, page: Frame) {
  const picker = await phone.opened('html/UI/datechoose_pop', () => inStage(page, '时间').click());
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  // The form must have taken over the picked day before the next field is opened.
  await expect(inStage(page, '时间')).toContainText(day());
  for (const label of ['执行顾问任务', '协助顾问任务', '监督人任务']) {
    await inStage(page, label).click();
    await enter(phone, label, `${label}一`);
    await expect(inStage(page, label)).toContainText(`${label}一`);
  }
}

// The states follow each other in a fixed order: refused without a return plan, 待审批 after
// submitting, 已审批 by the manager, 已总结 after the summary.
test('a touch needs an approved return plan; it is filled in, approved by the manager and summed up', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const params = unplanned(phone);
  const list = await openList(phone, 'insert', params);
  await list.getByText('添加感动计划').click();
  await phone.expectToast('当前会员暂无返单计划或者返单计划未审批');

  const { plan: model } = planIn(phone, 'returnPlans', '已审批');
  // The copy gets its own id and the member's id, while the model stays as it was. The id 77 comes
  // back below in `return_plan_id`.
  db.returnPlans.push({ ...model, id: '77', memberId: params.vip_id });
  const form = await phone.opened('html/vip/addinsert', () => tapAgain(list.getByText('添加感动计划')));
  const submit = () => tapAgain(form.getByText('提交审批'));
  for (const stage of [0, 1, 2]) {
    // The first stage is in front when the form opens, so index 0 needs no tap.
    if (stage) await form.locator('.vektab').nth(stage).click();
    await fillStage(phone, form);
  }
  await takeToday(phone, form, '执行时间');
  await chooseIn(phone, form, '执行顾问', '林静怡');
  await chooseIn(phone, form, '协助顾问', '沈佳慧');
  for (const label of ['监督人', '顾客需求', '感动目的']) await fillRow(phone, form, label, `${label}一`);
  // All fields are filled by now, so what stops this attempt is the return plan that isn't ticked.
  await submit();
  await phone.expectToast('请勾选返单计划');
  await form.getByLabel('关联').click();
  // The refusal holds for one call. The next submit fails, and the one after it succeeds with the
  // same form, so a failure must not lose what was entered.
  phone.refuse(inserting, '', 1);
  await submit();
  await phone.expectToast('提交审批失败');
  // Read between the failed and the successful attempt. Read later, it would already include the
  // new plan, and the sum below would be one too high.
  const waiting = await countIn(list, 8);
  await submit();
  await phone.expectToast('提交审批成功');
  // This waits until the list has loaded the new plan. The count below is compared once, without
  // such a wait.
  await expect(list.locator('.plans .row')).toContainText('待审批');
  expect(await countIn(list, 8)).toBe(waiting + 1);
  // The last request is taken, because the refused attempt came before it. Linked ids are sent
  // with a comma after each, so one plan gives "77,".
  expect(phone.requests(inserting).at(-1)).toMatchObject({ return_plan_id: '77,', plan_runclerk_id: '3001', plan_giftbutt: '' });
  await expectClosed(phone, 'add_plan');
  await tapAgain(list.getByText('添加感动计划'));
  // The return plan is approved now, so the plan that still lacks its summary is what blocks a
  // second one.
  await phone.expectToast('您还有未总结的计划,不能添加');

  const todo = await phone.open('html/msg/gd_plan', { user: 'manager', title: '感动计划会员' });
  // A locator is looked up anew at each use, so this one also finds the row after the search and
  // after the approval have redrawn the list.
  const row = todo.locator('.row').filter({ hasText: params.vip_code });
  await todo.locator('.ipt').fill(params.vip_code);
  await phone.pull();
  await expect(todo.locator('.row')).toHaveCount(1);
  const detail = await phone.opened('html/vip/insertdetail', () => row.click());
  await detail.getByText('审批通过').click();
  await phone.expectToast('审批成功');
  await expect(row).toContainText('已审批');

  const approved = await openList(phone, 'insert', params);
  const editor = await phone.opened('html/vip/editinsert', () => approved.locator('.plans .row').click());
  // Spaces and line breaks alone count as an empty summary.
  await editor.locator('[name="summary"]').fill(' \n ');
  await editor.getByText('提交总结').click();
  await phone.expectToast('总结内容不能为空');
  await editor.locator('[name="summary"]').fill('很感动');
  await tapAgain(editor.getByText('提交总结'));
  await phone.expectToast('总结成功');
  await expect(approved.locator('.plans .row')).toContainText('已总结');
});

test('a stage that is missing is shown, linked plans stay ticked, and its ids go back', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'touchPlans', '待审批');
  const { db } = phone.backoffice;
  // Since the plan was made, the member has bought something, and there is another return plan.
  const linked = db.returnPlans.find(({ id }) => id === plan.returnPlanIds[0])!;
  // The copy is made before the state of the original changes, so plan 88 keeps the former state
  // and can be offered as a further choice.
  db.returnPlans.push({ ...linked, id: '88' });
  linked.state = '已销售';
  // Index 2 is the third stage. Saving must refuse the gap and bring the tab "3 感动后" to the front.
  plan.stages[2]!.runWork = '';
  const page = await phone.open('html/vip/editinsert', { title: '编辑感动计划', params });
  // The sold plan is still listed and ticked because it is linked, and plan 88 stands beside it
  // without a tick.
  await expect(page.locator('.linked .row')).toHaveCount(2);
  await expect(page.locator('.linked .checked')).toHaveCount(1);
  await page.getByText('保存').click();
  await phone.expectToast('信息填写不完整');
  await expect(page.locator('.vektab.active')).toHaveText('3 感动后');
  // No tab is tapped here: the refused save has already made the third stage the active one.
  await enter(phone, '执行顾问任务', '送花');
  await expect(inStage(page, '执行顾问任务')).toContainText('送花');
  await page.getByLabel('关联').last().click();
  await tapAgain(page.getByText('保存'));
  await phone.expectToast('保存成功');
  expect(plan.returnPlanIds).toEqual([linked.id, '88']);
  const [{ data }] = phone.requests(`${plans}.TochPlanUpdateService`) as [{ data: string }];
  // Each stage goes back with its own id and its index, 0 to 2, also the one whose task was
  // missing. An array must match in length too, so no stage may be dropped or added.
  expect(JSON.parse(data)).toMatchObject(plan.stages.map(({ id }, run_stage) => ({ p1047_id: id, run_stage })));
});

test('a plan that could not be loaded offers nothing; one without return plans is not approved', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'touchPlans', '待审批');
  const detail = `${plans}.TouchPlanDetailQueryService`;
  // Just the first query fails, so the tap on 重试 gets the plan.
  phone.refuse(detail, '', 1);
  const editor = await phone.open('html/vip/editinsert', { title: '编辑感动计划', params });
  await expect(editor.getByText('查询数据失败')).toBeVisible();
  // Without its data a plan must not be saved, so the buttons stay hidden until the retry
  // succeeds.
  await expect(editor.locator('.foot-bar')).toBeHidden();
  await editor.getByText('重试').click();
  await expect(editor.getByText('保存')).toBeVisible();

  // The server lacks the first stage. Its place stays empty, and the second stage doesn't take it.
  phone.answer(detail, () => ({ data: { plan_runclerk_name: '林静怡', zlist: [null, { run_clerk_work: '送花' }] } }));
  const approval = await phone.open('html/vip/insertdetail', { user: 'manager', title: '感动计划详情', params });
  await expect(rowOf(approval, '执行顾问')).toContainText('林静怡');
  await approval.getByText('2 感动中').click();
  await expect(inStage(approval, '执行顾问任务')).toContainText('送花');
  await approval.getByText('审批通过').click();
  await phone.expectToast('暂无关联返单计划不能审批');
  // The approval was stopped before it could change the record in the back office.
  expect(plan.state).toBe('待审批');

  // Puts the service's own handler back in place of the made-up answer, so that the page below
  // loads the real plan.
  phone.answer(detail, findService(detail)!.handler);
  const own = await phone.open('html/vip/editinsert', { title: '编辑感动计划', params });
  await own.getByText('删除', { exact: true }).click();
  await phone.expectToast('删除成功');
  // `toContain` compares by identity, so this checks that this very record has left the list.
  expect(phone.backoffice.db.touchPlans).not.toContain(plan);
});

test('a stage whose day was over before the plan was saved comes into sight', async ({ phone }) => {
  const { params } = planIn(phone, 'touchPlans', '待审批');
  // Ten minutes before midnight today is still a day that can be picked. The clock is set before
  // the page opens, so the page starts with this time.
  await phone.top.clock.setFixedTime(new Date(`${day()}T23:50:00`));
  const page = await phone.open('html/vip/editinsert', { title: '编辑感动计划', params });
  await page.locator('.vektab').nth(1).click();
  const picker = await phone.opened('html/UI/datechoose_pop', () => inStage(page, '时间').click());
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  await expect(inStage(page, '时间')).toContainText(day());
  // The first stage is brought to the front so that the jump to the second one can be seen after
  // the save.
  await page.locator('.vektab').first().click();
  // Five minutes past midnight the picked day is yesterday, though nothing in the form has
  // changed.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:05:00`));
  await page.getByText('保存').click();
  await phone.expectToast('执行时间已过期');
  await expect(page.locator('.vektab.active')).toHaveText('2 感动中');
  await phone.page('html/UI/datechoose_pop');
  // The expired day is caught in the page, before anything is sent.
  expect(phone.requests(`${plans}.TochPlanUpdateService`)).toHaveLength(0);
});

// Here the first tap opens the form at once, where the first test gets a toast for a member
// without an approved return plan.
test('tarvon: the form opens without an open return plan', async ({ phone }) => {
  const list = await phone.open('html/vip/insert', { edition: 'tarvon', title: '会员感动计划', params: unplanned(phone) });
  const form = await phone.opened('html/vip/addinsert', () => list.getByText('添加感动计划').click());
  await expect(form.locator('.linked')).toHaveText('暂无数据');
});
