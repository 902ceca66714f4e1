import type { JsonRecord } from '../../device/contract';
import { $, Brel, definePage, Vek, VekApiUI } from 'core';
import { onTitleDoubleTap } from './_doubleTap';
import { isOff, isOn, isWeb } from './_params';
import { callContent } from './html/templates/_content';

/** A button at the right. A text stands for an icon's class or a label, and is then the button's value too. */
type Button = string | { val?: string; icon?: string; text?: string; isShare?: string; isClose?: string };
type Buttons = string | Button[];

interface ButtonParams {
  rightBtnIcon?: Buttons;
  /** Counts only without icons. */
  rightBtnText?: Buttons;
  showShare?: boolean;
  rightBtnColor?: string;
  fontSize?: string;
}

const { params, window: windowName } = device.page;
const shareButton: Button = { icon: 'icon-f314', isShare: '1' };

const field = (record: unknown, name: string) => Vek.getVal(record, name, '1') ?? '';
const isGiven = (buttons: unknown): buttons is Buttons => Array.isArray(buttons) || (typeof buttons === 'string' && !!buttons);
const listOf = (buttons?: Buttons): Button[] => (Array.isArray(buttons) ? [...buttons] : buttons ? buttons.split(',') : []);
const isShare = (button: Button) => String(field(button, 'isShare')) === '1';
const right = () => $('.ui-eheader [data-type="right"]');
const buttonWith = (val: string) => right().children().filter((_, element) => element.getAttribute('val') === String(val));

function draw(button: Button, kind: 'icon' | 'text'): JQuery | undefined {
  const record = typeof button === 'string' ? { [kind]: button, val: button } : button;
  const [icon, text] = [field(record, 'icon'), field(record, 'text')];
  if (!icon && !text) return undefined;
  const attributes = Object.fromEntries(['val', 'isShare', 'isClose'].map((name) => [name, String(field(record, name))]));
  const label = text && $('<span class="text">').text(text);
  const badge = $('<span class="num">');
  return $('<button type="button" tap="onRightBtn">')
    .addClass(`rig-btn rig-${icon ? 'icon' : 'text'}`)
    .attr(attributes)
    .attr('aria-label', text || (attributes.isShare === '1' ? '分享' : null))
    .append(label, icon ? $('<i>').addClass(icon).append(badge) : badge);
}

/** The list that the buttons were drawn from last, and the parameter that keeps it. */
function currentButtons(): { key: 'rightBtnIcon' | 'rightBtnText'; buttons: Button[] } {
  const key = isGiven(params.rightBtnIcon) || !isGiven(params.rightBtnText) ? 'rightBtnIcon' : 'rightBtnText';
  return { key, buttons: listOf(params[key]) };
}

/** In place of the title, the header shows a store and lets the person choose another. */
function showChooser(chooser: '.ch-depot-con' | '.ch-sale-depot-con', name?: string): void {
  $(chooser).toggleClass('dn', !name).find('.depot-name').text(name ?? '');
  $('.title-con').toggleClass('dn', $('.ch-depot-con, .ch-sale-depot-con').is(':not(.dn)'));
}

let saleDepot: JsonRecord | undefined;
/** The store of the bill, with the bill's id. */
let billDepot: JsonRecord | undefined;

