/**
 * The keys that a service takes, written as a line: `vip_id depot_id? v1{ pageSize filterFields{ sortby } }`. A key with "?" may
 * be missing. Braces contain the keys of a record, of each record in a list, or of a list of `key` and `value`; all of these may
 * also be sent as JSON texts. Every other key has a plain value. `ids[]` has a list of plain values, and `action=createQrCode`
 * takes only this value. "*" allows any further keys.
 */
export type Keys = Map<string, { isOptional: boolean; isList: boolean; fixed?: string; inner?: Keys }>;

export function readKeys(line: string): Keys {
  const open: Keys[] = [new Map()];
  for (const [word, name, list, fixed, mark, brace] of line.matchAll(/([^\s{}?=[]+)(\[])?(?:=([^\s{}?]+))?(\??)(\{?)|\}/g)) {
    const inner: Keys | undefined = brace ? new Map() : undefined;
    if (word === '}') open.pop();
    else open.at(-1)?.set(name, { isOptional: mark === '?' || name === '*', isList: Boolean(list), fixed, inner });
    if (inner) open.push(inner);
  }
  if (open.length !== 1) throw new Error(`The braces don't pair in "${line}"`);
  return open[0];
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;
const isPair = (value: unknown) => isRecord(value) && 'key' in value;

export function readJson(value: unknown): any {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return undefined;
  }
}

/** A list of plain values. It may be sent as a list, as a JSON text, or as a text with commas. */
export const readList = (value: unknown): string[] =>
  (Array.isArray(value)
    ? value.map(String)
    : String(value ?? '')
        .replace(/^\[|]$|"/g, '')
        .split(',')
  )
    .map((part) => part.trim())
    .filter(Boolean);

/**
 * In every service these keys have a list of `key` and `value`. An empty list has none of its keys; a single record is a fault.
 */
const pairLists = ['filterFields', 'inFields'];

function recordsIn(name: string, value: unknown, keys: Keys): unknown[] {
  const read = readJson(value);
  if (!Array.isArray(read)) return [read];
  const arePairs = (read.length > 0 || pairLists.includes(name)) && read.every(isPair) && !keys.has('key');
  return arePairs ? [Object.fromEntries(read.map((pair) => [pair.key, pair.value]))] : read;
}

/** The faults in the keys of a record, as texts. */
export function faultsOfKeys(sent: unknown, keys: Keys, place = ''): string[] {
  if (!isRecord(sent)) return [`"${place.slice(0, -1)}" is no record`];
  const unknown = keys.has('*') ? [] : Object.keys(sent).filter((name) => !keys.has(name));
  return [
    ...unknown.map((name) => `unknown key "${place}${name}"`),
    ...[...keys].flatMap(([name, { isOptional, isList, fixed, inner }]) => {
      if (!(name in sent)) return isOptional ? [] : [`missing key "${place}${name}"`];
      const value = sent[name];
      if (isOptional && !value) return [];
      if ((isList || pairLists.includes(name)) && !Array.isArray(readJson(value))) return [`"${place}${name}" is no list`];
      if (inner) return recordsIn(name, value, inner).flatMap((one) => faultsOfKeys(one, inner, `${place}${name}.`));
      if (!isList && isRecord(value)) return [`"${place}${name}" is no plain value`];
      return fixed && String(value) !== fixed ? [`"${place}${name}" is not "${fixed}"`] : [];
    }),
  ];
}

/** Finds "undefined", "NaN" and the like, except as words of a sentence. In a JSON text "null" is a value, and no fault. */
const slips = /(?<![A-Za-z] ?)(?:undefined|NaN|Invalid Date|\[object Object]|(?<=^|^[\w,/-]*[,/])null)(?! ?[A-Za-z])/;

/** The faults in the values: texts that can only come from a mistake in the code. */
export function faultsOfValues(sent: unknown, place: string): string[] {
  if (isRecord(sent))
    return Object.entries(sent).flatMap(([name, value]) => faultsOfValues(value, place ? `${place}.${name}` : name));
  const slip = slips.exec(typeof sent === 'string' ? sent : '');
  return slip ? [`"${place}" holds the text "${slip[0]}"`] : [];
}
