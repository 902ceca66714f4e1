/*
 * Follows one failed item from the store's repair through the audit to the history and the report.
 * The database is first cut down to a single report with one failed item. Then the manager records
 * and submits the repair, the supervisor passes it, and the last part reads the result back as the
 * supervisor. Each stage works on what the one before has stored, so their order matters.
 */
import { addPhoto, expect, reply, test } from '../../../tools/testing';
import { inspectorId } from '../fixture';

const user = 'supervisor';

test('what a store has mended, and the auditor passed, reads so in the report and the history', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The latest report leaves the store one item to mend.
  const report = db.inspectionReports.find((one) => one.userId === inspectorId && one.planId === '601' && one.rectifyBy)!;
  // With a single report left, the history shows one row, and the locators below match one element
  // without picking.
  db.inspectionReports = [Object.assign(report, { storeId: '101', state: '1' })];
  // The first item of the plan gets result '0' and every later one '1', so exactly one is left to
  // mend.
  db.itemResults = db.inspectionItems
    .filter(({ planId }) => planId === '601')
    .map(({ id }, at) => ({ ...db.itemResults[0]!, reportId: report.id, itemId: id, result: at ? '1' : '0' }));
  // Starts without earlier repairs, so that the tags and texts checked below come from this run.
  [db.rectifications, db.rectifyRecords] = [[], []];

  // Takes either role from the task list to the record of the first item. The manager uses
  // check_type '0' and the auditor '1', and link is the text that opens the record. Both pages are
  // returned, because saving happens on the record and submitting on the task.
  const openItem = async (by: string, check_type: string, link: string) => {
    const tasks = await phone.open('html/check_depot/recheck_list', { user: by, title: '整改', params: { check_type } });
    const task = await phone.opened('html/check_depot/recheck_detail', () => tasks.locator('.list [tap]').first().click());
    await task.locator('.ch-type-item .row').first().click();
    const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText(link, { exact: true }).click());
    return { task, record };
  };
  const store = await openItem('manager', '0', '添加整改记录');
  await store.record.locator('textarea').fill('射灯已换新');
  await addPhoto(phone, store.record.locator('.photo-box'));
  await store.record.getByText('保存').click();
  await expect(store.task.locator('.ch-type-item .tag')).toHaveText('待审核');
  await store.task.getByText('提交', { exact: true }).click();
  await reply(phone, '是否确定提交');
  await phone.expectToast('提交成功');

  // Opened only now, after the store has submitted its repair.
  const auditor = await openItem(user, '1', '审核');
  await auditor.record.getByText('保存').click();
  await expect(auditor.task.locator('.ch-type-item .tag')).toHaveText('已整改');
  await auditor.task.getByText('通过', { exact: true }).last().click();
  await reply(phone, '是否确定通过');
  await phone.expectToast('通过成功');

  const params = { department_id: '101' };
  const history = await phone.open('html/check_depot/colligation_history', { user, title: '巡店历史', params });
  await history.getByText('计划巡店', { exact: true }).click();
  await expect(history.locator('.history .tag')).toHaveText('整改完成');
  const shown = await phone.opened('html/check_depot/report', () => history.locator('.history').click());
  await expect(shown.locator('.ch-type-item .tag')).toHaveText('已整改');
  await shown.locator('.ch-type-item .row').first().click();
  const records = await phone.opened('html/check_depot/recheck_record', () => shown.getByText('整改记录').first().click());
  // The manager's own words, read back through the report.
  await expect(records.getByText('射灯已换新')).toBeVisible();
});
