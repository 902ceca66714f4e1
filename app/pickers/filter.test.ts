import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';
import type { Opening, TestPhone } from '../../tools/testing/phone';

/** Opens a panel as a page of the app does. The answer is awaited later, because the test has to choose first. */
async function ask(phone: TestPhone, address: string, params: object, opening: Opening = {}) {
  const opener = await phone.open('html/trial/openers', { title: '试用', ...opening });
  const answer: Promise<any> = opener.evaluate(([url, given]) => core.VekApiUI.ask({ url, params: given }), [
    address,
    params,
  ] as const);
  return { answer, panel: await phone.page(address) };
}

const group = (panel: Frame, name: string) => panel.getByRole('listbox', { name });
const chosen = (panel: Frame, name: string) => group(panel, name).locator('[aria-selected=true]');
const choose = (panel: Frame, name: string, value: string) => group(panel, name).getByText(value, { exact: true }).click();

const items = [
  {
    code: 'kind',
    name: '类型',
    multi: '1',
    items: [
      { name: '直营', value: '1' },
      { name: '加盟', value: '2' },
      { NAME: '联营', VALUE: '3' },
    ],
  },
  {
    code: 'sums',
    name: '金额',
    type: 'range',
    items: [
      { value: '0,500', ex_attr: "{vip:'1'}" },
      { name: '5000以上', value: '5000' },
      { name: '自定义', value: '-1', valueType: 'number' },
    ],
  },
  { code: 'day', name: '日期', type: 'range', items: [{ name: '自定义', value: '-1', valueType: 'date' }] },
  { code: 'plan', name: '计划', items: Array.from({ length: 2000 }, (_, at) => ({ name: `第${at}期`, value: at })) },
  { code: 'clerk_id', name: '导购', items: [{ name: '某人', value: '-1', valueType: 'clerk' }] },
];

test('filters are chosen from a table of groups, and the next panel shows them', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers', { title: '试用' });
  const open = async (selectFilters: object) => {
    // The former panel may still be fading.
    const former = phone.top.frames();
    const answer = opener.evaluate((given) => core.Brel.chooseRightSlideFilters(given), { items, selectFilters });
    return { answer, panel: await phone.page('html/main/common_right_slide_filter', former) };
  };
  const first = await open({ kind: '2,9', plan: '1500', other: 'kept' });
  await expect(chosen(first.panel, '类型')).toHaveText('加盟');
  await expect(chosen(first.panel, '计划')).toBeVisible();
  await expect(group(first.panel, '计划').getByText('第9期')).toBeHidden();
  for (const value of ['联营', '直营', '加盟']) await choose(first.panel, '类型', value);
  await choose(first.panel, '金额', '0~500');
  await choose(first.panel, '日期', '自定义');
  const dates = await phone.page('html/UI/datechoose_pop');
  await dates.getByRole('listbox', { name: '年' }).press('ArrowUp');
  await expect(dates.getByText('确定')).toBeVisible();
  await dates.getByText('确定').click();
  await choose(first.panel, '导购', '某人');
  const clerks = await phone.page('html/main/choose_clerk_list');
  const name = await clerks.locator('.row-title').first().innerText();
  await clerks.locator('.row').first().click();
  await expect(chosen(first.panel, '导购')).toContainText(name);
  await first.panel.getByText('确定').click();
  const answer = (await first.answer)!;
  const today = new Date().toLocaleDateString('sv');
  expect(answer).toMatchObject({
    kind: '1,3',
    sums_beg: '0',
    sums_end: '500',
    vip: '1',
    plan: '1500',
    other: 'kept',
    day_end: today,
  });

  const second = await open(answer);
  await expect(chosen(second.panel, '类型')).toHaveText(['直营', '联营']);
  await expect(chosen(second.panel, '日期')).toContainText(`${answer.day_beg} ~ ${today}`);
  await expect(chosen(second.panel, '导购')).toContainText(name);
  await choose(second.panel, '类型', '全部');
  await second.panel.getByText('重置').click();
  await choose(second.panel, '金额', '5000以上');
  await second.panel.getByText('确定').click();
  expect(await second.answer).toEqual({
    kind: '',
    sums_beg: '5000',
    sums_end: '',
    day_beg: '',
    day_end: '',
    plan: '',
    clerk_id: '',
  });
});

