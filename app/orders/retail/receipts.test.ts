/*
 * Plays a clerk's work with the photos of a receipt, mostly in the ways it can go wrong: refused,
 * late or lost answers. A test sets up the failures on the phone, acts on the page and compares
 * what is shown with the backoffice's db. The receipt that openEditor returns is the live record
 * of that db, so later reads of its photos and isSubmitted see what the services have stored
 * meanwhile.
 */
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { addPhoto, choose, expect, pickPhoto, reply, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const tickets = 'keloBrelService.service.uploadTicket';

async function openEditor(phone: TestPhone) {
  const receipt = phone.backoffice.db.receipts.find(({ isSubmitted }) => !isSubmitted)!;
  const page = await phone.open('html/order/retail/receipt_edit', { title: '上传小票', params: { p0670_id: receipt.id } });
  return { receipt, page, submit: page.getByRole('button', { name: '提交' }) };
}

test('the period stands in the header, and counts that failed or are late are not shown as 0', async ({ phone }) => {
  phone.refuse(`${tickets}.QueryTicketCountService`, '', 1);
  const params = { date_type: '4', beg_date: '2024-05-01', end_date: '2024-05-31' };
  const page = await phone.open('html/order/retail/receipt', { title: '上传小票', params });
  const button = (await phone.page('base')).locator('.rig-btn');
  await expect(button).toHaveText('05/01 - 05/31');
  await expect(page.locator('.vektab')).toHaveText(['全部(-)', '待提交(-)', '已提交(-)']);
  // Holding the second count query keeps the tabs at … until late() lets it go, so waiting can be
  // told apart from failing, which shows -.
  const late = phone.hold(`${tickets}.QueryTicketCountService`);
  await button.click();
  await choose(phone, '今日');
  await expect(button).toHaveText('今日');
  await expect(page.locator('.vektab').first()).toHaveText('全部(…)');
  late();
  await expect(page.locator('.row').first()).toContainText(day().slice(5));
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
  await page.locator('.photo-add').click();
  await pickPhoto(phone);
  await phone.expectToast('上传图片失败');
  await expect(page.locator('.photo')).toHaveCount(1);
  await addPhoto(phone, page);
  await expect.poll(() => receipt.photos).toEqual([stored, expect.stringContaining('Style/')]);
  // The failed upload must not have started a saving: the one request belongs to the photo that
  // went up.
  expect(phone.requests(`${tickets}.InsertPeceipitService`)).toHaveLength(1);
});

test('after a failed save, a submit saves what is shown first, or stops', async ({ phone }) => {
  // Two refusals cover the saving right after the upload and the one that submit tries through
  // saveRest. The third, started by the second submit, gets through.
  phone.refuse(`${tickets}.InsertPeceipitService`, '', 2);
  const { receipt, page, submit } = await openEditor(phone);
  await addPhoto(phone, page);
  await phone.expectToast('单个保存失败');
  await submit.click();
  await expect.poll(() => phone.requests(`${tickets}.InsertPeceipitService`).length).toBe(2);
  // A request is counted once it is sent, so the page must finish its work before the receipt can
  // prove that submit has stopped.
  await page.waitForFunction(() => core.VekApi.isDoneAllTask());
  expect(receipt).toMatchObject({ photos: { length: 1 }, isSubmitted: false });
  await submit.click({ delay: 300 });
  await expect.poll(() => receipt.photos.length).toBe(2);
});

test('a photo that takes the place of another is handed in, though the removal has got no answer', async ({ phone }) => {
  const { receipt, page, submit } = await openEditor(phone);
  const [former] = receipt.photos;
  let fail = () => {};
  const failed = new Promise<void>((resolve) => (fail = resolve));
  const service = `${tickets}.InsertPeceipitService`;
  phone.answer(service, async (ask) => {
    // The first saving, that of the empty list after the removal, waits for fail() and gets a 502.
    // By then the shown list has changed, so sendList doesn't show the server's photos, and the
    // next saving sends the new one.
    if (phone.requests(service).length > 1) return findService(service)!.handler(ask);
    await failed;
    return new Response('', { status: 502 });
  });
  await page.getByLabel('删除').click();
  await addPhoto(phone, page);
  fail();
  await submit.click();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await expect.poll(() => receipt.isSubmitted).toBe(true);
  expect(receipt.photos).toEqual([expect.stringContaining('Style/')]);
  expect(receipt.photos).not.toContain(former);
});

test("going back loses neither a photo that is on its way up nor one that couldn't be saved", async ({ phone }) => {
  const { receipt, page } = await openEditor(phone);
  const goOn = phone.hold('UploadFile');
  await page.locator('.photo-add').click();
  await pickPhoto(phone);
  await expect(page.locator('.photo')).toHaveCount(2);
  // Two photos are shown but one is stored, so onKeyBackCall asks first, and 取消 keeps the page
  // open for the upload to end.
  await phone.back();
  await reply(phone, '照片还在上传，返回后不会保存。', '取消');
  phone.refuse(`${tickets}.InsertPeceipitService`, '系统繁忙', 1);
  goOn();
  await phone.expectToast('系统繁忙');
  // Now both are stored, so no question comes, and saveRest sends the refused list again before
  // the window closes.
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(receipt.photos).toHaveLength(2);
});

test('a photo whose removal is refused comes back, and a receipt whose answer is lost is looked up in the list', async ({
  phone,
}) => {
  phone.refuse(`${tickets}.InsertPeceipitService`, '小票已提交，不能再更改', 1);
  const { receipt, page, submit } = await openEditor(phone);
  // The list sent is now empty, so the check that the server knows all its paths holds at once:
  // sendList takes this for a mere removal and shows the server's photos again.
  await page.getByLabel('删除').click();
  await phone.expectToast('小票已提交，不能再更改');
  await expect(page.locator('.photo')).toHaveCount(1);
  // The service does its work and just the answer is lost, so isSubmitted turns true although the
  // page can't know it and closes through unsure.
  phone.lose(`${tickets}.UpdatePeceipitStateService`, 'answer');
  await submit.click();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await phone.expectToast('没有收到答复，请在列表中核对是否已提交');
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(receipt.isSubmitted).toBe(true);
});
