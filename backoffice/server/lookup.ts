const positions = new WeakMap<object[], Map<string, number>>();

/** The row of this id, found at once also in a large table. */
export function byId<T extends { id: string }>(rows: T[], id: string): T | undefined {
  let known = positions.get(rows);
  if (!known) {
    known = new Map(rows.map((row, at) => [row.id, at]));
    positions.set(rows, known);
  }
  const row = rows[known.get(id) ?? -1];
  if (row?.id === id) return row;
  // The table has changed since it was indexed.
  const at = rows.findIndex((other) => other.id === id);
  if (at >= 0) known.set(id, at);
  return rows[at];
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
