interface Index {
  positions: Map<string, number>;
  /** By these a table shows that rows came or went since it was indexed. */
  length: number;
  first: unknown;
  last: unknown;
}

const indexes = new WeakMap<object[], Index>();

/** Where each id stands. Rows that came at the end are added; after any other change all are read anew. */
function positionsIn(rows: { id: string }[]): Map<string, number> {
  const known = indexes.get(rows);
  const hasOnlyGrown = known && rows[0] === known.first && rows[known.length - 1] === known.last;
  const positions = hasOnlyGrown ? known.positions : new Map<string, number>();
  for (let at = hasOnlyGrown ? known.length : 0; at < rows.length; at++) positions.set(rows[at].id, at);
  indexes.set(rows, { positions, length: rows.length, first: rows[0], last: rows.at(-1) });
  return positions;
}

/** The row of this id, found at once also in a large table; undefined, as quickly, when there is none. */
export function byId<T extends { id: string }>(rows: T[], id: string): T | undefined {
  const row = rows[indexes.get(rows)?.positions.get(id) ?? -1];
  return row?.id === id ? row : rows[positionsIn(rows).get(id) ?? -1];
}

/** The rows behind each key, in the order in which the keys first come. */
export function groupBy<T>(rows: Iterable<T>, keyOf: (row: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const row of rows) {
    const key = keyOf(row);
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}
