import { day } from '../../../backoffice/server/days';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { addPhoto, after } from '../fixture';

const tickets = 'keloBrelService.service.uploadTicket';

async function openEditor(phone: TestPhone) {
  const receipt = phone.backoffice.db.receipts.find(({ isSubmitted }) => !isSubmitted)!;
  const page = await phone.open('html/order/retail/receipt_edit', { title: '上传小票', params: { p0670_id: receipt.id } });
  return { receipt, page, submit: page.getByRole('button', { name: '提交' }) };
}

test('the period stands in the header, and counts that failed are not shown as 0', async ({ phone }) => {
  phone.refuse(`${tickets}.QueryTicketCountService`, '', 1);
  const params = { date_type: '4', beg_date: '2024-05-01', end_date: '2024-05-31' };
  const page = await phone.open('html/order/retail/receipt', { title: '上传小票', params });
  const button = (await phone.page('base')).locator('.rig-btn');
  await expect(button).toHaveText('05/01 - 05/31');
  await expect(page.locator('.vektab')).toHaveText(['全部(-)', '待提交(-)', '已提交(-)']);
  await (await after(phone, () => button.click(), 'UI/choose_menu_pop')).getByText('今日').click();
  await expect(button).toHaveText('今日');
  await expect(page.locator('.row').first()).toContainText(day());
  await expect(page.locator('.vektab.active')).toHaveText(`全部(${await page.locator('.row').count()})`);
});

test("photos that can't be read can't be changed, and a failed upload adds none", async ({ phone }) => {
  phone.refuse(`${tickets}.QueryPeceiptPictureService`, '', 1);
  phone.refuse('UploadFile', '', 1);
  const { receipt, page, submit } = await openEditor(phone);
  const [stored] = receipt.photos;
  await expect(page.getByText('点击重试')).toBeVisible();
  await expect(page.locator('.photo-add')).toHaveCount(0);
  await expect(submit).toBeDisabled();
  await page.getByText('点击重试').click();
  await addPhoto(phone, page);
  await phone.expectToast('上传图片失败');
  await expect(page.locator('.photo')).toHaveCount(1);
  await addPhoto(phone, page);
  await expect.poll(() => receipt.photos).toEqual([stored, expect.stringContaining('Style/')]);
  expect(phone.requests(`${tickets}.InsertPeceipitService`)).toHaveLength(1);
});

test('after a failed save, a submit saves what is shown first, or stops', async ({ phone }) => {
  phone.refuse(`${tickets}.InsertPeceipitService`, '', 2);
  const { receipt, page, submit } = await openEditor(phone);
  await page.getByLabel('删除').click();
  await phone.expectToast('单个保存失败');
  await submit.click();
  await expect.poll(() => phone.requests(`${tickets}.InsertPeceipitService`).length).toBe(2);
  await page.waitForFunction(() => core.VekApi.isDoneAllTask());
  expect(receipt.photos).toHaveLength(1);
  await submit.click({ delay: 300 });
  await phone.expectToast('请先上传图片后,再提交');
  expect(receipt).toMatchObject({ photos: [], isSubmitted: false });
});
