import { $, Brel, definePage, loadImageUrl, VekApiUI } from 'core';

const notes: unknown[] = [];

export const page = definePage({
  notes,
  note(...values: unknown[]) {
    notes.push(values.filter((value) => typeof value !== 'object'));
  },
  ready() {
    VekApiUI.initLayout();
    $('#tabBar').createVekTab({
      borderBottom: true,
      tabs: ['待完成', '已完成', '已过期', '全部会员', '本月生日会员', '沉睡会员'].map((name, index) => ({ name, attr: { index } })),
      onCreateTabContent: (pane, { name }) => void $(pane).text(`${name}的列表`),
    });
    const tiles = [['拨打电话', 'icon-phone', '#0a7447'], ['发短信', 'icon-message', '#2355cf'], ['维护', 'icon-edit', '#d9730d'], ['关注', 'icon-star', '#c43d72'], ['计划', 'icon-calendar', '']];
    $('.grid').createVekGride({ col: 4, tap: 'note', items: tiles.map(([itemText, iconClass, iconColor]) => ({ itemText, iconClass, iconColor, attr: { type: iconClass } })) });
    $('.photoes').photoBrowser({ photoes: Array.from({ length: 12 }, () => 'Style/Original/WTX100010090.svg') });
    loadImageUrl();
    $('#birthday').on('click', () => void $('#birthday').showDateChoose({ type: 'date' }));
    const cells = (row: number) => ['天河城店', '满减券', 100 + row, 20 + row, '18%', '¥286,400', '¥782', row + 1]
      .map((text, at) => `<div class="${at < 2 ? 'fixed-cell-left' : at === 7 ? 'fixed-cell-right' : ''}">${text}</div>`).join('');
    $('.table-body').html(Array.from({ length: 4 }, (_, row) => `<div class="table-row">${cells(row)}</div>`).join(''));
    $('.table-main-con').initeFixtable();
    $('#pager > div').html(Array.from({ length: 9 }, (_, index) => `<div class="vek-op" style="flex:none;width:90px">${index + 1} 月</div>`).join(''));
    $('#pager').vekPage();
    VekApiUI.getSumTableHtml({
      el: '.sum-table', cols: [{ code: 'size', colText: '尺码' }, { code: 'stock', colText: '库存' }, { code: 'sales', colText: '销售额' }],
      datas: [{ SIZE: 'S', STOCK: 2, SALES: 1.234 }, { SIZE: 'M', STOCK: 5, SALES: '2.346' }],
    });
    const days = ['周一', '周二', '周三', '周四', '周五'];
    void VekApiUI.createEchartObj('week', '#chart', {
      title: { text: '本周销售' }, tooltip: { trigger: 'axis' }, legend: { right: 0 }, xAxis: { data: days }, yAxis: {},
      series: [{ name: '本店', type: 'line', smooth: true, areaStyle: { opacity: 0.1 }, data: [5, 20, 36, 10, 28] }, { name: '区域', type: 'bar', data: [8, 15, 30, 14, 22] }],
    });
    void VekApiUI.createEchartObj('pie', '#pie', {
      tooltip: {}, series: [{ type: 'pie', radius: ['40%', '65%'], data: days.map((name, at) => ({ name, value: at + 3 })) }],
    });
  },
  async askRegion() {
    const choice = await $('#region').showAddressSelect();
    if (choice) $('#region').text(choice.address);
  },
});
Brel.on('CommonTabClick', page.note);
