/*
 * Follows return plans in the browser from drawing up to approval, sale, summing up and deletion,
 * and checks the record in `db` besides what the pages say. Records taken from `db` are live: a
 * test changes them while a page is open to act as a colleague, and reads them later to see what
 * the server holds. A lost `request` never takes effect on the server, whereas with a lost
 * `answer` the change is made and only the page doesn't learn of it.
 */
import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { expect, reply, tapAgain, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { rowOf, fillRow, takeToday } from '../archive/fixture';
import { countIn, expectClosed, openList, planIn, plans, sell, unplanned } from './fixture';

const saving = `${plans}.ReturnPlanClothingInsertService`;
const openPlans = '您还有未总结的计划,不能添加';

/**
 * Takes the first free size of the first goods into the plan. The chooser has to be gone before
 * the clerk goes back, so that her going back concerns the picker.
 */
async function takeGoods(phone: TestPhone, page: Frame) {
  const picker = await phone.opened('html/vip/add_shop', () => tapAgain(page.getByText('添加商品')));
  const chooser = await phone.opened('html/UI/choose_plan_clothing', () => picker.getByText('选择').first().click());
  await chooser.locator('#size .vek-op:not(.disabled)').first().click();
  await chooser.getByText('加入').click();
  await phone.expectToast('加入成功');
  await expect.poll(() => chooser.isDetached()).toBe(true);
  // The clerk goes back twice; this is the first time.
  await picker.evaluate(() => void core.registry.onKeyBackCall());
  await phone.back();
  await expect.poll(() => picker.isDetached()).toBe(true);
  // The first going back has emptied the picker's lines with `splice(0)`, so the second has
  // nothing left to hand over. Two lines here would mean that the goods were added twice.
  await expect(page.locator('.goods-line')).toHaveCount(1);
}

test('a plan is drawn up, approved, led to a sale and summed up; meanwhile there is no second one', async ({ phone }) => {
  test.setTimeout(90_000);
  const params = unplanned(phone);
  const { db } = phone.backoffice;
  const list = await openList(phone, 'plan', params);
  await expect(list.getByText('暂无数据')).toBeVisible();
  // Counted beforehand, so that the check after saving compares differences and doesn't depend on
  // the plans that the database starts with.
  const [waiting, toSumUp] = [await countIn(list, 6), await countIn(list, 7)];

  const form = await phone.opened('html/vip/addplan', () => list.getByText('添加返单计划').click());
  await form.getByText('提交审批').click();
  await phone.expectToast('请选择执行时间');
  // Nobody taps the date field: after the toast the date picker opens by itself.
  const picker = await phone.page('html/UI/datechoose_pop');
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  for (const [label, text] of Object.entries({ 监督人: '沈佳慧', 目标金额: '900', 目标件数: '2', 顾客需求: '想要一件外套' }))
    await fillRow(phone, form, label, text);
  await takeGoods(phone, form);
  // 核心卖点 is left out, so that the manager finds one text missing when she approves.
  await fillRow(phone, form, 'TOP', '本季主推');
  const scripts = await phone.opened('html/vip/check_service', () => form.getByText('服务话术').click());
  await scripts.locator('.card').first().click();
  await expect(rowOf(form, '顾客问题').locator('output')).not.toBeEmpty();
  // The first sending gets lost on its way. The form can't tell this from a lost answer, so it
  // speaks of a possible success and asks before it sends again. Both attempts are counted further
  // down, but there is one more waiting plan, not two.
  phone.lose(saving, 'request');
  await tapAgain(form.getByText('提交审批'));
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(form.getByText('提交审批'));
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('保存成功');
  await expect(list.locator('.plans .row')).toContainText('待审批');
  await expectClosed(phone, 'add_plan');
  expect(phone.requests(saving)).toHaveLength(2);
  expect([await countIn(list, 6), await countIn(list, 7)]).toEqual([waiting + 1, toSumUp]);
  await tapAgain(list.getByText('添加返单计划'));
  await phone.expectToast(openPlans);

  // The newest record is the plan just saved. It is kept for the whole test, and its state is read
  // from it after the sale and after the summary.
  const plan = db.returnPlans.at(-1)!;
  expect(plan).toMatchObject({ memberId: params.vip_id, clerkId: '3001', storeId: '101', date: day(), targetAmount: 900 });
  const todo = await phone.open('html/msg/choose_plan_sp', { user: 'manager', title: '返单计划会员' });
  await typeIn(todo.locator('.ipt'), ` ${params.vip_name} `);
  const row = todo.locator('.row').filter({ hasText: params.vip_code });
  const detail = await phone.opened('html/vip/plandetail', () => row.click());
  await detail.getByText('审批通过').click();
  await expect(detail.getByText('未填写')).toBeVisible();
  // The missing text is written straight into the record. The detail page that is open still shows
  // the goods as they were, so the manager opens the plan anew from the list.
  plan.lines[0]!.reason = '显瘦';
  const again = await phone.open('html/msg/choose_plan_sp', { user: 'manager', title: '返单计划会员' });
  const own = again.locator('.row').filter({ hasText: params.vip_code });
  const complete = await phone.opened('html/vip/plandetail', () => own.click());
  await complete.getByText('审批通过').click();
  await phone.expectToast('审批成功');
  await expect(own).toContainText('已审批');

  // The sale has to be tied to this plan: the purchase leads to it, and the record gets the state
  // 已销售 and the bill's id.
  const billId = sell(phone, params.vip_id);
  const purchases = await phone.open('html/vip/infos_orders', { title: '购买记录', params });
  const bought = await phone.opened('html/vip/vip_order_plan', () => purchases.getByText('返单计划').first().click());
  await expect(bought.getByText('想要一件外套')).toBeVisible();
  expect(plan).toMatchObject({ state: '已销售', billId });

  const sold = await openList(phone, 'plan', params);
  const editor = await phone.opened('html/vip/editplan', () => sold.locator('.plans .row').click());
  // The line break and the space at the end are on purpose. The record must hold the summary as
  // one line, 很满意下次再来.
  await editor.locator('[name="summary"]').fill('很满意\n下次再来 ');
  // A summary without an analysis of the goods is turned down, and the editor stays open for the
  // missing part.
  await editor.getByText('提交总结').click();
  await phone.expectToast('总结内容或结果分析不能为空');
  await editor.locator('[name$="result_analysis"]').fill('当场购买');
  await tapAgain(editor.getByText('提交总结'));
  await phone.expectToast('总结成功');
  await expect(sold.locator('.plans .row')).toContainText('已总结');
  expect(plan).toMatchObject({ summary: '很满意下次再来', summaryBy: '林静怡', lines: [{ analysis: '当场购买' }] });
  await expectClosed(phone, 'edit_plan');
  // The tap that met with a toast while the plan was open now leads to an empty form, because a
  // plan that is summed up no longer counts as open.
  await phone.opened('html/vip/addplan', () => sold.getByText('添加返单计划').click());
});

test('only a day to come is taken, and the amount follows discount and pieces', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  const { db } = phone.backoffice;
  const [line] = plan.lines;
  // Plan and tag price are set to known figures: 2 pieces at 299 make 598. One piece more gives 3
  // × 299 = 897, and a discount of 0.9 turns that into 807.3.
  plan.lines = [{ ...line!, pieces: 2, rate: 1, amount: 598 }];
  db.styleColors.find(({ id }) => id === db.skus.find((sku) => sku.id === line!.skuId)!.styleColorId)!.tagPrice = 299;
  const page = await phone.open('html/vip/editplan', { title: '编辑返单计划', params });
  const picker = await phone.opened('html/UI/datechoose_pop', () => rowOf(page, '执行时间').click());
  // Yesterday is given as the picker's answer by code, so what is tested is the form's own check
  // and not what the picker offers. The form must keep the plan's day.
  await picker.evaluate(([year, month, date]) => {
    core.VekApiUI.answer({ year, month, day: date });
    device.windows.closeFrame();
  }, day(-1).split('-'));
  await phone.expectToast('执行时间已过期');
  await expect(rowOf(page, '执行时间').locator('output')).toHaveText(plan.date);

  const amount = rowOf(page, '金额').locator('output');
  await page.getByLabel('加一').click();
  await expect(amount).toHaveText('897元');
  await fillRow(phone, page, '折扣', '0.9');
  await expect(amount).toHaveText('807.3元');
  // 1.01 is just above the range. It is turned down as a whole, so the amount still follows from
  // 0.9.
  await fillRow(phone, page, '折扣', '1.01');
  await phone.expectToast('折扣只能在0到1之间');
  await expect(amount).toHaveText('807.3元');
  // Four taps on three pieces: the count stops at 0 and the amount doesn't become negative.
  for (let taps = 0; taps < 4; taps++) await page.getByLabel('减一').click();
  await expect(amount).toHaveText('0元');

  phone.refuse(saving, '', 1);
  await page.getByText('保存', { exact: true }).click();
  await phone.expectToast('保存失败');
  await page.getByLabel('删除商品').click();
  await tapBar(phone, '提交');
  await phone.expectToast('提交审批成功');
  // The refused save carries the line with 0 pieces and the discount 0.9, which shows that 1.01
  // was never taken over. The second request comes after the goods were removed, and a plan
  // without goods is sent as an empty list.
  expect(phone.requests(saving).map(({ data }) => JSON.parse(data))).toMatchObject([
    [{ clothing_id: line!.skuId, plansub_nums: '0', plansub_rate: '0.9', plansub_sprice: '0' }],
    [],
  ]);
});

