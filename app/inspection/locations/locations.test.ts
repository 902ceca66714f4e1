/*
 * Follows a store's position from the upload on site through head office's decision to its use
 * when clocking in. The tests drive the pages on a simulated phone, change the backoffice's
 * records directly to set up a case, and check both what the pages show and what was sent or
 * stored.
 */
import { expect, reply, tapAgain, test } from '../../../tools/testing';

const service = 'keloBrelService.service';
const approve = `${service}.ApproveDepotAddressService`;

test('a store says where it is, and from head office’s agreement on people clock in there', async ({ phone }) => {
  const { db } = phone.backoffice;
  // This longitude differs from the phone's, which begins with 120, so the card shows later
  // whether the agreement replaced it.
  Object.assign(db.stores[0]!, { lng: 121.4, lat: 31.2 });
  db.positionProposals = [];
  const upload = await phone.open('html/depot/uploadAddress', { user: 'manager', title: '上传店铺坐标' });
  await expect(upload.locator('.nodata')).toHaveText('暂无数据，点击重新获取');
  await upload.getByText('提交坐标').click();
  await phone.expectToast('提交成功');
  await expect(upload.locator('.list .row')).toContainText('待审批');
  const [{ loc_x, loc_y, ...sent }] = phone.requests(`${service}.SubmitDepotAddressService`);
  expect(sent).toEqual({ departmentId: '101', UserId: '3002', departmentAdd: expect.stringContaining('杭州市') });
  // The page rounds both degrees to four decimals at most.
  expect([loc_x, loc_y].join()).toMatch(/^120\.\d{1,4},30\.\d{1,4}$/);

  const stores = await phone.open('html/OA/update_coordinate', { user: 'office', title: '审批店铺坐标' });
  await stores.getByText('杭州城西店').click();
  await phone.expectToast('当前店铺暂无记录');
  const card = stores.locator('.card', { hasText: '湖滨路店' });
  await expect(card).toContainText('121.4');
  const details = await phone.opened('html/OA/update_coordinate_details', () => card.getByText('审批坐标').click());
  await details.getByText('同意').click();
  await reply(phone, '本次为第1次同意, 确定要同意吗？');
  await expect(card).toContainText(`当前经度: ${loc_x}`);
  await expect(card).toContainText('查看记录');
  expect(phone.requests(approve)).toEqual([{ id: db.positionProposals[0]!.id, state: '1' }]);

  // The distance is 0 metres because the store now has the very position that the phone sent.
  const clock = await phone.open('html/OA/depot_attendce', { user: 'supervisor', title: '打卡', params: { depot_id: '101' } });
  await expect(clock.locator('body')).toContainText(/位置偏差：0米\s*正常/);
});

test('a refusal changes no position, and agreements are counted from the latest', async ({ phone }) => {
  const { db } = phone.backoffice;
  const params = { depot_id: '101' };
  const details = await phone.open('html/OA/update_coordinate_details', { user: 'office', title: '审批店铺坐标', params });
  // Numbers run down from the latest agreement's 2, and the refusal between them uses none up. A
  // waiting proposal has no `.decision`.
  await expect(details.locator('.decision')).toHaveText([/第2次\s*已同意/, /^\s*已拒绝/, /第1次\s*已同意/]);
  // Agreeing to the waiting proposal behind the page's back adds a third agreement, so the numbers
  // become 3, 2, none, 1 after the pull.
  db.positionProposals.find(({ state }) => state === '0')!.state = '1';
  await phone.pull();
  await expect(details.locator('.decision')).toHaveText([/第3次/, /第2次/, /^\s*已拒绝/, /第1次/]);

  db.positionProposals[0]!.state = '0';
  const { lng } = db.stores[0]!;
  const again = await phone.open('html/OA/update_coordinate_details', { user: 'office', title: '审批店铺坐标', params });
  await again.getByText('拒绝', { exact: true }).click();
  await reply(phone, '确定要拒绝吗?', '取消');
  // Approvals fail from here until `mend()`, so the same button is tried cancelled, failing and
  // working.
  const mend = phone.refuse(approve);
  await tapAgain(again.getByText('拒绝', { exact: true }));
  await reply(phone, '确定要拒绝吗?');
  await phone.expectToast('更新记录失败');
  mend();
  await tapAgain(again.getByText('拒绝', { exact: true }));
  await reply(phone, '确定要拒绝吗?');
  await expect.poll(() => db.positionProposals[0]!.state).toBe('2');
  // The refusal has reached the database by now, so an unchanged longitude means that it moved
  // nothing.
  expect(db.stores[0]!.lng).toBe(lng);
});

test('without a position nothing can be handed in until the phone is found', async ({ phone }) => {
  await phone.open('error/error');
  // The position must be gone before the upload page opens, because that page looks for it at
  // once.
  await phone.top.evaluate(() => window.phone!.simulated.position(null));
  const params = { office_id: '31' };
  const page = await phone.open('html/depot/uploadBscAddress', { user: 'supervisor', title: '上传办事处坐标', params });
  await phone.expectToast('定位失败');
  await expect(page.getByText('提交坐标')).toBeDisabled();
});
