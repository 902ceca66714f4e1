import '../../core/ui/fixture';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, reply, test, typeIn } from '../../../tools/testing';
import { chooseIn, regular, rowOf, stranger, takeToday, fillRow } from './fixture';

const archives = 'miraBillsVipService.vip.archives';
const update = `${archives}.UpdateVipInforByUncertainFields`;
const params = ({ id }: { id: string }) => ({ vip_id: id });

test('a clerk corrects a member: her card and the member tab know it', async ({ phone }) => {
  const her = Object.assign(stranger(phone), { sex: '1', birthday: '1990-01-01' });
  const card = await phone.open('html/vip/index', { title: '会员详情', params: params(her) });
  const archive = await phone.opened('html/vip/infos', () => card.locator('.record .row').click());
  await expect(archive.locator('.vektab')).toHaveText(['会员资料', '消费档案', '性格喜好', '购买记录']);
  const page = await phone.page('html/vip/infos_detail');
  await expect(rowOf(page, '性别').locator('.checked')).toHaveText('男');
  await rowOf(page, '性别').getByText('女').click();
  await expect(card.getByText('女', { exact: true })).toBeAttached();
  await fillRow(phone, page, '姓名', ' 苏晚晴 ');
  await expect(rowOf(page, '姓名')).toContainText('苏晚晴');
  await takeToday(phone, page, '生日');
  await expect(rowOf(page, '生日')).toContainText(day().replaceAll('-', '.'));
  const about = { department_id: '101', query_type: '0', query_value: her.id, vip_department_id: her.storeId };
  expect(phone.requests(update)).toEqual([
    { ...about, vip_sex: '2' },
    { ...about, vip_name: '苏晚晴' },
    { ...about, birthing: day() },
  ]);

  // From any tab the back key closes the whole archive.
  await archive.getByText('性格喜好').click();
  await phone.page('html/vip/infos_personality');
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);

  const list = await phone.open('html/index_vip', { title: '会员' });
  await typeIn(list.getByPlaceholder('姓名、手机号或卡号'), '苏晚晴');
  await expect(list.locator('.row')).toContainText(['苏晚晴']);
  const birthdays = await phone.opened('html/index_vip', () => list.getByText('生日会员', { exact: true }).click());
  await typeIn(birthdays.getByPlaceholder('姓名、手机号或卡号'), '苏晚晴');
  await expect(birthdays.locator('.row')).toContainText(['苏晚晴']);
});

test('each field has its editor, and writes what the server keeps', async ({ phone }) => {
  const her = stranger(phone);
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  await expect(rowOf(page, '手机号')).toContainText(her.mobile);
  for (const [label, value] of [
    ['民族', '回族'],
    ['婚育', '未婚'],
    ['学历', '硕士'],
    ['居住城市', '苏州市'],
  ]) {
    await chooseIn(phone, page, label!, value!);
    await expect(rowOf(page, label!)).toContainText(value!);
  }
  expect(her).toMatchObject({ nation: '回族', marriage: '3', academicCode: '4', residentCity: '苏州市' });

  for (const [label, text, fault] of [
    ['姓名', ' ', '姓名不能为空'],
    ['手机号', '1381234567', '手机号码格式不对'],
    ['证件号', '', '证件号不能为空'],
  ]) {
    await fillRow(phone, page, label!, text!);
    await phone.expectToast(fault!);
  }
  expect(phone.requests(update)).toHaveLength(4);
  await expect(rowOf(page, '手机号')).toContainText(her.mobile);
});

