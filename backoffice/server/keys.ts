/**
 * The keys that a service takes, written as a line: `vip_id depot_id? v1{ pageSize filterFields{ sortby } }`. A key with
 * "?" may be left out. Braces hold the keys of a record, of each record of a list, or of a list of `key` and `value`,
 * also where that comes as a JSON text. "*" lets in any further key.
 */
export type Keys = Map<string, { isOptional: boolean; inner?: Keys }>;

export function readKeys(line: string): Keys {
  const open: Keys[] = [new Map()];
  for (const [word, name, mark, brace] of line.matchAll(/([^\s{}?]+)(\??)(\{?)|\}/g)) {
    const inner: Keys | undefined = brace ? new Map() : undefined;
    if (word === '}') open.pop();
    else open.at(-1)?.set(name, { isOptional: mark === '?' || name === '*', inner });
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

function recordsIn(value: unknown, keys: Keys): unknown[] {
  const read = readJson(value);
  if (!Array.isArray(read)) return [read];
  const arePairs = read.length > 0 && read.every(isPair) && !keys.has('key');
  return arePairs ? [Object.fromEntries(read.map((pair) => [pair.key, pair.value]))] : read;
}

/** What is wrong with the keys of a record. */
export function faultsOfKeys(sent: unknown, keys: Keys, place = ''): string[] {
  if (!isRecord(sent)) return [`"${place.slice(0, -1)}" is no record`];
  const unknown = keys.has('*') ? [] : Object.keys(sent).filter((name) => !keys.has(name));
  return [
    ...unknown.map((name) => `unknown key "${place}${name}"`),
    ...[...keys].flatMap(([name, { isOptional, inner }]) => {
      if (!(name in sent)) return isOptional ? [] : [`missing key "${place}${name}"`];
      if (!inner || (isOptional && !sent[name])) return [];
      return recordsIn(sent[name], inner).flatMap((one) => faultsOfKeys(one, inner, `${place}${name}.`));
    }),
  ];
}

/** Values that only a slip of the code makes. */
export function faultsOfValues(sent: unknown, place: string): string[] {
  if (isRecord(sent))
    return Object.entries(sent).flatMap(([name, value]) => faultsOfValues(value, place ? `${place}.${name}` : name));
  const slip = /(?:^|[,/|="])(undefined|NaN|\[object Object])(?:$|[,/|&"])/.exec(typeof sent === 'string' ? sent : '');
  return slip ? [`"${place}" holds the text "${slip[1]}"`] : [];
}
