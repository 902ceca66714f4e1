/*
 * Drives the enrolment form in a browser against the test back office, and judges each save by
 * what the clerk sees, which requests went out and which member is stored. Each test starts with
 * `filledForm`, which leaves a form that has its number, name and birthday, then changes one
 * condition: a store's rule, an edition, or a service that fails, waits or loses its answer. Such
 * answers are set up before the tap that needs them. Members are read from the end of
 * `db.members`, so a test first waits for a sign that the save is over, or polls.
 */
import '../../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../../backoffice/server/service';
import { choose, expect, pickPhoto, reply, tapAgain, test } from '../../../../tools/testing';
import type { Opening, TestPhone } from '../../../../tools/testing/phone';

const archives = 'miraBillsVipService.vip.archives';

/** Opens the form and fills in what every new member must tell. */
async function filledForm(phone: TestPhone, opening: Opening = {}): Promise<Frame> {
  // `opening` is spread last, so a test can add a user, an edition or parameters, and could
  // replace the title too.
  const form = await phone.open('html/vip/add', { title: '新建会员', ...opening });
  await form.getByLabel('手机号').fill('16612345678');
  await form.getByLabel('姓名').fill('周末');
  await form.getByText('生日').click();
  // The date picker is confirmed untouched, so the birthday is the form's own first date,
  // 1990-01-01.
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await expect(form.getByText('1990年01月01日')).toBeVisible();
  return form;
}

/**
 * The match is exact, so that `城市` finds the row and not a message such as `城市不能为空`.
 */
const tap = (form: Frame, text: string) => tapAgain(form.getByText(text, { exact: true }));

async function chooseIn(phone: TestPhone, form: Frame, row: string, value: string): Promise<void> {
  await tap(form, row);
  await choose(phone, value);
  // Waits until the form shows the value, because a later choice can depend on it, as a city does
  // on its province.
  await expect(form.getByText(value)).toBeVisible();
}

test('a store that wants the number proven gets no member without it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ storeId, enabled }) => storeId === '102' && enabled)!;
  // A failed answer leaves the rule undefined, which is not the same as a store that needs no
  // proof: saving must stop.
  phone.answer(`${archives}.CheckSmsParamService`, () => new Response('', { status: 502 }));
  const form = await filledForm(phone, { user: clerk.code });
  const [mobile, code] = [form.getByLabel('手机号'), form.getByLabel('验证码')];
  const known = db.members.find((member) => member.mobile)!;
  // Both faults are found before the form looks at the store's rules, so the failing service
  // doesn't matter yet.
  for (const [number, fault] of [
    ['12345', '手机号码格式不对'],
    [known.mobile, `该手机号已是会员：${known.name}`],
  ]) {
    await mobile.fill(number!);
    await tap(form, '保存');
    await expect(form.getByRole('alert')).toHaveText(fault!);
  }
  await mobile.fill('16612345678');
  await tap(form, '保存');
  await expect(phone.top.getByText('没有读到店铺的开卡设置，请重试')).toBeVisible();

  // The form asks again at the next save, because the rule is still undefined. The answer 1 means
  // that the number must be proven.
  phone.answer(`${archives}.CheckSmsParamService`, () => 1);
  await tap(form, '保存');
  await expect(phone.top.getByText('当前店铺开卡需验证手机号')).toBeVisible();
  await tap(form, '发送验证码');
  await expect(form.getByText(/^\d+秒后重发$/)).toBeDisabled();
  await code.fill('0000');
  await tap(form, '保存');
  await expect(form.getByRole('alert')).toHaveText('验证码输入错误');
  await code.fill(db.smsCodes.get('16612345678')!);
  // Leaving the field is enough to check the code. Success also ends the countdown, so a new code
  // can be sent at once for the next number.
  await code.blur();
  await expect(phone.top.getByText('验证成功')).toBeVisible();
  await expect(form.getByText(/秒后重发/)).toBeHidden();

  // The proof belongs to one number. Another number empties the code and has to be proven afresh.
  await mobile.fill('19912345678');
  await expect(code).toHaveValue('');
  await tap(form, '保存');
  await expect(phone.top.getByText('当前店铺开卡需验证手机号')).toBeVisible();
  // Covers every attempt so far: none of the refused saves reached the service.
  expect(phone.requests(`${archives}.AddVip`)).toEqual([]);
  await tap(form, '发送验证码');
  await expect(form.getByText(/秒后重发/)).toBeVisible();
  await code.fill(db.smsCodes.get('19912345678')!);
  await tap(form, '保存');
  // The form closes its window only after a successful save, so once no window is left the member
  // can be read.
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(db.members.at(-1)).toMatchObject({ name: '周末', mobile: '19912345678', storeId: '102' });
});