test('members are filtered by what their list leaves open, and the rest stays as it was', async ({ phone }) => {
  await phone.top.clock.setFixedTime('2025-03-05T12:00:00+08:00');
  const filters = {
    card_type_id: phone.backoffice.db.cardTypes
      .slice(0, 2)
      .map(({ id }) => id)
      .join(),
    birth_beg: '2025-03-01',
    birth_end: '2025-03-31',
    active_beg: '2024-09-06',
    active_end: '2025-03-05',
    active_if_buy: '0',
  };
  const { answer, panel } = await ask(phone, 'html/main/index_vip_filter', { filters, hide_birth: '1', show_care: '1' });
  await expect(panel.locator('.filter-title').first()).toHaveText('微信会员');
  await expect(chosen(panel, '会员等级')).toHaveCount(2);
  await expect(chosen(panel, '活跃度')).toHaveText('半年内无消费');
  await choose(panel, '维护时间', '本周');
  await choose(panel, '可用积分', '5000以上');
  await panel.getByText('确定').click();
  expect(await answer).toEqual({
    ...filters,
    isWechatVip: '',
    selfExtend: '',
    ifExtend: '',
    score_beg: '5000',
    score_end: '',
    retail_sums_beg: '',
    retail_sums_end: '',
    ifDiscount: '',
    wh_beg: '2025-03-03',
    wh_end: '2025-03-09',
  });
});

test('an own period of activity says whether members bought in it, also when a preset has the same days', async ({ phone }) => {
  await phone.top.clock.setFixedTime('2025-03-05T12:00:00+08:00');
  const first = await ask(phone, 'html/main/index_vip_filter', {});
  await expect(group(first.panel, '时间段内')).toBeHidden();
  await choose(first.panel, '活跃度', '自定义时间段');
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await expect(chosen(first.panel, '活跃度')).toContainText('2025-03-05 ~ 2025-03-05');
  await expect(chosen(first.panel, '时间段内')).toHaveText('有消费');
  await choose(first.panel, '时间段内', '无消费');
  await first.panel.getByText('确定').click();
  expect(await first.answer).toMatchObject({ active_beg: '2025-03-05', active_end: '2025-03-05', active_if_buy: '0' });

  const filters = { active_beg: '2024-12-05', active_end: '2025-03-05', active_if_buy: '0' };
  const { answer, panel } = await ask(phone, 'html/main/index_vip_filter', { filters });
  await expect(chosen(panel, '时间段内')).toHaveText('无消费');
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject(filters);
});

test('a panel shows at once, and whoever leaves it has chosen nothing', async ({ phone }) => {
  phone.answer('MiraBrelService.Vip.QueryCardTypeService', () => new Promise(() => {}));
  const filters = { card_type_id: '1' };
  const { answer, panel } = await ask(phone, 'html/main/index_vip_filter', { filters }, { user: 'office' });
  await expect(group(panel, '微信会员')).toBeVisible();
  await expect(panel.getByText('专属会员')).toBeHidden();
  await phone.back();
  expect(await answer).toBe(-1);

  const next = await ask(phone, 'html/main/index_vip_filter', { filters });
  await next.panel.getByText('确定').click();
  expect(await next.answer).toMatchObject({ card_type_id: '1', ifExtend: '' });
});

