// The rows of a list as they stand on the screen, page after page.
import { $, createRows, loadImageUrl, type ServerRecord } from 'core';

/** One page of rows. */
export interface Part<T> {
  records: T[];
  /** The element around the rows, unless the list lays them out itself. */
  box?: HTMLElement;
  hasMore: boolean;
  /** The page of rows must be read anew once it is near the screen. */
  isOld?: boolean;
}

/**
 * Wraps a page of rows in one element, which the browser doesn't render while it is far from the screen: so long lists
 * scroll smoothly. A grid gets no such element, as it must lay out its rows itself. A page that is drawn anew begins
 * with its former height.
 */
function boxFor(list: HTMLElement, rows: HTMLElement[], page: number, former?: HTMLElement): HTMLElement | undefined {
  if (!rows.length || getComputedStyle(list).display !== 'block') return undefined;
  const box = document.createElement('div');
  box.style.cssText = `content-visibility: auto; contain-intrinsic-height: auto ${former?.clientHeight || 1200}px`;
  // Styles give every row but the first child a line above it. The hidden element keeps a later page's first row from
  // being the first child.
  if (page > 1) box.append(Object.assign(document.createElement('hr'), { hidden: true }));
  box.append(...rows);
  return box;
}

export function createShownRows<T extends ServerRecord>(
  list: HTMLElement,
  template: string,
  fields?: (record: T, index: number) => ServerRecord,
) {
  const parts: Part<T>[] = [];
  const shown = new Map<T, HTMLElement[]>();

  const records = () => parts.flatMap((part) => part.records);
  const nodesOf = ({ box, records: own }: Part<T>) => (box ? [box] : own.flatMap((record) => shown.get(record) ?? []));

  function rowOf(record: T, index: number): HTMLElement[] {
    const row = createRows(template, [record], fields && (() => fields(record, index)));
    shown.set(record, row);
    return row;
  }

  function remove(part: Part<T>, kept: T[] = []): void {
    const rows = new Set(kept.flatMap((record) => shown.get(record) ?? []));
    $(nodesOf(part).filter((node) => !rows.has(node))).remove();
    for (const record of part.records) if (!kept.includes(record)) shown.delete(record);
  }

  /**
   * The answered records. Where a former record is equal and its row is unfolded, the former one is kept, so that its
   * row stays as it is.
   */
  function withUnfolded(former: Part<T>, answered: T[]): T[] {
    const open = former.records.filter((record) => $(shown.get(record) ?? []).find('.slide-ico.dw').length);
    const byContent = new Map(open.map((record) => [JSON.stringify(record), record]));
    return answered.map((record) => {
      const content = JSON.stringify(record);
      const own = byContent.get(content);
      byContent.delete(content);
      return own ?? record;
    });
  }

  return {
    parts,
    records,
    nodesOf,

    /** Draws a page of rows behind the others, or in place of its former state. Rows that the user has unfolded can stay. */
    draw(page: number, answered: T[], staysUnfolded: boolean): Part<T> {
      const former = parts[page - 1];
      const found = staysUnfolded && former ? withUnfolded(former, answered) : answered;
      const before = parts.slice(0, page - 1).reduce((sum, part) => sum + part.records.length, 0);
      const rows = found.flatMap((record, at) => (record === answered[at] ? rowOf(record, before + at) : shown.get(record)!));
      const part: Part<T> = { records: found, box: boxFor(list, rows, page, former?.box), hasMore: false };
      const [next] = parts.slice(page).flatMap(nodesOf);
      if (next) $(next).before(nodesOf(part));
      else $(list).append(nodesOf(part));
      if (former) remove(former, found);
      parts[page - 1] = part;
      if (rows.length) loadImageUrl(rows);
      return part;
    },

    /** Draws a record's row anew. */
    redraw(record: T): void {
      const former = shown.get(record)!;
      const row = rowOf(record, records().indexOf(record));
      $(former).first().before(row).end().remove();
      loadImageUrl(row);
    },

    removeBehind(page: number): void {
      for (const part of parts.splice(page)) remove(part);
    },

    clear(): void {
      parts.length = 0;
      shown.clear();
      $(list).empty();
    },

    /** Keeps the rows on the screen in place while `change` alters the rows above them. */
    keepPlace(change: () => void): void {
      const seen = parts.flatMap(nodesOf).find((node) => node.getBoundingClientRect().bottom > 0);
      const top = seen?.getBoundingClientRect().top ?? 0;
      change();
      if (seen?.isConnected) window.scrollBy(0, seen.getBoundingClientRect().top - top);
    },

    /** Whether the page has moved rows, or put other elements between them. Then all rows must be drawn together. */
    isArranged(): boolean {
      const own = new Set<Element>(parts.flatMap(nodesOf));
      return $(list)
        .children()
        .not('.load-more')
        .toArray()
        .some((node) => !own.has(node));
    },
  };
}
