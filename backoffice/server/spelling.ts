/** A row for services that write all field names in capital letters. */
export const inCapitals = (row: object) =>
  Object.fromEntries(Object.entries(row).map(([name, value]) => [name.toUpperCase(), value]));
