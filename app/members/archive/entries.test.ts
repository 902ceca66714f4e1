/*
 * Drives the pages of the member archive by taps and typing, and checks both what they show and
 * what the backoffice has stored or been asked. Each test picks its member with `stranger` or
 * `regular` and works on the records of its own `phone`. Refusals, lost answers and replaced
 * answers are set up before the tap that causes the call. Where a colleague is needed, a test
 * writes into the records directly or opens the archive again as another user.
 */
import '../../core/ui/fixture';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import { chooseIn, regular, rowOf, stranger, takeToday, fillRow } from './fixture';

const title = '会员专属档案';
const dao = 'com.kelo.app.service.vip';

// Follows one member through the tabs: family, day, activity, SMS choice, size and problem are
// entered by one clerk and then looked up by another user. A second member, about whom nothing was
// entered, must still have empty lists.
test('what one clerk notes of a member, a colleague sees, and only of her', async ({ phone }) => {
  const her = stranger(phone);
  const archive = await phone.open('html/vip/infos', { title, params: { vip_id: her.id } });
  const page = await phone.page('html/vip/infos_detail');
  const section = (name: string) => page.locator('.panel', { has: page.locator('.card-title', { hasText: name }) });

  const family = await phone.opened('html/vip/family', () => page.getByLabel('添加家属').click());
  // Without a `family_id` the form adds an entry, so there is nothing to delete yet.
  await expect(family.getByText('删除')).toBeHidden();
  await family.getByText('保存').click();
  await phone.expectToast('家属名不能为空');
  await family.getByLabel('姓名').fill('苏小雨');
  await chooseIn(phone, family, '关系', '孩子');
  await takeToday(phone, family, '生日');
  await tapAgain(family.getByText('保存'));
  await phone.expectToast('新增家属信息成功');
  await expect(section('家属档案').locator('.row')).toHaveText(/一、苏小雨\s*孩子\s*保密/);
  // A new entry goes out with id 0. No sex was chosen, which is sent as 0 and shown as 保密 above.
  // The service gets days with dots, so 2016-05-03 would be sent as 2016.05.03.
  expect(phone.requests(`${dao}.AddRelatedDaoService`)).toMatchObject([
    { id: '0', related_birthday: day().replaceAll('-', '.'), related_sex: '0' },
  ]);

  const occasion = await phone.opened('html/vip/important_day', () => page.getByLabel('添加纪念日').click());
  await chooseIn(phone, occasion, '类目', '结婚纪念日');
  await takeToday(phone, occasion, '日期');
  await occasion.getByText('保存').click();
  await expect(section('纪念日').locator('.row')).toContainText('结婚纪念日');

  const liked = await phone.opened('html/vip/activity/list_select_activity', () => page.getByText('已选择活动').click());
  await expect(liked.getByText('暂无活动数据')).toBeVisible();
  // The icon that adds an activity belongs to the shell around the page, so it has to be looked
  // for in `base` and not in the list's own frame.
  const shell = await phone.page('base');
  const pop = await phone.opened('html/vip/activity/add_select_activity', () => shell.locator('.icon-f311').click());
  await chooseIn(phone, pop, '活动', '花艺课堂');
  await chooseIn(phone, pop, '喜好', '喜欢');
  await pop.getByText('保存').click();
  await expect(liked.locator('.row')).toHaveText(/花艺课堂\s*喜欢/);
  // The pop-up must be gone before the step back, which is meant for the list beneath it.
  await expect.poll(() => pop.isDetached()).toBe(true);
  await phone.back();
  await expect(section('活动').locator('.row')).toHaveText(/一、花艺课堂\s*选择活动\s*喜欢\s*未参与/);

  // A colleague has switched off another kind of SMS meanwhile.
  her.refusesCodeSms = true;
  await page.getByLabel('不接收促销短信').click();
  await expect(page.getByLabel('不接收促销短信')).toHaveClass(/checked/);
  // The page was loaded before the colleague's change and still holds the old value of
  // `refusesCodeSms`. Saving one box must not write that old value back over the new one.
  expect(her).toMatchObject({ refusesSms: false, refusesSalesSms: true, refusesCodeSms: true });

  // The tabs belong to the surrounding window, while each tab's content is a page in a frame of
  // its own.
  await archive.getByText('消费档案').click();
  const wear = await phone.page('html/vip/infos_consumption');
  await chooseIn(phone, wear, '鞋码', '38码');
  await expect(rowOf(wear, '鞋码')).toContainText('38码');
  const problem = await phone.opened('html/vip/question', () => wear.getByLabel('添加问题').click());
  await problem.getByLabel('问题').fill('裤长偏长');
  await problem.getByText('保存').click();
  await phone.expectToast('解决方案不能为空');
  await problem.getByLabel('解决方案').fill('改短三厘米');
  await tapAgain(problem.getByText('保存'));
  await expect(wear.locator('.questions .row')).toHaveText(/裤长偏长\s*改短三厘米/);

  await phone.open('html/vip/infos', { title, user: 'manager', params: { vip_id: her.id } });
  // The first clerk's detail page has the same path, so it is handed over to be told from the new
  // one.
  const seen = await phone.page('html/vip/infos_detail', [page]);
  for (const words of ['一、苏小雨', '结婚纪念日', '一、花艺课堂']) await expect(seen.getByText(words)).toBeAttached();
  await expect(seen.getByLabel('不接收促销短信')).toHaveClass(/checked/);
  // Picked by the same signs as a `stranger`, but with another id. Empty lists here show that the
  // entries above are kept by member.
  const other = phone.backoffice.db.members.find(({ id, f, nation }) => id !== her.id && !f && !nation)!;
  const empty = await phone.open('html/vip/infos_detail', { params: { vip_id: other.id } });
  // A string in `toHaveText` must match the whole text, so the commas count: the first message has
  // a half-width one, the other two a full-width one.
  await expect(empty.locator('.families')).toHaveText('暂无数据,点击重新获取');
  await expect(empty.locator('.activities')).toHaveText('暂无活动数据，点击重新获取');
  await expect(empty.locator('.days')).toHaveText('暂无数据，点击重新获取');
});