test('a waiting plan is deleted by who has drawn it up, and leaves the manager', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  // The manager may change a plan that a clerk has drawn up, so the save button is there for her,
  // but not the one for deleting.
  const foreign = await phone.open('html/vip/editplan', { user: 'manager', title: '编辑返单计划', params });
  await expect(foreign.getByText('保存', { exact: true })).toBeVisible();
  await expect(foreign.getByText('删除', { exact: true })).toBeHidden();

  const list = await openList(phone, 'plan', params);
  const page = await phone.opened('html/vip/editplan', () => list.getByText('待审批').click());
  // The first round says no and the second yes. The single request checked below proves that a no
  // sends nothing.
  for (const answer of ['取消', '确定']) {
    await tapAgain(page.getByText('删除', { exact: true }));
    await reply(phone, '确定要删除该返单计划吗?', answer);
  }
  await phone.expectToast('删除成功');
  expect(phone.requests(`${plans}.ReturnAndTouchPlanDelService`)).toEqual([{ plan_id: plan.id, n: '0' }]);
  await expectClosed(phone, 'edit_plan');
  const todo = await phone.open('html/msg/choose_plan_sp', { user: 'manager', title: '返单计划会员' });
  // Waits for some row first. A list that is still loading would also contain no trace of the
  // member, and the next check would pass too early.
  await expect(todo.locator('.row').first()).toBeVisible();
  await expect(todo.getByText(params.vip_code)).toHaveCount(0);
});

