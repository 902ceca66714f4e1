/** The ways to visit a page: with the demo records, with empty lists, without a network, and with markup in every text. */
export const ways = ['demo', 'empty', 'lost', 'markup'] as const;
export type Way = (typeof ways)[number];

/**
 * A text that would leave an attribute with any kind of quotes, and then add elements. Wherever it succeeds there is an
 * attribute "injected".
 */
export const markup = ` " injected ' injected > <img src=injected onerror=injected() injected> <b tap=injected injected>`;

type Change = (value: unknown, key: string) => unknown;

/** Changes every value, beginning with the innermost. Many services send their rows as a JSON text, which remains one. */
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

/**
 * Whether a value is really a text. Numbers, dates and switches are sent as texts too, but if they were changed, the
 * page would show nothing.
 */
const isText = (value: unknown): value is string => typeof value === 'string' && !/^([\d\s.,:/T+%-]*|true|false)$/i.test(value);

export const marked = (reply: unknown): unknown => changed(reply, (value) => (isText(value) ? value + markup : value));

/**
 * Adds markup to a page's parameters, because these also came from the server at first. Only words are changed, as
 * addresses and keys must still work.
 */
export const withMarkedWords = <T>(given: T): T =>
  changed(given, (value) => (isText(value) && /\p{Script=Han}/u.test(value) ? value + markup : value)) as T;
