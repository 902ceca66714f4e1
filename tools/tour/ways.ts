/** With the demo records, with empty lists, with the network lost, and with markup in every text. */
export const ways = ['demo', 'empty', 'lost', 'markup'] as const;
export type Way = (typeof ways)[number];

/** Leaves an attribute whatever its quotes, and then brings elements. Each way in leaves an attribute "injected". */
export const markup = ` " injected ' injected > <img src=injected onerror=injected() injected> <b tap=injected injected>`;

type Change = (value: unknown, key: string) => unknown;

/** Changes every value, from the inside out. Many services send their rows as a JSON text, which stays one. */
function changed(value: unknown, change: Change, key = ''): unknown {
  if (Array.isArray(value)) {
    const items = value.map((item) => changed(item, change));
    return change(items, key);
  }
  if (value && typeof value === 'object') {
    return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, changed(member, change, name)]));
  }
  const inner = typeof value === 'string' && /^\s*[[{]/.test(value) ? parsed(value) : undefined;
  return inner ? JSON.stringify(changed(inner, change, key)) : change(value, key);
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export const emptied = (reply: unknown): unknown =>
  changed(reply, (value, key) => (Array.isArray(value) ? [] : /^total$/i.test(key) ? 0 : value));

/** Figures, days and switches are no texts, though they travel as such. A page that lost them would show nothing to mark. */
const isText = (value: unknown): value is string => typeof value === 'string' && !/^([\d\s.,:/T+%-]*|true|false)$/i.test(value);

export const marked = (reply: unknown): unknown => changed(reply, (value) => (isText(value) ? value + markup : value));

/** What a page is handed came from the server once too. There only words are marked: addresses and keys have to work. */
export const withMarkedWords = <T>(given: T): T =>
  changed(given, (value) => (isText(value) && /\p{Script=Han}/u.test(value) ? value + markup : value)) as T;
