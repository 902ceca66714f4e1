import { type Markup } from '../../ui/html';
import { answer } from '../../runtime/callbacks';
import { getVekGrideHtml, type GridItem } from '../../ui/widgets/grid';
import { mayManage } from '../session/roles';

/** Lists that shared scripts register for all pages, as `Brel._d_`. */
export const registries: {
  /** The buttons of a goods row, for store managers and for clerks. */
  style_opbtns?: { items: GridItem[]; store: GridItem[]; clerk: GridItem[] };
  /** The current user's buttons as markup. A page that stays open after a new login must empty this field. */
  StyleOpBtnsHtml?: Markup | '';
  [name: string]: any;
} = {};

async function drawStyleOpBtns(): Promise<Markup> {
  const isManager = await mayManage();
  const items = registries.style_opbtns?.[isManager ? 'store' : 'clerk'] ?? [];
  const markup = getVekGrideHtml({ col: 4, items, tap: 'onStyleOpClick' });
  // If the roles could not be read, the buttons aren't kept: a manager would otherwise see the clerk's buttons until
  // the page closes.
  if (isManager !== undefined) registries.StyleOpBtnsHtml = markup;
  return markup;
}

/** The user's buttons in a row of goods, as tiles. A tap on one calls the page's `onStyleOpClick`. */
export async function getStyleOpBtns(callback?: ((markup: Markup) => unknown) | null): Promise<Markup> {
  const { StyleOpBtnsHtml: kept } = registries;
  const markup = kept && String(kept) ? kept : await drawStyleOpBtns();
  answer(callback, markup);
  return markup;
}
