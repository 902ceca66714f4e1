import { listIn, type RequestResult, type ServerRecord, Vek } from 'core';
import { number, rowsOf } from '../reading';

/** Where in a reply records stand in a list, as "data.list". */
function placeOfRows(value: unknown, place: string): string | undefined {
  const read = Vek.getJson(value);
  if (Array.isArray(read)) return Vek.isObject(read[0]) ? place : undefined;
  return Object.entries(read)
    .map(([name, inner]) => placeOfRows(inner, `${place}.${name}`))
    .find(Boolean);
}

/** What stands around rows, and is none itself. */
const isAround = (name: string) => /^(success|msg|total|page\w+)$/i.test(name);

/** The record that stands where the rows would: the server may send a single row without a list around it. */
function onlyRow(data: unknown): ServerRecord | undefined {
  const around = Vek.getJson(data);
  const isPage = 'data' in around;
  const row = isPage ? Vek.getJson(around.data) : around;
  const isRow = Vek.isObject(row) && !Object.keys(row).every(isAround);
  // Other rows in it may be those that the page wants, unless this is where rows stand.
  return isRow && (isPage || !placeOfRows(row, '')) ? row : undefined;
}

/** The rows of a reply. Undefined, with an error for the developer, when it holds some that stand in no known place. */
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

/** How many rows the server has sent. A full page may show fewer: some are null, or the page leaves them out. */
export const countSent = ({ data, obj }: RequestResult): number => listIn({ data, obj })?.length ?? 0;

/** How many rows there are on all pages; 0 when the reply doesn't say. */
export const findTotal = (result: RequestResult, rows: ServerRecord[]): number =>
  number(Vek.getJson(result.data), 'total') || number(result, 'total') || number(rows[0], 'querycount');