test('an address is chosen level by level and saved by name, and the opener learns the card', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Only the district stops the save. The form has no demand for an empty email, so that row is
  // marked but not checked.
  db.stores.find(({ id }) => id === '101')!.requiredMemberFields.push('vip_district', 'vip_email');
  const form = await filledForm(phone, { params: { eventName: 'onShopCartAddVip' } });
  const first = await form.locator('[name="card_id"]').inputValue();
  await chooseIn(phone, form, '卡类型', '银卡');
  // A new card type brings a new card number. Without this wait the save could still carry the
  // first one.
  await expect(form.locator('[name="card_id"]')).not.toHaveValue(first);
  await tap(form, '城市');
  await expect(phone.top.getByText('请选择省份/地区')).toBeVisible();
  await chooseIn(phone, form, '省份/地区', '河北省');
  await chooseIn(phone, form, '城市', '唐山市');
  // Another province must clear the city, or Tangshan would be saved under Zhejiang.
  await chooseIn(phone, form, '省份/地区', '浙江省');
  await expect(form.getByText('唐山市')).toBeHidden();
  await chooseIn(phone, form, '城市', '杭州市');
  // The form strips `$`, `$` and `%` when it saves, which leaves `湖滨路8号`.
  await form.getByLabel('地址').fill('湖滨路$$8%号');
  await tap(form, '保存');
  await expect(phone.top.getByText('区/县不能为空')).toBeVisible();
  // No row is tapped here: the refused save has itself opened the choice of the district.
  await choose(phone, '西湖区');
  await expect(form.getByText('西湖区')).toBeVisible();

  // Listening starts before the save and is awaited only after it. Awaiting here would block, and
  // starting later could miss the event.
  const told = form.evaluate(() => core.VekApiUI.oneEvent('onShopCartAddVip', undefined, 'checkout', 'content'));
  await tap(form, '保存');
  const cardNo = await told;
  expect(db.members.at(-1)).toMatchObject({
    cardNo,
    cardTypeId: '52',
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    address: '湖滨路8号',
  });
});

test('children and a photo are saved with the member, and a second try sends the photo no more', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.stores.find(({ id }) => id === '101')!.keepsChildren = true;
  const form = await filledForm(phone);
  let uploads = 0;
  // Adds 1 for each request whose address ends in `/UploadFile`, and 0 for others.
  phone.top.context().on('request', (request) => void (uploads += Number(request.url().endsWith('/UploadFile'))));
  await tap(form, '更多资料');
  await tap(form, '头像');
  await pickPhoto(phone);
  await phone.top.getByRole('dialog', { name: '裁剪图片' }).getByText('完成').click();
  await expect(form.locator('.row-pic img')).not.toHaveAttribute('src', /nouserpic/);
  await tap(form, '保存');
  // The photo is uploaded before the children are checked, so this refused save has already sent
  // it.
  await expect(phone.top.getByText('必须要添加至少一位宝宝信息')).toBeVisible();

  const bodyList = [{ vip_name: '周一', vip_sex: '2', vip_birth: '2020-05-01', vip_height: '110' }];
  // Takes the place of the page for children by sending the event with which that page hands over
  // its list.
  await form.evaluate((data) => core.VekApiUI.sendEvent('addBody', data, device.page.window, device.page.frame), { bodyList });
  await expect(form.getByText('1 位宝宝')).toBeVisible();
  await tap(form, '保存');
  await expect
    .poll(() => db.members.at(-1))
    .toMatchObject({
      photo: expect.stringMatching(/\.\w+$/),
      children: [{ name: '周一', sex: '2', birthday: '2020-05-01', height: '110' }],
    });
  expect(uploads).toBe(1);
});

test('saving waits for the check of an identity card, where an edition asks for one', async ({ phone }) => {
  let refuse: ((refusal: Refusal) => void) | undefined;
  // The check stays open until the test rejects it, so the save is caught waiting.
  phone.answer(`${archives}.QueryExistVipIDCodeService`, () => new Promise((_, reject) => (refuse = reject)));
  const form = await filledForm(phone, { edition: 'jov' });
  await form.getByLabel('身份证号').fill('330106199001010021');
  await tap(form, '保存');
  // `refuse` is set only when the request arrives. Calling it earlier would fail.
  await expect.poll(() => refuse).toBeDefined();
  refuse!(new Refusal('该身份证已是会员'));
  await expect(form.getByRole('alert')).toHaveText('该身份证已是会员');
  expect(phone.requests(`${archives}.AddVip`)).toEqual([]);
});

test('a reply that says nothing tells of no success, and the member goes out again only after a question', async ({ phone }) => {
  const form = await filledForm(phone);
  // An empty reply proves neither success nor failure, so the form must stay open with its input.
  phone.answer(`${archives}.AddVip`, () => new Response(''));
  await tap(form, '保存');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(form.locator('[data-type="zy_toast_loading"]')).toBeHidden();
  await expect(form.getByLabel('姓名')).toHaveValue('周末');
  // Here the service does enrol the member and only the answer is lost, which is why the third
  // attempt is refused as a duplicate.
  phone.lose(`${archives}.AddVip`, 'answer');
  await tap(form, '保存');
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('没有收到答复，可能已经成功');
  await tap(form, '保存');
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('该手机号已是会员：周末');
  expect(phone.backoffice.db.members.filter(({ name }) => name === '周末')).toHaveLength(1);
});

test('who presses back while a member is saved stays until the opener has learnt her card', async ({ phone }) => {
  const form = await filledForm(phone, { params: { eventName: 'onShopCartAddVip' } });
  const told = form.evaluate(() => core.VekApiUI.oneEvent('onShopCartAddVip', undefined, 'checkout', 'content'));
  // Held before the tap, so that the back key surely falls into the time of saving.
  const release = phone.hold(`${archives}.AddVip`);
  await tap(form, '保存');
  await expect.poll(() => phone.requests(`${archives}.AddVip`)).toHaveLength(1);
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  expect(await told).toBe(phone.backoffice.db.members.at(-1)!.cardNo);
  await phone.expectToast('新增会员成功');
});