test('what could not be loaded is neither saved nor approved, and silence is no open plan', async ({ phone }) => {
  const { params } = planIn(phone, 'returnPlans', '待审批');
  const detail = `${plans}.ReturnPlanDetailQueryService`;
  // Two refusals, one for the editor and one for the approval page. The retry is the third request
  // and gets the plan.
  phone.refuse(detail, '', 2);
  const editor = await phone.open('html/vip/editplan', { title: '编辑返单计划', params });
  await expect(editor.getByText('查询返单计划详情失败')).toBeVisible();
  await expect(editor.locator('.foot-bar')).toBeHidden();
  const approval = await phone.open('html/vip/plandetail', { user: 'manager', title: '返单计划详情', params });
  await expect(approval.getByText('查询数据失败')).toBeVisible();
  await expect(approval.getByText('审批通过')).toBeHidden();
  await approval.getByText('重试').click();
  await expect(approval.getByText('审批通过')).toBeVisible();
  const byClerk = await phone.open('html/vip/plandetail', { title: '返单计划详情', params });
  await expect(byClerk.locator('.goods-line').first()).toBeVisible();
  await expect(byClerk.getByText('审批通过')).toBeHidden();
  // No plan has this id. The query itself succeeds, so the page shows that there is no data
  // instead of a failure, and there is nothing to approve.
  const deleted = { ...params, plan_id: '1' };
  const gone = await phone.open('html/vip/plandetail', { user: 'manager', title: '返单计划详情', params: deleted });
  await expect(gone.locator('.plan')).toHaveText('暂无数据');
  await expect(gone.getByText('审批通过')).toBeHidden();

  const list = await phone.open('html/vip/plan', { title: '会员返单计划', params });
  // The question whether the member has an open plan stays unanswered. Polling waits until some
  // toast has come, because the check that it isn't the one about open plans would pass at once on
  // an empty list.
  phone.lose(`${plans}.VipReturnIssummaryQueryService`, 'request');
  await list.getByText('添加返单计划').click();
  await expect.poll(() => phone.toasts()).not.toEqual([]);
  expect(await phone.toasts()).not.toContain(openPlans);
});

