import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { enter, expect, tapAgain, test } from '../../../tools/testing';
import { stranger } from './fixture';

const add = 'com.kelo.app.service.tag.AddTagService';
const remove = 'com.kelo.app.service.tag.deleteTagService';
const typeOf = (page: Frame, name: string) => page.locator('.tag-type', { has: page.getByText(name, { exact: true }) });

test('a clerk tags a member and is rewarded; a second single choice replaces the first', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = stranger(phone);
  const tagsOfHer = () => db.memberTags.filter(({ memberId }) => memberId === id).map(({ value }) => value);
  const card = await phone.open('html/vip/index', { edition: 'tkw', title: '会员详情', params: { vip_id: id } });
  const page = await phone.opened('html/vip/mark', () => card.getByText('会员标签').click());
  await expect(page.locator('.vektab')).toHaveText(['穿着', '购物', '生活']);
  const style = typeOf(page, '穿衣风格');
  await style.getByText('通勤').click();
  await expect.poll(tagsOfHer).toEqual(['通勤']);
  await (await phone.page('html/common/gold_award')).getByText(/金币/).first().waitFor();
  await phone.back();
  await style.getByText('法式').click();
  await expect.poll(tagsOfHer).toEqual(['法式']);
  await expect(style.locator('.checked')).toHaveText('法式');
  expect(phone.requests(remove)).toEqual([]);
  expect(phone.requests(add)[0]).toEqual({
    create_name: '林静怡',
    vip_id: id,
    dict_group_id: '',
    type_code: 'T01',
    option_code: 'T011',
    option_code_value: 'T011',
    option_datavalue: '通勤',
    type_type: '3',
  });
  await expect(card.locator('.tags')).toContainText('穿衣风格：法式');
});

test('several choices, texts and numbers; what could not be saved goes back', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = stranger(phone);
  db.memberTags.push({ memberId: id, typeCode: 'T11', value: '02-05' });
  const page = await phone.open('html/vip/mark', { title: '会员标签', params: { vip_id: id } });
  const colours = typeOf(page, '偏好颜色');
  phone.refuse(add, '标签繁忙', 1);
  await colours.getByText('黑白灰').click();
  await phone.expectToast('标签繁忙');
  await expect(colours.locator('.checked')).toHaveCount(0);
  await tapAgain(colours.getByText('黑白灰'));
  await phone.expectToast('更新成功');
  await phone.page('html/common/gold_award');
  await phone.back();
  await colours.getByText('亮色').click();
  await expect.poll(() => db.memberTags.filter(({ memberId }) => memberId === id).length).toBe(3);
  phone.refuse(remove, '标签繁忙', 1);
  await tapAgain(colours.getByText('亮色'));
  await phone.expectToast('标签繁忙');
  await expect(colours.locator('.checked')).toHaveText(['黑白灰', '亮色']);
  // When no answer comes, the page reads the tags anew.
  phone.lose(remove, 'answer');
  await tapAgain(colours.getByText('亮色'));
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(colours.locator('.checked')).toHaveText(['黑白灰']);

  await page.getByText('购物', { exact: true }).click();
  const budget = typeOf(page, '单次预算');
  for (const [typed, shown] of [
    ['12.5', ''],
    ['0800', '0800'],
  ]) {
    await budget.locator('.form-row').click();
    await enter(phone, '单次预算', typed!);
    if (!shown) await phone.expectToast('请输入数字');
    await expect(budget.locator('output')).toHaveText(shown!);
  }
  await page.getByText('生活').click();
  await expect(page.getByText('旧版生日')).toHaveCount(0);
  const occasion = typeOf(page, '特别的日子').locator('.form-row');
  await expect(occasion).toHaveText('02-05');
  const picker = await phone.opened('html/UI/datechoose_pop', () => occasion.click());
  await picker.getByText('确定').click();
  // A day that was saved without a year gets none.
  await expect.poll(() => phone.requests(add).at(-1)).toMatchObject({ option_code: 'T11', option_datavalue: '02-05' });
});

test('vuq: the card shows a new tag while its tags are in front', async ({ phone }) => {
  const params = { vip_id: stranger(phone).id };
  const card = await phone.open('html/vip/index', { edition: 'vuq', title: '会员详情', params });
  await card.getByText('标签', { exact: true }).click();
  const page = await phone.opened('html/vip/mark', () => card.getByText('打标签').click());
  await typeOf(page, '穿衣风格').getByText('通勤').click();
  await expect(card.getByText('通勤')).toBeAttached();
});