test('what could not be saved shows as it was, and a field that the server lacks can not be changed', async ({ phone }) => {
  const her = Object.assign(regular(phone), { sex: '2', address: '湖滨路8号' });
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  await expect(rowOf(page, '性别').locator('.checked')).toHaveText('女');
  const end = phone.refuse(update, '资料已锁定');
  await rowOf(page, '性别').getByText('男').click();
  await phone.expectToast('资料已锁定');
  await expect(rowOf(page, '性别').locator('.checked')).toHaveText('女');
  await fillRow(phone, page, '地址', '延安路1号');
  await phone.expectToast('资料已锁定');
  await expect(rowOf(page, '地址')).toContainText('湖滨路8号');
  end();

  phone.answer(`${archives}.QueryVipInforByUniversalProperties`, () => [
    {
      vip_name: '苏晚晴',
      vip_marriagefert: 7,
      vip_birthday_year: 1990,
      vip_birthday_month: 5,
      vip_birthday_day: 3,
      vip_sex: '男',
    },
  ]);
  const plain = await phone.open('html/vip/infos_detail', { params: params(her) });
  await expect(rowOf(plain, '生日')).toContainText('1990.05.03');
  await expect(rowOf(plain, '婚育')).toContainText('7');
  await expect(rowOf(plain, '微信绑定')).toContainText('未绑定');
  await expect(rowOf(plain, '性别').locator('.checked')).toHaveText('男');
  await takeToday(phone, plain, '生日');
  await phone.expectToast('生日暂时不能修改');
  expect(phone.requests(update)).toHaveLength(2);
});

test('a record that fails to load can be asked for again', async ({ phone }) => {
  const her = regular(phone);
  phone.refuse(`${archives}.QueryVipInforByUniversalProperties`, '', 1);
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  await reply(phone, '获取会员信息失败', '点击重试');
  await expect(rowOf(page, '姓名')).toContainText(her.name);
});

test('one tap tries again all that has failed', async ({ phone }) => {
  const her = regular(phone);
  const lists = ['com.kelo.app.service.vip.GetRelatedDaoService', 'com.kelo.app.service.vip.GetIntroduceDaoService'];
  for (const name of lists) phone.refuse(name, '网络繁忙', 1);
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  const retries = page.getByRole('button', { name: '重试' });
  await expect(retries).toHaveCount(2);
  await retries.first().click();
  await expect(page.locator('.families .row').first()).toBeVisible();
  await expect(retries).toHaveCount(0);
});

test('hobbies and likings are saved with all the others, and not while these can not be read', async ({ phone }) => {
  const save = `${archives}.UpdateVIPPartInfoService`;
  const her = Object.assign(regular(phone), { hobbyCodes: ['1', '3'], priceFocusCode: '2', topics: '旅行见闻', taboos: '' });
  const page = await phone.open('html/vip/infos_personality', { params: params(her) });
  await expect(rowOf(page, '兴趣爱好')).toContainText('旅行,瑜伽');

  const mend = phone.refuse(`${archives}.QueryDispositionInfoService`);
  await fillRow(phone, page, '忌讳事项', '不谈年龄');
  await phone.expectToast('获取VIP信息失败');
  expect(phone.requests(save)).toEqual([]);
  mend();
  const pop = await phone.opened('html/vip/multiple_checkbox', () => rowOf(page, '兴趣爱好').click());
  await expect(pop.locator('.checked')).toHaveText(['旅行', '瑜伽']);
  for (const name of ['旅行', '瑜伽', '花艺']) await pop.getByText(name).click();
  await pop.getByText('确定').click();
  await expect(rowOf(page, '兴趣爱好')).toContainText('花艺');
  await chooseIn(phone, page, '价格敏感', '敏感');
  await fillRow(phone, page, '忌讳事项', '不谈年龄');
  await expect(rowOf(page, '忌讳事项')).toContainText('不谈年龄');
  expect(her).toMatchObject({ hobbyCodes: ['8'], priceFocusCode: '3', taboos: '不谈年龄', topics: '旅行见闻' });
  expect(phone.requests(save).at(-1)).toMatchObject({ vip_id: her.id, vip_hobby: '8', vip_pricefocus: '3' });

  phone.refuse(save, '网络繁忙', 1);
  await fillRow(phone, page, '忌讳事项', '不谈体重');
  await phone.expectToast('网络繁忙');
  await expect(rowOf(page, '忌讳事项')).toContainText('不谈年龄');
  const again = await phone.opened('html/UI/modal_dialog_input', () => rowOf(page, '忌讳事项').click());
  await expect(again.locator('.ipt')).toHaveValue('不谈体重');
  await again.getByText('取消').click();
  await expect.poll(() => again.isDetached()).toBe(true);

  const none = await phone.opened('html/vip/multiple_checkbox', () => rowOf(page, '兴趣爱好').click());
  await none.getByText('花艺').click();
  await none.getByText('确定').click();
  await expect.poll(() => her.hobbyCodes).toEqual([]);
});

