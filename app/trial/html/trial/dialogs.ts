/*
 * Shows a list of examples for the dialogs, menus, choosers and sharing calls of VekApiUI, grouped
 * under headings. Each entry in `groups` joins a title, the name of the call and a function that
 * makes it. The page turns the entries into rows, and `run` calls the function of a row and writes
 * its answer on the page.
 */
import { $, createRows, definePage, html, VekApiUI as ui } from 'core';

type Example = [title: string, name: string, run: () => unknown];

/**
 * Opening the page with another `rows` gives longer or shorter lists of stores; 4 applies when it
 * is left out.
 */
const { rows = 4 } = device.page.params;
const stores = Array.from({ length: rows }, (_, index) => ({ value: index + 1, valueText: `第 ${index + 1} 分店` }));
const menus = [{ MENU_TEXT: '新增会员' }, { MENU_TEXT: '群发短信' }];
/**
 * Each number serves as both type and value of its period.
 */
const periods = [
  ['1', '今日'],
  ['2', '本周'],
  ['3', '本月'],
  ['4', '自定义'],
].map(([type, name]) => ({ type, value: type, name }));
const link = { title: '秋冬新品到店', description: '会员专享九折', url: 'https://shop.example/new' };
/**
 * Twenty repeats make the message long enough to try a long text in the alert.
 */
const rules = '会员积分在次年年底清零，退货时扣回已得的积分。\n'.repeat(20);

function load(): void {
  ui.loader.show('正在登录中...');
  ui.loader.hide(2000);
}

/**
 * Headings and rows appear in the order written here.
 */
const groups: Record<string, Example[]> = {
  提示: [
    ['轻提示', 'showToast', () => ui.showToast('保存成功', 1500)],
    ['加载中', 'loader', load],
    ['请求失败', 'error', () => ui.error({ success: false, msg: 'POS-BILL-12:单据已被锁定' }, { pop: true })],
  ],
  对话框: [
    ['页内确认', 'confirm', () => ui.confirm('确定删除这条记录？')],
    ['整窗确认', 'confirmPop', () => ui.confirmPop({ msg: '数据未保存，是否保存？', cancelText: '不保存', sureText: '保存' })],
    ['很长的告知', 'alertPop', () => ui.alertPop({ title: '积分规则', showHead: true, msg: rules })],
    [
      '面板',
      'popPanelPop',
      () => ui.popPanelPop({ title: '库存不足', showClosebtn: true, html: html`<b>羊绒大衣 M</b> 还差 2 件` }),
    ],
    ['退出程序', 'exit', () => ui.exit(() => false)],
  ],
  选择与输入: [
    ['列表', 'showMiddleMenu', () => ui.showMiddleMenu({ textTitle: '选择店铺', textData: stores })],
    ['左侧菜单', 'showLeftSlideMenu', () => ui.showLeftSlideMenu({ menus })],
    ['右侧菜单', 'showRightSlideMenu', () => ui.showRightSlideMenu({ menus })],
    ['下拉选择', 'showChooseMenuPop', () => ui.showChooseMenuPop({ items: stores, textName: 'valueText' })],
    ['日期类型', 'chooseDateType', () => ui.chooseDateType({ items: periods, range: '1' })],
    ['日期范围', 'showDateChoose', () => ui.showDateChoose({ range: true })],
    [
      '转轮',
      'showBottomChooseMenuPop',
      () => ui.showBottomChooseMenuPop({ title: '选择店铺', items: [{ name: 'store', items: stores }] }),
    ],
    ['输入框', 'showInputDialog', () => ui.showInputDialog({ textTitle: '备注', textHolder: '请输入备注' })],
    ['底部输入', 'showBottomInput', () => ui.showBottomInput()],
  ],
  分享与电话: [
    ['分享到微信', 'doWxShare', () => ui.doWxShare({ shareType: 'webpage', contentUrl: link.url, ...link })],
    ['只选分享方式', 'getWxShareType', () => ui.getWxShareType(undefined, link.url)],
    ['编辑后分享', 'openWxShareLinkPop', () => ui.openWxShareLinkPop(link)],
    ['打电话', 'openPhone', () => ui.openPhone('13800138000')],
  ],
};

/** An example of every way to tell or ask the user something, with the answers. */
export const page = definePage({
  ready() {
    ui.initLayout();
    for (const [heading, examples] of Object.entries(groups)) {
      // Names the parts of each tuple, because the template and `run` take them by name. The
      // function travels along in the record.
      const records = examples.map(([title, name, run]) => ({ title, name, run }));
      $('.examples').append(
        $('<div class="form-title">').text(heading),
        $('<div class="list">').append(createRows($('#row').html(), records)),
      );
    }
  },

  async run({ name, run }: { name: string; run: () => unknown }) {
    // Waiting works for calls that return a promise and for those that return a plain value or
    // nothing.
    const answer = await run();
    // JSON.stringify gives undefined for undefined, which reads 没有回答. An answer of false or null
    // is still written out as such, so a refusal can be told from no answer.
    $('.answer').text(`${name}: ${JSON.stringify(answer) ?? '没有回答'}`);
  },
});
