import type { JsonRecord } from '../../../device/contract';
import { $, definePage, Vek, VekApiUI } from 'core';
import { isWeb } from '../_params';
import { badgeText } from '../_window';
import { callContent } from '../html/templates/_content';

/** A button at the right of the header. A text is an icon's class or a label, and also the button's value. */
type Button = string | { val?: string; icon?: string; text?: string; isShare?: string; isClose?: string };
type Buttons = string | Button[];

interface ButtonParams {
  rightBtnIcon?: Buttons;
  /** Used only if there are no icons. */
  rightBtnText?: Buttons;
  showShare?: boolean;
  rightBtnColor?: string;
  fontSize?: string;
}

const { params } = device.page;
const shareButton: Button = { icon: 'icon-f314', isShare: '1' };

export const field = (record: unknown, name: string) => Vek.getVal(record, name, '1') ?? '';
export const right = () => $('.ui-eheader [data-type="right"]');

const isGiven = (given: unknown): given is Buttons => Array.isArray(given) || (typeof given === 'string' && !!given);
const listOf = (given?: Buttons): Button[] => (Array.isArray(given) ? given : given ? given.split(',') : []);
const isShare = (button: Button) => String(field(button, 'isShare')) === '1';
const withShare = (list: Button[]) => (list.some(isShare) ? list : [...list, shareButton]);
const buttonWith = (val?: string) =>
  right()
    .find('[val]')
    .filter((_, element) => element.getAttribute('val') === String(val ?? ''));

function draw(button: Button, kind: 'icon' | 'text'): JQuery | undefined {
  const record = typeof button === 'string' ? { [kind]: button, val: button } : button;
  const [icon, text] = [field(record, 'icon'), field(record, 'text')];
  if (!icon && !text) return undefined;
  const attributes = Object.fromEntries(['val', 'isShare', 'isClose'].map((name) => [name, String(field(record, name))]));
  const label = text ? $('<span class="text">').text(text) : $();
  const badge = $('<span class="num">');
  return $('<button type="button" tap="onRightBtn">')
    .addClass(`rig-btn rig-${icon ? 'icon' : 'text'}`)
    .attr(attributes)
    .attr('aria-label', text || (attributes.isShare === '1' ? '分享' : null))
    .append(label, icon ? $('<i>').addClass(icon).append(badge) : badge);
}

/** The current buttons and their look. */
let shown = { list: [] as Button[], kind: 'icon' as 'icon' | 'text', look: { color: '', fontSize: '' } };

function show(changes: Partial<typeof shown>): void {
  shown = { ...shown, ...changes };
  const { list, kind, look } = shown;
  right()
    .empty()
    .append(list.flatMap((button) => draw(button, kind) ?? []))
    .attr('showShare', list.some(isShare) ? '1' : null);
  right().find('.text, i').css(look);
}

/** The buttons at the right of the header. The window's parameters define them, and its content page can change them. */
export const buttons = definePage({
  setRightBtn({ rightBtnIcon, rightBtnText, showShare, rightBtnColor: color = '', fontSize = '' }: ButtonParams) {
    const hasIcons = isGiven(rightBtnIcon);
    if (!hasIcons && !isGiven(rightBtnText) && showShare !== true) return;
    const list = listOf(hasIcons ? rightBtnIcon : rightBtnText);
    show({ list: showShare === true ? withShare(list) : list, kind: hasIcons ? 'icon' : 'text', look: { color, fontSize } });
  },

  /** Shows markup of the content page. Its elements of the classes `rig-icon` and `rig-text` become buttons. */
  setRightBtnHtml(markup: string) {
    if (typeof markup !== 'string') return;
    // Unlike the library's own function, `innerHTML` doesn't run scripts in the markup.
    // trusted: it comes from the content page, whose markup has become a text on its way here
    right().each((_, area) => void (area.innerHTML = markup));
    right().find('.rig-icon, .rig-text').attr('tap', 'onRightBtn');
  },

  setRightBtnEmpty() {
    right().empty();
  },

  changeRightBtnNum(val: string, count: number | string) {
    buttonWith(val).find('.num').text(badgeText(count));
  },

  changeRightBtnText(val: string, text?: string) {
    buttonWith(val)
      .find('.text')
      .text(text ?? '');
  },

  onShowRightShare: () => show({ list: withShare(shown.list) }),

  onHideRightShare() {
    if (shown.list.some(isShare)) show({ list: shown.list.filter((button) => !isShare(button)) });
  },

  async onRightBtn(_record: unknown, button: HTMLElement) {
    if (button.getAttribute('isClose') === '1') return device.windows.close();
    if (button.getAttribute('isShare') !== '1') return callContent('onRightBtnClick', { val: button.getAttribute('val') ?? '' });
    if (isWeb(params.content)) return buttons.doShare();
    const record = await callContent('getShareData');
    if (record) buttons.doShare(record);
  },

  /** Lets the user share the page through WeChat. */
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
});
