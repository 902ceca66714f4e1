import { html, type Markup, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';

/** The remarks that were added to a care record later, each on a line with its number. */
export const remarkLines = (remarks: unknown): Markup =>
  html`${rowsOf(remarks).map((remark, at) => {
    const number = String(at + 1).padStart(2, '0');
    return html`<div class="row-text text-2">【备注${number}】${text(remark, 'wh_remark')}</div>`;
  })}`;

/** Lets the user add a remark to a listed care record. The page hears `RefreshVipConcernRemark` once it is saved. */
export async function onAddWhRemark(record: ServerRecord): Promise<void> {
  const saved = await VekApiUI.ask({
    url: 'base',
    name: 'vipConcernRemark',
    inWindow: true,
    eventName: 'onvipConcernRemarkEdit',
    params: {
      title: '添加备注',
      content: 'html/vip/concern/edit_remark',
      footer_file: 'html/templates/foot_confirm_btn',
      record: { ...record, clerk_name: text(record, 'clerk_name', 'user_name') },
    },
  });
  if (saved !== undefined) VekApi.fire('RefreshVipConcernRemark');
}
