import { type Markup } from '../../ui/html';
import { answer } from '../../runtime/callbacks';
import { getVekGrideHtml, type GridItem } from '../../ui/widgets/grid';
import { checkStoreManager } from '../session/session';

/** What shared scripts register for all pages, as `Brel._d_`. */
export const registries: {
  /** The buttons of a goods row, for store managers and for clerks. */
  style_opbtns?: { items: GridItem[]; store: GridItem[]; clerk: GridItem[] };
  /** Those of the user as markup. A page that outlives a login empties it. */
  StyleOpBtnsHtml?: Markup | '';
  [name: string]: any;
} = {};

/** The buttons that the user has in a goods row, as tiles. A tap runs the page's `onStyleOpClick`. */
export async function getStyleOpBtns(callback?: ((markup: Markup) => unknown) | null): Promise<Markup> {
  if (!registries.StyleOpBtnsHtml || !String(registries.StyleOpBtnsHtml)) {
    const isManager = await checkStoreManager();
    const items = registries.style_opbtns?.[isManager ? 'store' : 'clerk'] ?? [];
    registries.StyleOpBtnsHtml = getVekGrideHtml({ col: 4, items, tap: 'onStyleOpClick' });
  }
  answer(callback, registries.StyleOpBtnsHtml);
  return registries.StyleOpBtnsHtml;
}
