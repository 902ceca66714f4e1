import { listIn, type RequestResult, type ServerRecord, Vek } from 'core';
import { number, rowsOf } from '../reading';

/** Where a reply holds a list of records, as "data.list". */
function placeOfRows(value: unknown, place: string): string | undefined {
  const read = Vek.getJson(value);
  if (Array.isArray(read)) return Vek.isObject(read[0]) ? place : undefined;
  return Object.entries(read)
    .map(([name, inner]) => placeOfRows(inner, `${place}.${name}`))
    .find(Boolean);
}

/** Whether a field belongs to the wrapping of a reply and not to a row. */
const isAround = (name: string) => /^(success|msg|total|page\w+)$/i.test(name);

/** The single row of a reply: the server may send one row without a list around it. */
function onlyRow(data: unknown): ServerRecord | undefined {
  const around = Vek.getJson(data);
  const isPage = 'data' in around;
  const row = isPage ? Vek.getJson(around.data) : around;
  const isRow = Vek.isObject(row) && !Object.keys(row).every(isAround);
  // If the record itself holds rows, the page may want those. In `data` the record must be the row itself.
  return isRow && (isPage || !placeOfRows(row, '')) ? row : undefined;
}

/**
 * The rows of a reply. Undefined if the reply holds rows in an unknown place, which is reported as an error for the
 * developer.
 */
export function findRows({ data, obj }: RequestResult): ServerRecord[] | undefined {
  const found = listIn({ data, obj });
  if (found) return rowsOf(found);
  const row = onlyRow(data);
  if (row) return [row];
  const place = placeOfRows(data, 'data');
  if (!place) return [];
  reportError(new Error(`The list finds no rows in the reply, but some stand in ${place}. Say so with its option \`rows\`.`));
  return undefined;
}

/** How many rows the server has sent. The page may show fewer, because it leaves out null rows or chooses its own. */
export const countSent = ({ data, obj }: RequestResult): number => listIn({ data, obj })?.length ?? 0;

/** The number of rows on all pages; 0 when the reply doesn't tell it. */
export const findTotal = (result: RequestResult, rows: ServerRecord[]): number =>
  number(Vek.getJson(result.data), 'total') || number(result, 'total') || number(rows[0], 'querycount');