test('a save leaves what a colleague has changed meanwhile, and what the record lacks', async ({ phone }) => {
  const her = Object.assign(regular(phone), { topics: '旅行见闻', taboos: '' });
  const page = await phone.open('html/vip/infos_personality', { params: params(her) });
  await expect(rowOf(page, '喜欢话题')).toContainText('旅行见闻');
  her.topics = '最近的展览';
  await fillRow(phone, page, '忌讳事项', '不谈年龄');
  await expect(rowOf(page, '喜欢话题')).toContainText('最近的展览');
  expect(her).toMatchObject({ topics: '最近的展览', taboos: '不谈年龄' });

  // This reply has the names of the hobbies but not their codes. The names must not be saved in place of codes.
  phone.answer(`${archives}.QueryDispositionInfoService`, () => ({ vip_hobby: '旅行', vip_taboopoint: '' }));
  await fillRow(phone, page, '忌讳事项', '不谈体重');
  await expect.poll(() => her.taboos).toBe('不谈体重');
  expect(phone.requests(`${archives}.UpdateVIPPartInfoService`).at(-1)).toEqual({ vip_id: her.id, vip_taboopoint: '不谈体重' });
});

test('a fact that a colleague has corrected meanwhile is replaced only by who means it', async ({ phone }) => {
  const her = Object.assign(stranger(phone), { address: '湖滨路8号' });
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  await expect(rowOf(page, '地址')).toContainText('湖滨路8号');
  her.address = '延安路2号';
  phone.refuse(update, '网络繁忙', 1);
  await fillRow(phone, page, '地址', '湖滨路18号');
  await reply(phone, '“地址”现在是“延安路2号”，要换成“湖滨路18号”吗？', '替换');
  await expect(rowOf(page, '地址')).toContainText('延安路2号');
  // Her text could not be saved, so it is still there. The colleague corrects his once more.
  her.address = '延安路1号';
  const own = await phone.opened('html/UI/modal_dialog_input', () => rowOf(page, '地址').click());
  await expect(own.locator('.ipt')).toHaveValue('湖滨路18号');
  await own.getByText('确定').click();
  await reply(phone, '“地址”现在是“延安路1号”，要换成“湖滨路18号”吗？', '保留');
  await expect(rowOf(page, '地址')).toContainText('延安路1号');
  expect(her.address).toBe('延安路1号');
  const again = await phone.opened('html/UI/modal_dialog_input', () => rowOf(page, '地址').click());
  await expect(again.locator('.ipt')).toHaveValue('延安路1号');
  // The clerk has seen the colleague's text by now, so she isn't asked again.
  await typeIn(again.locator('.ipt'), '湖滨路18号');
  await again.getByText('确定').click();
  await expect.poll(() => her.address).toBe('湖滨路18号');
});

test('nobody is asked about her own change, however the server writes it', async ({ phone }) => {
  const her = Object.assign(stranger(phone), { remark: '' });
  const query = `${archives}.QueryVipInforByUniversalProperties`;
  phone.answer(query, async (ask) => {
    const [member] = (await findService(query)!.handler(ask)) as [Record<string, string>];
    delete member.vip_academic_code;
    return [{ ...member, vip_address: member.vip_address!.toUpperCase() }];
  });
  const page = await phone.open('html/vip/infos_detail', { params: params(her) });
  for (const address of ['湖滨路8号b座2楼', '湖滨路8号c座']) {
    await fillRow(phone, page, '地址', address);
    await expect.poll(() => her.address).toBe(address);
    await expect(rowOf(page, '地址')).toContainText(address);
  }
  for (const [at, name] of ['硕士', '博士'].entries()) {
    await chooseIn(phone, page, '学历', name);
    await expect.poll(() => phone.requests(update)).toHaveLength(3 + at);
    await expect(rowOf(page, '学历')).toContainText(name);
  }
});
