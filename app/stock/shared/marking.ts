import { definePage, html, isStoreUser, type ServerRecord, VekApiUI } from 'core';

definePage({
  markGoods(_record: ServerRecord, button: HTMLElement) {
    const params = { stycolver_id: button.getAttribute('goods'), op_type: button.getAttribute('val') };
    VekApiUI.openPopover('html/sku/mark', 'sku_mark', params, 0, 0, 'auto', 'auto');
  },
});

const markup = (goods: string) => html`
  <div class="btns marking">
    <button type="button" class="btn small" tap="markGoods" val="1" goods="${goods}">批量补货</button>
    <button type="button" class="btn small" tap="markGoods" val="2" goods="${goods}">批量退货</button>
  </div>`;

/** Offers, below a table of sizes, to mark goods that the store wants more of, or gives back. Only stores can do that. */
export function offerMarking(table: JQuery, goods: string): void {
  const panel = table.parent();
  if (isStoreUser() && !panel.children('.marking').length) panel.append(markup(goods));
}
