// A style colour in a list, which opens into its buttons and its stock by size. The page's style sheet imports
// `goodsRow.css`, its list has `fields: goodsFields`, and its template is built like this; what is not wanted is left out:
//
//     <div class="style-list-item slide_par" follow="${follow}">
//       <div class="row" tap="togglePanel">… <i class="icon-heart-on followed"></i> ${cb:notices} … <i class="slide-ico"></i></div>
//       <div class="vek-slide-con"><div class="vek-grid col4"></div><div class="stocks"></div></div>
//     </div>
import {
  $,
  getStyleOpBtns,
  html,
  onSlideIcoClick,
  type ServerRecord,
  tellFailure,
  toStyleDetail,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, number, request, text } from 'kit';
import type { SalesPeriod } from './salesPeriod';
import { showStock } from './stockTable';

const rowOf = (inner: Element) => $(inner).closest('.style-list-item');

/** The ids by which other pages know the style colour of a row. */
export const idsOf = (goods: ServerRecord) => ({
  stycolver_id: text(goods, 'stycolver_id'),
  style_id: text(goods, 'style_id'),
  color_id: text(goods, 'color_id'),
  stylever_id: text(goods, 'stylever_id'),
});

export function openDetail(goods: ServerRecord): void {
  const { stycolver_id, style_id, stylever_id, color_id } = idsOf(goods);
  toStyleDetail(null, stycolver_id, style_id, stylever_id, color_id);
}

export function goodsFields(goods: ServerRecord): ServerRecord {
  const notices = Vek.getVal(goods, 'STYLE_NOTICES', '1');
  return {
    follow: number(goods, 'USER_CONCERN') === 1 ? '1' : '0',
    notices: html`${(Array.isArray(notices) ? notices : []).map((one) => html`<i class="tag notice">${one}</i>`)}`,
  };
}

/** Rows whose stock is on its way. If the clerk closes and opens such a row, nothing is asked for again. */
const loading = new WeakSet<Element>();

/**
 * Opens or closes the panel of the row that was tapped. `getPeriod` is called only when the table has to be fetched. When it
 * can't tell the period there is no table, and the next opening tries again.
 */
export async function togglePanel(
  goods: ServerRecord,
  tapped: HTMLElement,
  getPeriod?: () => SalesPeriod | Promise<SalesPeriod | undefined>,
): Promise<void> {
  const row = rowOf(tapped);
  await onSlideIcoClick(row);
  if (!row.find('.slide-ico').hasClass('dw')) return;
  const grid = row.find('.vek-grid:empty');
  if (grid.length) void getStyleOpBtns().then((buttons) => grid.html(buttons));
  if (row.attr('_stock') === '1' || loading.has(row[0])) return;
  loading.add(row[0]);
  const period = getPeriod ? await getPeriod() : {};
  if (period) await showStock(row, text(goods, 'stycolver_id'), period);
  loading.delete(row[0]);
}

/** Follows the style colour of the row that holds this button, or stops following it. */
export async function toggleFollowing(goods: ServerRecord, button: HTMLElement): Promise<void> {
  const row = rowOf(button);
  const isFollowed = row.attr('follow') === '1';
  const { style_id, color_id } = idsOf(goods);
  const action = isFollowed ? '取消关注' : '关注';
  const params = { style_id, user_id: VekApi.getLoginUser().USERID, color_id, data_state: isFollowed ? '-1' : '0' };
  const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_ClothingConcern';
  // After a lost answer `save` would read the list anew, and this row would close. Following twice does no harm.
  const result = await covered(request((sent) => VekApi.invoke(service, sent, null, false), params));
  if (!result.success) return tellFailure(result, `${action}失败`);
  void VekApiUI.showToast(`${action}成功`);
  row.add(button).attr('follow', isFollowed ? '0' : '1');
}

/**
 * A tap on a figure of the stock table, named there by `tap="onAreaStock"`: shows where else this size is. The tap comes
 * with the size's record, and the row around the table has that of the goods.
 */
export function onAreaStock(size: ServerRecord, cell: HTMLElement): void {
  const clothing_id = text(size, 'clothing_id');
  if (!clothing_id || !Vek.getFloatValue($(cell).text())) return;
  const goods: ServerRecord = $.data(rowOf(cell)[0], 'record');
  const params = {
    depot_id: VekApi.getLoginUser().DEPARTID,
    clothing_id,
    stycolver_id: text(goods, 'stycolver_id'),
    style_name: text(goods, 'style_name'),
    color_name: text(goods, 'color_name'),
    size_name: text(size, 'size_name'),
  };
  VekApiUI.openPopover('html/style/sku_area_stock', 'sku_area_stock', params, 0, 0, 'auto', 'auto');
}
