import { Brel, definePage, getTemplateHtml, html, type Markup, mayManage, registry, userInfo, Vek, VekApi } from 'core';
import { isOff } from './care';

/** A button that a care list offers for a member. `doVipOpClick` runs what the button with this name does. */
export interface VipOpButton {
  name: string;
  icon: string;
  text: string;
}

type OnButtons = (markup: Markup, buttons: VipOpButton[]) => unknown;

const buttons: VipOpButton[] = [
  { name: 'phone', icon: 'icon-eb29', text: '打电话' },
  { name: 'sms', icon: 'icon-eb30', text: '发短信' },
  { name: 'wechat', icon: 'icon-eb34', text: '发微信' },
  { name: 'wechatmsg', icon: 'icon-f810', text: '微信模板' },
  { name: 'mark', icon: 'icon-ec35', text: '打标签' },
  { name: 'concern', icon: 'icon-ec20', text: '会员关怀' },
  { name: 'add_wh_record', icon: 'icon-ec20', text: '添加关怀记录' },
  { name: 'exclerk', icon: 'icon-ed22', text: '修改专属导购' },
];

const keptKey = '_vip_op_items_';
const perRow = 4;
const template = `<div class="vip-ops-btn vek-grid-item" name="\${name}" tap="onVipOpButton">
  <div class="vip-ops-btn-icon vek-grid-item-ico"><i class="icon-vek-grid-item \${icon}"></i></div>
  <div class="vip-ops-btn-name vek-grid-item-text \${look}">\${text}</div>
</div>`;

definePage({
  onVipOpButton: (member: unknown, button: HTMLElement) => registry.onVipOpClick(button.getAttribute('name'), member),
});

/**
 * Users who look after members get the buttons to contact them. Users who manage a store get the button that gives members to its
 * clerks.
 */
async function buttonsOf(user_id: string, isOffice: boolean): Promise<VipOpButton[]> {
  const kept: Record<string, VipOpButton[]> = VekApi.data(keptKey) ?? {};
  if (kept[user_id]) return kept[user_id];
  const canGive = isOffice || (await mayManage(user_id));
  const hasTemplates = Boolean(Brel.wx?.getAllPrivateTemplate);
  const own = buttons
    .filter(({ name }) => (name === 'exclerk' ? canGive : !isOffice) && (name !== 'wechatmsg' || hasTemplates))
    .filter((button) => registry.doCustomBeforeGetVipOpBtns?.(button.name, button) !== false);
  // If a manager's roles could not be read, the buttons aren't kept. Otherwise she would count as a clerk as long as the page
  // lives.
  if (canGive !== undefined) VekApi.data(keptKey, { ...kept, [user_id]: own });
  return own;
}

const markupOf = (shown: VipOpButton[]): Markup =>
  html`${Array.from({ length: Math.ceil(shown.length / perRow) }, (_, row) => {
    const inRow = shown.slice(row * perRow, (row + 1) * perRow);
    const tiles = getTemplateHtml(
      template,
      inRow.map((button) => ({ ...button, look: button.text.length === 6 ? 'six' : '' })),
    );
    return html`<div class="vip-ops-btns vek-grid col${perRow}${row ? ' border-top' : ''}">${tiles}</div>`;
  })}`;

/**
 * The buttons that the user has for a member, in rows of four. A tap runs the page's `onVipOpClick` with the
 * button's name and the record of the row around it.
 *
 * `filter` may refuse a button for this member, `rewrite` may answer another list. An edition
 * refuses buttons with `doCustomBeforeGetVipOpBtns`.
 */
export async function doGetVipOpBtns(
  user_id?: string | OnButtons | null,
  callback?: OnButtons | string | null,
  filter?: ((name: string, button: VipOpButton) => unknown) | null,
  rewrite?: ((buttons: VipOpButton[]) => unknown) | null,
): Promise<Markup> {
  if (typeof user_id === 'function')
    return doGetVipOpBtns(typeof callback === 'string' ? callback : '', user_id, filter, rewrite);
  const type = String(userInfo?.USERTYPE);
  if (!['0', '1', '2'].includes(type)) return html``;
  const own = structuredClone(await buttonsOf(user_id || userInfo!.USERID!, type !== '2')).filter(
    (button) => !isOff(filter?.(button.name, button)),
  );
  const rewritten = rewrite?.(own);
  const shown = Array.isArray(rewritten) ? rewritten : own;
  const markup = markupOf(shown);
  Vek.callFunction(callback, markup, shown);
  return markup;
}
