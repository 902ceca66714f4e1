// What the server tells of a photo show, wherever one is shown.
import { rowsOf, type ServerRecord, Vek } from 'core';
import { text } from 'kit';

export const isOfficial = (show: ServerRecord): boolean => ['0', '官方'].includes(text(show, 'publishType'));

/** Where the server doesn't say it, the goods that came with the post tell. */
export function hasLinkedGoods(show: ServerRecord): boolean {
  const linked = text(show, 'isReleClo');
  return linked ? ['是', '关联商品'].includes(linked) : rowsOf(Vek.getVal(show, 'productList', '1')).length > 0;
}
