/** A row as the services spell it that write in capitals. */
export const inCapitals = (row: object) =>
  Object.fromEntries(Object.entries(row).map(([name, value]) => [name.toUpperCase(), value]));
