/*
 * Plays through the approval of daily cash closings in a simulated phone, from the list of days to
 * the details of one day and back. Tests that need fixed amounts replace the closings in the
 * backoffice database first, then act through the pages and check toasts, rows and recorded
 * requests. The last test makes a cash sale instead and looks at the closing that results from it.
 * The phone and its backoffice are shared by the steps within a test, so their order matters.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { expect, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { open as openPayment } from '../../cashier/payment/fixture';

const records = 'keloBrelService.cashierRecord';
const approving = `${records}.UpdateCashierRecordStateService`;

/** Leaves only these closings of today in one store. Each has one received and one closed amount. */
function setClosings({ backoffice: { db } }: TestPhone, storeId: string, ...amounts: [received: number, closed: number][]) {
  // Ids and users count up together from 1: the second pair of amounts becomes closing "2" of user
  // "3002". The whole table is replaced, so no other closings disturb the counts.
  db.cashClosings = amounts.map(([received, closed], at) => {
    const lines = [{ payType: 'CASH', received, closed }];
    return { id: String(at + 1), storeId, userId: `300${at + 1}`, date: day(), lines, isApproved: false, remark: '' };
  });
}

const openDays = (phone: TestPhone, user = 'manager', edition?: string) =>
  phone.open('html/depot/depot_zazh', { user, edition, title: '扎帐审批' });

/**
 * Returns the remark that the dialog offered before anything was typed. With an undefined remark
 * the offered text is confirmed as it stands. An approved closing loses its button, so position 0
 * is then the next one waiting.
 */
async function approve(phone: TestPhone, page: Frame, remark: string | undefined, at = 0): Promise<string> {
  const button = page.getByRole('button', { name: '审批' }).nth(at);
  const dialog = await phone.opened('html/UI/modal_dialog_input', () => tapAgain(button));
  const found = await dialog.locator('textarea').inputValue();
  if (remark !== undefined) await dialog.locator('textarea').fill(remark);
  await dialog.getByText('确定').click();
  await expect.poll(() => dialog.isDetached()).toBe(true);
  return found;
}

test('a manager approves the tills of a day, one with a difference only with a remark', async ({ phone }) => {
  setClosings(phone, '101', [100, 100], [200, 199.5]);
  const days = await openDays(phone);
  await expect(days.locator('.row')).toContainText(['2 笔待审批']);
  const page = await phone.opened('html/depot/zazh_s_details', () => days.locator('.row').click());
  await expect(page.locator('.summary .sum-table-item')).toHaveText([/现金\s*300\s*299.5\s*-0.5/, /合计\s*300\s*299.5\s*-0.5/]);
  await approve(phone, page, '');
  await phone.expectToast('审批成功');
  await expect(page.getByRole('button', { name: '审批' })).toHaveCount(1);

  // The page trims the remark, so two blanks count as empty. The request count stays at 1, from
  // the first closing, which had no difference.
  await approve(phone, page, '  ');
  await phone.expectToast('存在收款方式差异金额不等于0，备注不能为空');
  expect(phone.requests(approving)).toHaveLength(1);
  // The refused attempt must not cost the manager her text. The page keeps the trimmed remark,
  // which the next dialog offers again.
  const mend = phone.refuse(approving, '');
  await approve(phone, page, ' 找零误差 ');
  await phone.expectToast('审批失败');
  mend();
  expect(await approve(phone, page, undefined)).toBe('找零误差');
  await phone.expectToast('审批成功');
  await expect(page.getByText('找零误差')).toBeVisible();
  expect(phone.requests(approving).at(-1)).toEqual({ check_state: '1', record_id: '2', dzcheck_remark: '找零误差' });
  await expect(page.getByRole('button', { name: '审批' })).toHaveCount(0);

  // Going back makes the details page tell the list to reload, which is how the day's tag changes
  // without reopening the list.
  await phone.back();
  await expect(days.locator('.row .tag')).toHaveText('已审批');
});

test('only the own header changes the store, and a picker that was closed changes nothing', async ({ phone }) => {
  setClosings(phone, '102', [100, 100]);
  const days = await openDays(phone, 'supervisor');
  const asked = () => phone.requests(`${records}.QueryDepotCashierListService`).map(({ depot_id }) => depot_id);
  await expect.poll(asked).toHaveLength(1);
  const store = { department_id: 102, department_name: '杭州城西店' };
  const choose = (window: string) =>
    days.evaluate(([chosen, name]) => core.VekApiUI.sendEvent('onHeadChooseAllDepot', chosen, name, 'content'), [
      store,
      window,
    ] as const);
  // The first event is addressed to another window and must not start a search. Only the second
  // one may, so a single "102" follows the initial request.
  await choose('shop_cart');
  await choose('test');
  await expect.poll(() => asked().slice(1)).toEqual(['102']);

  const picker = await phone.opened('html/UI/datechoose_pop', () => days.getByText('自定义').click());
  await picker.getByText('取消').click();
  await expect.poll(() => picker.isDetached()).toBe(true);
  await expect(days.locator('.period .active')).toHaveCount(0);
  const page = await phone.opened('html/depot/zazh_s_details', () => days.locator('.row').first().click());
  expect(await page.evaluate(() => device.page.params.depot_id)).toBe(102);
});

test('some stores close their till with each sale, for the manager to approve', async ({ phone }) => {
  const { page, bill } = await openPayment(phone, 'CASH', {}, 'jov');
  await expect(page.getByText('收款成功')).toBeVisible();
  // A lower bound is enough for the check at the end, because the closing may also hold other cash
  // of that day.
  const paid = bill.payments.find(({ payType }) => payType === 'CASH')!.amount;
  const days = await openDays(phone, 'manager', 'jov');
  const details = await phone.opened('html/depot/zazh_s_details', () => days.locator('.row').first().click());
  expect(await details.evaluate(() => device.page.params.query_date)).toBe(day());
  const own = details.locator('.closings .card', { hasText: '林静怡' });
  await expect(own).toContainText(/现金\s*\d/);
  const { lines } = phone.backoffice.db.cashClosings.find(({ userId, date }) => userId === '3001' && date === day())!;
  expect(lines.find(({ payType }) => payType === 'CASH')!.received).toBeGreaterThanOrEqual(paid);
});