test('goods are filtered by the groups of the server, and by nothing else', async ({ phone }) => {
  const params = {
    filters: { isGift: '0', price_beg: '300', price_end: '600', styleClass: '外套' },
    hideFilter: { styleClass: '1' },
  };
  const { answer, panel } = await ask(phone, 'html/main/index_style_filter', params);
  await expect(chosen(panel, '价格')).toHaveText('300~600');
  await expect(group(panel, '大类')).toBeHidden();
  await choose(panel, '季节', '冬季');
  await panel.getByText('确定').click();
  expect(await answer).toEqual({
    isGift: '0',
    price_beg: '300',
    price_end: '600',
    stylesubClass: '',
    brandId: '',
    styleYear: '',
    styleSeason: '4',
  });

  let isBroken = true;
  phone.answer('MiraBrelService.clothing.QueryClothingFilterService', () =>
    isBroken
      ? new Response('', { status: 500 })
      : [
          {
            CODE: 'brand',
            NAME: '品牌',
            MULTI: '1',
            ITEMS: [
              { NAME: '沐禾', VALUE: 7 },
              { NAME: '织野', VALUE: 8 },
            ],
          },
        ],
  );
  const open = () => ask(phone, 'html/main/index_style_filter', { filters: { brand: '7', other: '1' } });
  const failed = await open();
  await expect(failed.panel.getByText('加载失败')).toBeVisible();
  await choose(failed.panel, '是否赠品', '是');
  await failed.panel.getByText('确定').click();
  expect(await failed.answer).toEqual({ isGift: '1', brand: '7', other: '1' });
  const again = await open();
  await expect(again.panel.getByText('加载失败')).toBeVisible();
  isBroken = false;
  await again.panel.getByText('重试').click();
  await expect(chosen(again.panel, '品牌')).toHaveText('沐禾');
  await choose(again.panel, '品牌', '织野');
  await again.panel.getByText('确定').click();
  expect(await again.answer).toEqual({ isGift: '', brand: '8' });
});

test('an own range comes back whatever its extra fields say, and the member tab’s says who bought', async ({ phone }) => {
  const own = { name: '自定义', value: '-1', valueType: 'date', ex_attr: { kind: '0' } };
  const selectFilters = { day_beg: '2020-01-01', day_end: '2020-02-01', kind: '1' };
  const first = await ask(phone, 'html/main/common_right_slide_filter', {
    items: [{ ...items[2], items: [own] }],
    selectFilters,
  });
  await expect(chosen(first.panel, '日期')).toContainText('2020-01-01 ~ 2020-02-01');
  await phone.back();
  await first.answer;

  const filters = { lastconsume_beg: '2020-01-01', lastconsume_end: '2020-02-01', isNotBuy: '0' };
  const { answer, panel } = await ask(phone, 'html/vip/vip_filter', { filters });
  await expect(chosen(panel, '时间段内')).toHaveText('无消费');
  await choose(panel, '时间段内', '有消费');
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ ...filters, isNotBuy: '1' });
});

test('who says no range of her own keeps the former choice, and one the wrong way round is turned', async ({ phone }) => {
  const { answer, panel } = await ask(phone, 'html/vip/vip_filter', {});
  await choose(panel, '累计金额', '500-1000');
  const dialog = await phone.opened('html/UI/modal_dialog_input', () => choose(panel, '累计金额', '自定义'));
  await dialog.getByText('取消').click();
  await expect.poll(() => dialog.isDetached()).toBe(true);
  await expect(chosen(panel, '累计金额')).toHaveText('500-1000');
  const next = await phone.opened('html/UI/modal_dialog_input', () => choose(panel, '累计金额', '自定义'));
  for (const [at, value] of ['5000', '100'].entries()) await next.locator('input:visible').nth(at).fill(value);
  await next.getByText('确定').click();
  await expect(chosen(panel, '累计金额')).toContainText('100 ~ 5000');
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ sellsum_beg: '100', sellsum_end: '5000' });
});

test('levels that cannot be read stand under their name, and a former choice of them can be taken back', async ({ phone }) => {
  const mend = phone.refuse('MiraBrelService.Vip.QueryCardTypeService');
  const open = () => ask(phone, 'html/vip/vip_filter', { filters: { vip_type_ids: '52' } });
  let { answer, panel } = await open();
  await expect(panel.getByText('加载失败')).toBeVisible();
  await expect(group(panel, '会员等级')).toHaveText('全部');
  await expect(chosen(panel, '会员等级')).toHaveCount(0);
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ vip_type_ids: '52' });
  ({ answer, panel } = await open());
  await choose(panel, '会员等级', '全部');
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ vip_type_ids: '' });
  ({ answer, panel } = await open());
  mend();
  await panel.getByText('重试').click();
  await expect(chosen(panel, '会员等级')).toHaveText('银卡');
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ vip_type_ids: '52' });
});
