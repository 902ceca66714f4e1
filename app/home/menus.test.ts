import { expect, test } from '../../tools/testing';

declare const core: typeof import('core');

type Expected = Record<string, unknown> | null;

/** The label and the page of a menu in each edition; null in editions without this menu. */
const cases: Record<string, Record<string, Expected>> = {
  base: {
    C1CC0003: {
      itemText: '查价格',
      win_name: 'style_search_ch_price',
      win_params: { content: 'html/style/style_search', title: '查价格', type: 'ch_price' },
    },
    C1CC0070: { iconImage: '', iconClass: 'icon-ea52' },
    C1CC0103: { itemText: '陈列任务审核', menuId: 'C1CC0103', attr: { menu_id: 'C1CC0103' } },
    C1CC4008: { win_name: 'new_report_analysis', win_params: { content: 'html/check_depot/new_report_analysis' } },
    C1CC0042: null,
    constructor: null,
  },
  ruvo: { C1CC0010: { itemText: '试茶登记', win_name: 'style_fitting' }, C1CC0042: { itemText: '收货' } },
  tarvon: {
    C1CC0047: {
      itemText: '返利换红包',
      win_name: 'coupon_exchange',
      win_params: { title: '返利换红包', content: 'html/coupon/exchange' },
    },
  },
  jov: { C1CC4030: { itemText: '我的金币' } },
  wum: { C1CC0107: { win_params: { footer_name: 'shop_cart_footer', makeup: '2' } } },
  vuq: {
    C1CC0107: { win_params: { footer_name: 'presale_shop_cart_footer' } },
    C1CC2001: { itemText: '账务学习', win_params: { tab_type: 2 } },
    C1CC0030: { itemText: '会员申请', win_params: { title: '会员申请' } },
  },
  tkw: {
    C1CC0032: { iconImage: '', win_name: 'index_vip', win_params: { content: 'html/index_vip', menuType: 1 } },
    C1CC2042: { itemText: '金币秒杀', win_name: 'forum_list', iconImage: 'css/home/images_tkw/jbms.png' },
    C1CC2061: { itemText: '金币兑换', win_params: { title: '金币商城' } },
    C1CC4008: { win_name: 'new_report_analysis', iconImage: 'css/home/images_tkw/xdbb.png' },
    C1CC2052: null,
  },
};

for (const [edition, menus] of Object.entries(cases)) {
  test(`edition ${edition} has its menus`, async ({ phone }) => {
    const page = await phone.open('html/index_my_text', { edition });
    const found = await page.evaluate((codes) => codes.map((code) => core.Menu.getInfo(code) ?? null), Object.keys(menus));
    for (const [at, expected] of Object.values(menus).entries()) {
      if (expected) expect(found[at]).toMatchObject(expected);
      else expect(found[at]).toBeNull();
    }
  });
}

test('every menu has its picture and its glyph in the package, and only the common ones come without a grant', async ({
  phone,
}) => {
  for (const edition of ['base', 'wum', 'jov', 'tkw']) {
    const page = await phone.open('html/index_my_text', { edition });
    const { missing, common } = await page.evaluate(() => {
      const hasPicture = (path?: string) => !path || device.files.kind(`widget://${path}`) === 'file';
      const hasGlyph = (name = '') =>
        getComputedStyle(core.$('<i>').addClass(name).appendTo('body')[0]!, '::before').content !== 'none';
      return {
        missing: core.Menu.getList()
          .filter(({ iconImage, iconClass }) => !hasPicture(iconImage) || !hasGlyph(iconClass))
          .map(({ menuId }) => menuId),
        common: core.Menu.getCommonMenus().map(({ menuId }) => menuId),
      };
    });
    expect(missing).toEqual([]);
    expect(common).toEqual(edition === 'tkw' ? ['COMM4594'] : []);
  }
});

test('a change keeps the rest of a menu, and does not reach its copies', async ({ phone }) => {
  const page = await phone.open('html/index_my_text');
  const found = await page.evaluate(() => {
    const { Menu } = core;
    const before = Menu.getCount();
    Menu.add('C1CC0083', { itemText: '问答', win_params: { rightBtnIcon: [{ val: 'mail' }] } });
    Menu.getInfo('C1CC0083')!.win_params.title = '只是副本';
    Menu.add('C1CC9001', Menu.getInfo('C1CC9999'));
    Menu.addCommonMenu('C1CC0001', { itemText: '园地' });
    const seen = {
      changed: Menu.getInfo('C1CC0083'),
      copy: Menu.getInfo('C1CC2057'),
      added: Menu.getCount() - before,
      first: Menu.getList()[0]!.itemText,
      common: Menu.getCommonMenus(),
    };
    Menu.clear();
    return { ...seen, left: Menu.getCount() };
  });
  expect(found).toMatchObject({
    changed: {
      itemText: '问答',
      win_params: { title: '问答天地', rightBtnIcon: [{ val: 'mail', icon: 'icon-eb50' }, { val: 'insert' }] },
    },
    copy: { itemText: '问答天地', attr: { menu_id: 'C1CC2057', op: 'question_answer_list' } },
    added: 0,
    first: '园地',
    common: [],
    left: 0,
  });
});
