/*
 * Builds a page of sample widgets: tabs, tiles, photos, a pager, tables and charts. `ready` lays
 * out the page and then runs the three draw methods; handlers for taps answer with toasts,
 * choices, folding or scrolling. The samples come from fixed lists and from `times`, whose counts
 * the `rows` parameter can raise. Tab clicks are recorded in `notes`, which the page exposes.
 */
import { $, Brel, definePage, getTemplateHtml, html, loadImageUrl, VekApiUI } from 'core';

/** The number of rows in the strip and the tables; a thousand shows whether the widgets stay fast. */
const { rows } = device.page.params;
const times = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, index) => make(index));

const notes: unknown[] = [];

const tiles = [
  ['拨打电话', 'icon-phone', '#0a7447'],
  ['发短信', 'icon-message', '#2355cf'],
  ['维护', 'icon-edit', '#d9730d'],
  ['关注', 'icon-star', '#c43d72'],
  ['计划', 'icon-calendar', ''],
];

/** A page with every widget. */
export const page = definePage({
  notes,
  // Keeps the plain values of a call as one entry: `note('a', {}, 2)` adds `['a', 2]`. Null is
  // dropped too, since its `typeof` is "object". It uses no `this`, so it can be handed over as a
  // bare listener.
  note(...values: unknown[]) {
    notes.push(values.filter((value) => typeof value !== 'object'));
  },

  ready() {
    VekApiUI.initLayout();
    VekApiUI.onHeaderRefresh(() => void VekApiUI.showToast('已刷新', 1000));
    VekApiUI.setTouchMove('.floating');
    page.drawTabs();
    const items = tiles.map(([itemText, iconClass, iconColor]) => ({
      itemText,
      iconClass,
      iconColor,
      attr: { type: iconClass },
    }));
    $('.grid').createVekGride({ col: 4, tap: 'openTile', items });
    $('.photoes').photoBrowser({ photoes: times(12, () => 'Style/Original/WTX100010090.svg') });
    loadImageUrl();
    $('#remark textarea').on('input', ({ target }) => void $(target).autoHeight());
    // Without `rows` there are 12 entries; `??` lets a 0 through, which leaves the pager empty.
    $('#pager > div').html(html`${times(rows ?? 12, (index) => html`<div class="vek-op">${index + 1} 期</div>`)}`);
    $('#pager').vekPage({ btnGo: { left: '#later', right: '#earlier' } });
    page.drawTables();
    page.drawCharts();
  },

  drawTabs() {
    const names = ['待完成', '已完成', '已过期', '全部会员', '本月生日会员', '沉睡会员'];
    const bar = $('#tabBar').createVekTab({
      borderBottom: true,
      tabs: names.map((name, index) => ({ name, attr: { index } })),
      onCreateTabContent: (pane, { name }) => void $(pane).text(`${name}的列表`),
    });
    // Looks up the active tab at the time of the swipe, not when the gesture is set up. Past the
    // first or last tab the selection is empty, and the trigger does nothing.
    const turn = (side: 'next' | 'prev') => () => void bar.find('.vektab.active')[side]().trigger('click');
    bar.children('.vektabcontents').myGesture({ onLeft: turn('next'), onRight: turn('prev') });
  },

  drawTables() {
    const coupons = times(rows ?? 4, (index) => ({ sent: 100 + index, used: 20 + index, rank: index + 1 }));
    $('.table-body').html(getTemplateHtml($('#coupon').html(), coupons));
    // Comes after the rows are in, so that it works on the filled table.
    $('.table-main-con').initeFixtable(true);
    // Sizes repeat after three rows: index 3 is S again, with stock 5 and sales 1594.
    VekApiUI.getSumTableHtml({
      el: '.sum-table',
      cols: [
        { code: 'size', colText: '尺码' },
        { code: 'stock', colText: '库存' },
        { code: 'sales', colText: '销售额' },
      ],
      datas: times(rows ?? 3, (index) => ({ SIZE: 'SML'[index % 3], STOCK: index + 2, SALES: 398.5 * (index + 1) })),
    });
  },

  drawCharts() {
    const days = ['周一', '周二', '周三', '周四', '周五'];
    void VekApiUI.createEchartObj('week', '#chart', {
      title: { text: '本周销售' },
      tooltip: { trigger: 'axis' },
      legend: { right: 0 },
      xAxis: { data: days },
      yAxis: {},
      series: [
        { name: '本店', type: 'line', smooth: true, areaStyle: { opacity: 0.1 }, data: [5, 20, 36, 10, 28] },
        { name: '区域', type: 'bar', data: [8, 15, 30, 14, 22] },
      ],
    });
    // The slices get the values 3 to 7, from Monday to Friday.
    void VekApiUI.createEchartObj('pie', '#pie', {
      tooltip: {},
      series: [{ type: 'pie', radius: ['40%', '65%'], data: days.map((name, at) => ({ name, value: at + 3 })) }],
    });
  },

  openTile: (_record: unknown, tile: HTMLElement) => VekApiUI.showToast(tile.innerText.trim(), 1000),
  askBirthday: () => $('#birthday').showDateChoose(),
  fold: () => $('#remark')[$('#remark').is(':visible') ? 'slideUp' : 'slideDown'](200),
  toEnd: () => VekApiUI.scrollToBottom(),

  async askRegion() {
    const choice = await $('#region').showAddressSelect();
    // Without a choice the old text stays.
    if (choice) $('#region').text(choice.address);
  },
});
Brel.on('CommonTabClick', page.note);