// The server does its work, but the page hears nothing of it and can't tell whether it succeeded.
// Each part therefore checks the toast that says so, and then that the page agrees with the
// records.
test('entries whose answer was lost are stored or deleted once, and the page behind shows it', async ({ phone }) => {
  const her = stranger(phone);
  const { db } = phone.backoffice;
  const silence = '没有收到答复，可能已经成功';
  const page = await phone.open('html/vip/infos_detail', { title, params: { vip_id: her.id } });
  const family = await phone.opened('html/vip/family', () => page.getByLabel('添加家属').click());
  await family.getByLabel('姓名').fill('苏小雨');
  await chooseIn(phone, family, '关系', '孩子');
  await takeToday(phone, family, '生日');
  phone.lose(`${dao}.AddRelatedDaoService`, 'answer');
  await family.getByText('保存').click();
  await phone.expectToast(silence);
  // family.ts marks a new entry as not repeatable, so a second save asks first. Sending it again
  // with id 0 could store the same child twice.
  await tapAgain(family.getByText('保存'));
  await reply(phone, '仍要再提交一次吗？', '取消');
  await phone.back();
  // The row is there although no success was ever reported, so the page behind has to read the
  // list anew in this case too.
  await expect(page.locator('.families .row')).toHaveCount(1);
  expect(db.familyMembers.filter(({ memberId }) => memberId === her.id)).toHaveLength(1);

  const again = await phone.opened('html/vip/family', () => page.locator('.families .row').click());
  phone.lose('Vek.Q71.API.dll/Vek.Q71.API/Q71_Delete_VipFamilyMessage', 'answer');
  await again.getByText('删除').click();
  await phone.expectToast(silence);
  await phone.back();
  await expect(page.locator('.families .row')).toHaveCount(0);

  // For a single field the same holds: the toast leaves the outcome open, but the row must end up
  // with 男, as the record has it.
  phone.lose('miraBillsVipService.vip.archives.UpdateVipInforByUncertainFields', 'answer');
  await rowOf(page, '性别').getByText('男').click();
  await phone.expectToast(silence);
  await expect(rowOf(page, '性别').locator('.checked')).toHaveText('男');
  expect(her.sex).toBe('1');
  phone.lose('Vek.Mira.API.dll/Vek.Mira.API/Mira_InPut_VipMsgControl', 'answer');
  await page.getByLabel('不接收促销短信').click();
  await expect(page.getByLabel('不接收促销短信')).toHaveClass(/checked/);
});

