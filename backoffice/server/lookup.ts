const positions = new WeakMap<object[], Map<string, number>>();

/** The row with this id. An index makes this fast even in a large table. */
export function byId<T extends { id: string }>(rows: T[], id: string): T | undefined {
  let known = positions.get(rows);
  if (!known) {
    known = new Map(rows.map((row, at) => [row.id, at]));
    positions.set(rows, known);
  }
  const row = rows[known.get(id) ?? -1];
  if (row?.id === id) return row;
  // The table has changed since the index was made.
  const at = rows.findIndex((other) => other.id === id);
  if (at >= 0) known.set(id, at);
  return rows[at];
}

/** Groups rows by a key. The keys are in the order in which they first occur. */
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