test('tarvon: goods without words may be approved, also when the answer gets lost', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  // A blank text like this would stop the approval in `checkCanCommit`. In this edition that
  // method is replaced by one that goes straight on.
  plan.lines[0]!.top = '';
  // The server approves the plan and only its answer is lost. The toast therefore leaves the
  // outcome open while the record is already approved, and the page has to find out the new state
  // by itself and hide the button.
  phone.lose(`${plans}.ReturnIsXamineUpdateService`, 'answer');
  const page = await phone.open('html/vip/plandetail', { user: 'manager', edition: 'tarvon', title: '返单计划详情', params });
  await page.getByText('审批通过').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  expect(plan).toMatchObject({ state: '已审批', approvedBy: '沈佳慧', approvedOn: day() });
  // The page was opened without the member's id. It reads the plan's state from the list of waiting plans.
  await expect(page.locator('.plan-state')).toHaveText('已审批');
  await expect(page.getByText('审批通过')).toBeHidden();
});

test('the server keeps a plan from who may not change it, and from what its state forbids', async ({ phone }) => {
  const [{ params: waiting }, { plan }] = [planIn(phone, 'returnPlans', '待审批'), planIn(phone, 'returnPlans', '已审批')];
  const page = await phone.open('html/vip/plan', { params: waiting });
  // Calls a service from within the page but past its buttons, so that the rules of the server are
  // tested and not what the page hides.
  const ask = (service: string, params: object) =>
    page.evaluate(([name, sent]) => core.VekApi.invoke(name, sent), [`${plans}.${service}`, params] as const);
  expect(await ask('ReturnIsXamineUpdateService', { plan_id: waiting.plan_id, plan_sure_name: '沈佳慧' })).toMatchObject({
    success: false,
    msg: '只有店长可以审批',
  });
  // Deleting is for plans that still wait. This one is approved, and the refusal must leave its
  // state as it was.
  expect(await ask('ReturnAndTouchPlanDelService', { plan_id: plan.id, n: 0 })).toMatchObject({ success: false });
  expect(plan.state).toBe('已审批');
});

test('what a colleague has changed in a plan stays, unless it is replaced with a yes', async ({ phone, colleague }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  // Both editors are opened before either of them saves, so this one still holds the plan as it
  // was before the colleague's change.
  const mine = await phone.open('html/vip/editplan', { title: '编辑返单计划', params });
  const theirs = await colleague.open('html/vip/editplan', { user: 'manager', title: '编辑返单计划', params });
  for (const [label, text] of Object.entries({ 顾客需求: '想要一条围巾', 监督人: '店长' }))
    await fillRow(colleague, theirs, label, text);
  await theirs.getByText('保存', { exact: true }).click();
  await colleague.expectToast('保存成功');

  // The amount is changed here alone, the wish by the colleague alone, and the supervisor by both.
  // Only the last calls for a question; the other two are merged without one.
  await fillRow(phone, mine, '目标金额', '99');
  await fillRow(phone, mine, '监督人', '林静怡');
  await mine.getByText('保存', { exact: true }).click();
  await reply(phone, '“监督人”现在是“店长”，要换成“林静怡”吗？', '保留');
  await expect(rowOf(mine, '监督人')).toContainText('店长');
  await expect(rowOf(mine, '顾客需求')).toContainText('想要一条围巾');
  // `clerkId` follows whoever saved last. It still names the colleague, so answering 保留 has taken
  // over her value but saved nothing yet. With the submit it becomes 3001.
  expect(plan.clerkId).toBe('3002');
  await tapBar(phone, '提交');
  await phone.expectToast('提交审批成功');
  expect(plan).toMatchObject({ targetAmount: 99, wish: '想要一条围巾', supervisor: '店长', clerkId: '3001' });
});