// Takes a member who already has family and two chosen activities, and changes them through the
// pages. At the end a problem is saved straight from its form, opened with the parameters of an
// existing entry.
test('an entry is changed, refused and deleted', async ({ phone }) => {
  const her = regular(phone);
  const { db } = phone.backoffice;
  const page = await phone.open('html/vip/infos_detail', { title, params: { vip_id: her.id } });
  // Relies on the page listing the family in the order of the records. The check of the name below
  // would fail if the first row were somebody else.
  const [first] = db.familyMembers.filter(({ memberId }) => memberId === her.id);
  const family = await phone.opened('html/vip/family', () => page.locator('.families .row').first().click());
  await expect(family.getByLabel('姓名')).toHaveValue(first!.name);
  // The last argument limits the refusal to one call, so the second save below gets through.
  phone.refuse(`${dao}.AddRelatedDaoService`, '', 1);
  await family.getByLabel('姓名').fill('苏大雨');
  await family.getByText('保存').click();
  await phone.expectToast('修改家属信息失败');
  // What the clerk typed outlives the refusal, and she can save again without typing it anew.
  await expect(family.getByLabel('姓名')).toHaveValue('苏大雨');
  await tapAgain(family.getByText('保存'));
  await expect(page.locator('.families .row').first()).toContainText('苏大雨');
  const again = await phone.opened('html/vip/family', () => page.locator('.families .row').first().click());
  await again.getByText('删除').click();
  await expect(page.locator('.families').getByText('苏大雨')).toHaveCount(0);

  // A locator looks up its elements at each check, so this one counts two activities before the
  // cancellation and one after it.
  const chosen = page.locator('.activities').getByText('选择活动');
  await expect(chosen).toHaveCount(2);
  const liked = await phone.opened('html/vip/activity/list_select_activity', () => page.getByText('已选择活动').click());
  const pop = await phone.opened('html/vip/activity/add_select_activity', () => liked.locator('.row').first().click());
  await pop.getByText('取消活动').click();
  // The dialog's confirming button says 取消活动 and its other one 保留, so the answer must name the
  // button.
  await reply(phone, '确定取消活动？', '取消活动');
  await phone.expectToast('取消成功');
  await expect(liked.locator('.row')).toHaveCount(1);
  await expect(chosen).toHaveCount(1);

  // The id of a problem may have letters.
  const params = { vip_id: her.id, question_id: 'Q7', problem: '裤长偏长', solution: '改短' };
  const question = await phone.open('html/vip/question', { params });
  await question.getByText('保存').click();
  await phone.expectToast('修改会员服务问题成功');
  // The id has to arrive as text: converted to a number, Q7 would become NaN.
  expect(phone.requests('keloBrelService.service_collection.UpdateServeProblemService')).toMatchObject([{ p1043_id: 'Q7' }]);
});

// Two changes by a colleague meet one by the clerk. The remark, which she leaves alone, has to
// survive without a question, while the name, which both have changed, needs her decision.
test('nobody puts back unasked what a colleague has changed in an entry', async ({ phone }) => {
  const her = regular(phone);
  const page = await phone.open('html/vip/infos_detail', { title, params: { vip_id: her.id } });
  const [first] = phone.backoffice.db.familyMembers.filter(({ memberId }) => memberId === her.id);
  const family = await phone.opened('html/vip/family', () => page.locator('.families .row').first().click());
  // Written after the form has read the entry, so the form still holds the old remark when the
  // clerk saves.
  first!.remark = '喜欢恐龙';
  await family.getByLabel('姓名').fill('苏大雨');
  first!.name = '苏小雪';
  await family.getByText('保存').click();
  await reply(phone, '“姓名”现在是“苏小雪”，要换成“苏大雨”吗？', '保留');
  // Keeping the colleague's name also puts it into the form. The next save then starts from 苏小雪,
  // and 苏雪 replaces it without another question.
  await expect(family.getByLabel('姓名')).toHaveValue('苏小雪');
  await family.getByLabel('姓名').fill('苏雪');
  await tapAgain(family.getByText('保存'));
  await phone.expectToast('修改家属信息成功');
  // `first` is the backoffice's own record and not a copy, so it shows what the save has stored.
  expect(first).toMatchObject({ name: '苏雪', remark: '喜欢恐龙' });
});