/** What the header does for the window and for its content page. An edition may change it in "html/templates/header_tkw.ts". */
export const header = definePage({
  changeTitle(title: string) {
    if (title) $('.title-con [data-type="title"]').text(title);
  },

  changeSubTitle(subTitle?: string) {
    $('.title-con [data-type="sub-title"]').text(subTitle ?? '');
    $('.title-con').attr('haveSubTitle', subTitle ? '1' : '0');
  },

  setRightBtn({ rightBtnIcon, rightBtnText, showShare, rightBtnColor = '', fontSize = '' }: ButtonParams) {
    const hasIcons = isGiven(rightBtnIcon);
    if (!hasIcons && !isGiven(rightBtnText) && showShare !== true) return;
    const buttons = listOf(hasIcons ? rightBtnIcon : rightBtnText);
    if (showShare === true && !buttons.some(isShare)) buttons.push(shareButton);
    params[hasIcons ? 'rightBtnIcon' : 'rightBtnText'] = buttons;
    const drawn = buttons.flatMap((button) => draw(button, hasIcons ? 'icon' : 'text') ?? []);
    right().empty().append(drawn).attr('showShare', buttons.some(isShare) ? '1' : null);
    right().find('.text, i').css({ color: rightBtnColor, fontSize });
  },

  /** The page's own markup; its `rig-icon` and `rig-text` elements become buttons. */
  setRightBtnHtml(markup: string) {
    if (typeof markup !== 'string') return;
    // Unlike the library, the browser's own way runs no script that the markup may hold.
    right().each((_, area) => void (area.innerHTML = markup));
    right().find('.rig-icon, .rig-text').attr('tap', 'onRightBtn');
  },

  setRightBtnEmpty() {
    right().empty();
  },

  changeRightBtnNum(val: string, count: number | string) {
    const num = Vek.getFloatValue(count);
    buttonWith(val).find('.num').text(num > 99 ? '99+' : num > 0 ? num : '');
  },

  changeRightBtnText(val: string, text?: string) {
    buttonWith(val).find('.text').text(text ?? '');
  },

  onShowRightShare() {
    const { key, buttons } = currentButtons();
    if (!buttons.some(isShare)) buttons.push(shareButton);
    header.setRightBtn({ [key]: buttons });
  },

  onHideRightShare() {
    const { key, buttons } = currentButtons();
    const position = buttons.findIndex(isShare);
    if (position < 0) return;
    buttons.splice(position, 1);
    header.setRightBtn({ [key]: buttons });
  },

  async onRightBtn(_record: unknown, button: HTMLElement) {
    if (button.getAttribute('isClose') === '1') return device.windows.close();
    if (button.getAttribute('isShare') !== '1') return callContent('onRightBtnClick', { val: button.getAttribute('val') ?? '' });
    if (isWeb(params.content)) return header.doShare();
    const record = await callContent('getShareData');
    if (record) header.doShare(record);
  },

  /** Lets the person share the page through WeChat. */
  doShare(record: JsonRecord = {}) {
    const title = record.title || $('.title-con [data-type="title"]').text();
    const shared = {
      shareType: 'webpage',
      description: params.content,
      contentUrl: params.content,
      ...record,
      hideCopy: params.hideCopy,
      title: !title.trim() || title === '返回' ? '分享链接' : title,
    };
    void VekApiUI.doWxShare(shared as Parameters<typeof VekApiUI.doWxShare>[0], () => void VekApiUI.showToast('分享成功'));
  },

  setHeadChooseDepot(depot: JsonRecord) {
    if (Vek.getFloatValue(field(depot, 'department_id')) > 0) showChooser('.ch-depot-con', field(depot, 'department_name'));
  },

  async doHeadChooseDepot() {
    const depot = await Brel.chooseAllDepot();
    if (!depot) return;
    showChooser('.ch-depot-con', field(depot, 'department_name'));
    VekApiUI.sendEvent('onHeadChooseAllDepot', depot);
  },

  /** Shows which store a bill is sold by; without one, the bill's own store stands at the right. */
  setHeadChooseSaleDepot(sale: JsonRecord | false | undefined, depot: JsonRecord) {
    saleDepot = sale || undefined;
    billDepot = depot;
    showChooser('.ch-depot-con');
    showChooser('.ch-sale-depot-con', sale ? field(sale, 'department_name') : '');
    const name = !sale && field(depot, 'department_name');
    if (sale || name) right().empty();
    if (name) $('<div class="rig-text text-3" tap="onRightBtn">').append($('<span class="text-ov2">').text(name)).appendTo(right());
  },

  async doHeadchooseSaleDepot() {
    const id = field(billDepot, 'department_id');
    VekApiUI.loader.show();
    const found = await Brel.getSaleDepots(id);
    if (!Array.isArray(found) || !found.length) return void VekApiUI.showToast('查询销售店铺列表失败');
    const hasOwn = found.some((depot) => String(field(depot, 'department_id')) === String(id));
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择销售店铺',
      modalOpacity: 0.5,
      textData: hasOwn ? found : [billDepot, ...found],
      valueName: 'department_id',
      valueTextName: 'department_name',
      textDefault: field(saleDepot, 'department_id'),
    });
    const chosen = field(choice?.value, 'department_id');
    if (!chosen) return;
    VekApiUI.loader.show();
    if (!(await Brel.updateBillSaleDepot(field(billDepot, 'bill_id'), chosen, id))) return;
    header.setHeadChooseSaleDepot(choice!.value, billDepot!);
    VekApiUI.sendEvent('onSaleDepotChange', billDepot);
  },

  /** The back key and the back button: the window closes unless its parameters or its content page object. */
  async onKeyBack() {
    if (windowName === 'login' && !isOn(params.relog)) return VekApiUI.exit();
    if (isOff(params.keyBack)) return;
    if (isOff(params.keyBackCall)) return device.windows.close();
    const functions: Record<string, any> = header;
    if (Vek.callFunction(functions.onKeyBackCall) === false) return;
    if (params.keyBackEventName) VekApiUI.sendEvent(params.keyBackEventName);
    if (params.onKeyBackFString) Vek.callFunction(functions[params.onKeyBackFString]);
    if (isWeb(params.content)) return header.doHistoryBack();
    // A page that never came up can't object.
    if (functions.isContentShown?.() === false || (await callContent('onKeyBackCall')) !== false) device.windows.close();
  },

  async doHistoryBack() {
    if (!(await device.windows.frameBack('content'))) device.windows.close();
  },

  exit: () => VekApiUI.exit(),
});

onTitleDoubleTap(() => 'content');
