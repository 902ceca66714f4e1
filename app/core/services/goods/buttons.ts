import { type Markup } from '../../ui/html';
import { answer } from '../../runtime/callbacks';
import { getVekGrideHtml, type GridItem } from '../../ui/widgets/grid';
import { mayManage } from '../session/session';

/** What shared scripts register for all pages, as `Brel._d_`. */
export const registries: {
  /** The buttons of a goods row, for store managers and for clerks. */
  style_opbtns?: { items: GridItem[]; store: GridItem[]; clerk: GridItem[] };
  /** Those of the user as markup. A page that outlives a login empties it. */
  StyleOpBtnsHtml?: Markup | '';
  [name: string]: any;
} = {};

async function drawStyleOpBtns(): Promise<Markup> {
  const isManager = await mayManage();
  const items = registries.style_opbtns?.[isManager ? 'store' : 'clerk'] ?? [];
  const markup = getVekGrideHtml({ col: 4, items, tap: 'onStyleOpClick' });
  // A manager whose roles could not be read is no clerk for as long as the page lives.
  if (isManager !== undefined) registries.StyleOpBtnsHtml = markup;
  return markup;
}

/** The buttons that the user has in a goods row, as tiles. A tap runs the page's `onStyleOpClick`. */
export async function getStyleOpBtns(callback?: ((markup: Markup) => unknown) | null): Promise<Markup> {
  const { StyleOpBtnsHtml: kept } = registries;
  const markup = kept && String(kept) ? kept : await drawStyleOpBtns();
  answer(callback, markup);
  return markup;
}