// Three uploads meet a refusal, a lost answer and an album that is answered empty. The one photo
// that remains is then deleted in the album, and the detail page is opened again to see it gone.
test('a photo of the data tab is in the album; deleted there, it is gone at the next opening', async ({ phone }) => {
  const her = stranger(phone);
  const page = await phone.open('html/vip/infos_detail', { title, params: { vip_id: her.id } });
  await expect(page.locator('.album')).toContainText('暂无相片');
  phone.refuse(`${dao}.AddPhotoDaoService`, '相册已满', 1);
  await page.getByLabel('添加相片').click();
  await pickPhoto(phone);
  await phone.expectToast('相册已满');
  // The photo's address in the album proves that it has arrived.
  phone.lose(`${dao}.AddPhotoDaoService`, 'answer');
  await tapAgain(page.getByLabel('添加相片'));
  await pickPhoto(phone);
  await expect(page.locator('.album .photo')).toHaveCount(1);
  const photos = `${dao}.GetVipPhotoDaoService`;
  // From here the album is answered as empty, whatever is stored, until the real handler is put
  // back below.
  phone.answer(photos, () => []);
  await tapAgain(page.getByLabel('添加相片'));
  await pickPhoto(phone, '照片 1');
  // The album shows one photo even before this upload, so counting at once would prove nothing.
  // Waiting for more requests makes sure that the page has asked again.
  await expect.poll(() => phone.requests(photos).length).toBeGreaterThan(3);
  await expect(page.locator('.album .photo')).toHaveCount(1);
  phone.answer(photos, findService(photos)!.handler);
  // Removes the photo stored last, which is the one just uploaded. With two in the album, the
  // later clicks on `.photo` would match both and fail.
  phone.backoffice.db.memberPhotos.pop();
  await page.locator('.album .photo').click();
  await phone.top.getByRole('button', { name: '浏览' }).click();
  await expect.poll(() => phone.windows()).toContain('photo_browser');
  await phone.back();

  const album = await phone.opened('html/vip/photo_detail/photo_list', () => page.getByLabel('打开相册').click());
  const viewer = await phone.opened('html/vip/photo_detail/photo_browser', () => album.locator('.photo').click());
  await expect(viewer.locator('.time')).toContainText(day());
  await viewer.getByLabel('删除').click();
  await reply(phone, '确定要删除该相片？');
  await expect(album.getByText('暂无相片')).toBeVisible();
  const next = await phone.open('html/vip/infos_detail', { title, params: { vip_id: her.id } });
  await expect(next.locator('.album')).toContainText('暂无相片');
});

test('the colour type is put together from choices and words, and shows the stored one when it can not be saved', async ({
  phone,
}) => {
  // `Object.assign` changes the stored member herself, so the page reads these descriptions and
  // the last check sees what was saved. The colour type has its own words between two choices, to
  // show that they are told apart wherever they stand.
  const her = Object.assign(regular(phone), { descriptions: { vip_colourtype: '深肤色；偏爱金饰；暖色调', vip_bodytype: '0' } });
  const page = await phone.open('html/vip/infos_consumption', { params: { vip_id: her.id } });
  // A stored 0 is a text like any other and must not be taken for a missing value.
  await expect(rowOf(page, '体型特征').locator('output')).toHaveText('0');
  const open = () => phone.opened('html/vip/infos_consumption_colourtype', () => rowOf(page, '色彩类型').click());
  const pop = await open();
  // The choices come in the order of the pop-up, not in that of the stored text, which names 深肤色
  // first. What matches no choice lands in the text area.
  await expect(pop.locator('.checked')).toHaveText(['暖色调', '深肤色']);
  await expect(pop.locator('textarea')).toHaveValue('偏爱金饰');
  // The two complexions exclude each other: 浅肤色 takes the place of 深肤色, while 暖色调 stays.
  await pop.getByText('浅肤色').click();
  phone.refuse('keloBrelService.service_collection.UpdateDedicatedFileService', '保存繁忙', 1);
  await pop.getByText('确定').click();
  await phone.expectToast('保存繁忙');
  await expect(rowOf(page, '色彩类型')).toContainText('深肤色；偏爱金饰；暖色调');
  // The next try begins with the choice that could not be saved.
  await (await open()).getByText('确定').click();
  // The parts are joined with the choices first and her own words last, so 偏爱金饰 moves from the
  // middle to the end.
  await expect(rowOf(page, '色彩类型')).toContainText('暖色调；浅肤色；偏爱金饰');
  await fillRow(phone, page, '体型特征', '');
  // The dialog may close before the save has reached the records, so the stored value is polled.
  await expect.poll(() => her.descriptions.vip_bodytype).toBe('');
});