test("a colleague's goods and linked plans stay too, unless they are replaced with a yes", async ({ phone }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  const { plan: touch, params: ofTouch } = planIn(phone, 'touchPlans', '待审批');
  // `line` stays the record inside the plan, so writing to it later changes what the server
  // answers. With one line left, a label such as 核心卖点 belongs to a single row.
  const [line] = (plan.lines = plan.lines.slice(0, 1));
  const page = await phone.open('html/vip/editplan', { title: '编辑返单计划', params });
  await fillRow(phone, page, '目标金额', '99');
  // The clerk hasn't touched the goods, so the colleague's text comes into her form without a
  // question, even though her own save gets lost.
  line!.reason = '同事写的';
  phone.lose(saving, 'request');
  await page.getByText('保存', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(rowOf(page, '核心卖点')).toContainText('同事写的');
  await fillRow(phone, page, '核心卖点', '显瘦');
  // Now both have changed the goods since the form last took them over, and the clerk has to
  // decide.
  line!.reason = '不显胖';
  // With 保留 the colleague's text replaces the clerk's. She writes hers again, and the record
  // changes once more, so the second save asks anew: an earlier answer doesn't cover a later
  // change. With 替换 her text is saved.
  for (const answer of ['保留', '替换']) {
    await tapAgain(page.getByText('保存', { exact: true }));
    await reply(phone, '“推荐商品”有变化，要换成您填的吗？', answer);
    if (answer === '替换') break;
    await expect(rowOf(page, '核心卖点')).toContainText('不显胖');
    await fillRow(phone, page, '核心卖点', '显瘦');
    line!.reason = '很显瘦';
  }
  await phone.expectToast('保存成功');
  expect(plan).toMatchObject({ targetAmount: 99, lines: [{ reason: '显瘦' }] });

  const { db } = phone.backoffice;
  // A copy under another id gives the member a second return plan that the touch plan can be
  // linked to.
  db.returnPlans.push({ ...db.returnPlans.find(({ id }) => id === touch.returnPlanIds[0])!, id: '88' });
  const editor = await phone.open('html/vip/editinsert', { title: '编辑感动计划', params: ofTouch });
  await expect(editor.locator('.linked .checked')).toHaveCount(1);
  // The link changes while the editor still shows the old one. As the clerk hasn't touched the
  // links, saving her plan must not bring the old one back.
  touch.returnPlanIds = ['88'];
  await tapAgain(editor.getByText('保存', { exact: true }));
  await phone.expectToast('保存成功');
  expect(touch.returnPlanIds).toEqual(['88']);
});

test('on a poor line nobody leaves before her plan is saved, and none is called saved that is not', async ({ phone }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  const detail = `${plans}.ReturnPlanDetailQueryService`;
  const list = await openList(phone, 'plan', params);
  const page = await phone.opened('html/vip/editplan', () => list.getByText('待审批').click());
  await fillRow(phone, page, '目标金额', '99');
  // Saving first reads the plan again, and this holds that query back. Going back in the meantime
  // gets a toast and leaves the editor open, so the save can finish after `release()`.
  const release = phone.hold(detail);
  await page.getByText('保存', { exact: true }).click();
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  await phone.expectToast('保存成功');
  expect(plan.targetAmount).toBe(99);
  await expectClosed(phone, 'edit_plan');

  const again = await phone.opened('html/vip/editplan', () => tapAgain(list.getByText('待审批')));
  await fillRow(phone, again, '目标金额', '120');
  // This save arrives, so the server has 120, but the clerk isn't told.
  phone.lose(saving, 'answer');
  await again.getByText('保存', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await fillRow(phone, again, '目标金额', '150');
  // This one doesn't arrive. Before sending, the form finds 120 on the server, a value it has
  // never seen confirmed, and so it asks about the clerk's own earlier amount as it would about a
  // colleague's.
  phone.lose(saving, 'request');
  await tapAgain(again.getByText('保存', { exact: true }));
  await reply(phone, '“目标金额”现在是“120”，要换成“150”吗？', '替换');
  await phone.expectToast('没有收到答复，可能已经成功');
  expect(plan.targetAmount).toBe(120);
  // She has already agreed to replace 120, and the record hasn't changed since, so this attempt
  // goes through without a question.
  await tapAgain(again.getByText('保存', { exact: true }));
  await phone.expectToast('保存成功');
  expect(plan.targetAmount).toBe(150);
});

test('the manager approves the plan that she has read', async ({ phone, colleague }) => {
  const { plan, params } = planIn(phone, 'returnPlans', '待审批');
  const list = await openList(phone, 'plan', params);
  const page = await phone.opened('html/vip/editplan', () => list.getByText('待审批').click());
  const approval = await colleague.open('html/vip/plandetail', { user: 'manager', title: '返单计划详情', params });
  // Waits until the manager has the old amount before her. Only then is the change below one that
  // she hasn't read.
  await expect(rowOf(approval, '目标金额')).toContainText(String(plan.targetAmount));
  plan.targetAmount = 99999;
  plan.lines[0]!.reason = '';
  // Approving compares what she has read with what the server has now. The first tap names the
  // changes and shows them, and the second gets as far as the missing text. Filling that in
  // changes the goods again, so the third tap stops once more, and the fourth approves.
  await approval.getByText('审批通过').click();
  await colleague.expectToast('目标金额、推荐商品有变化，请查看后再审批');
  await expect(rowOf(approval, '目标金额')).toContainText('99999');
  await tapAgain(approval.getByText('审批通过'));
  const { skuId } = plan.lines[0]!;
  const { db } = phone.backoffice;
  // A plan's line knows only its sku. The name in the toast is found by way of the sku's style
  // colour and that one's style.
  const { styleId } = db.styleColors.find(({ id }) => id === db.skus.find((sku) => sku.id === skuId)!.styleColorId)!;
  await colleague.expectToast(`信息填写不完整：${db.styles.find(({ id }) => id === styleId)!.name}缺少核心卖点`);
  plan.lines[0]!.reason = '显瘦';
  await tapAgain(approval.getByText('审批通过'));
  await colleague.expectToast('推荐商品有变化，请查看后再审批');
  await tapAgain(approval.getByText('审批通过'));
  await colleague.expectToast('审批成功');

  // This editor was opened before the approval and still offers to save. The plan's present state
  // decides, so the save is turned down.
  await page.getByText('保存', { exact: true }).click();
  await phone.expectToast('该计划已审批，不能进行此操作');
  await phone.back();
  await expect(list.locator('.plans .row').first()).toContainText('已审批');
});

test('a day that was over before the plan was sent is chosen anew', async ({ phone }) => {
  const params = unplanned(phone);
  await phone.top.clock.setFixedTime(new Date(`${day()}T23:50:00`));
  const form = await phone.open('html/vip/addplan', { title: '添加返单计划', params });
  await takeToday(phone, form, '执行时间');
  for (const [label, text] of Object.entries({ 监督人: '沈佳慧', 目标金额: '900', 目标件数: '2', 顾客需求: '外套' }))
    await fillRow(phone, form, label, text);
  // The day was still valid when it was chosen at 23:50. At 00:05 it lies in the past, so it has
  // to be checked again on sending, and nothing may reach the server.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:05:00`));
  await form.getByText('提交审批').click();
  await phone.expectToast('执行时间已过期');
  expect(phone.requests(saving)).toHaveLength(0);
  // The date picker opens without a tap, as it does when no day was chosen.
  await phone.page('html/UI/datechoose_pop');
});
