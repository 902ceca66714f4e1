import { registry } from './page';
import { isNumber } from './values';

const name = '[\\p{L}_$][\\p{L}\\p{N}_$]*';
const bareName = new RegExp(`^${name}$`, 'u');
const call = new RegExp(`^(${name})\\s*\\((.*)\\)$`, 'su');

/**
 * Reads what markup attributes and page parameters say: the name of a function of the page, a call of one with literal
 * arguments, or a literal. Anything else gives undefined; no text is ever run as code.
 */
export function evaluate(expression: unknown, subject?: unknown): any {
  if (typeof expression !== 'string') return undefined;
  const text = expression.trim();
  if (isNumber(text)) return Number(text);
  try {
    if (/^(true|false|null)$/.test(text)) return JSON.parse(text);
    if (bareName.test(text)) return lookUp(text);
    const [, called, args] = call.exec(text) ?? [];
    if (!called) return readLiteral(text);
    return lookUp(called)?.apply(subject, readLiteral(`[${args}]`));
  } catch (error) {
    // A text that is no expression is an ordinary answer; a fault in the function that was called is not.
    if (!(error instanceof SyntaxError)) console.error(error);
    return undefined;
  }
}

const lookUp = (key: string) => (Object.hasOwn(registry, key) ? registry[key] : undefined);

/** Literals may have bare keys and single quotes; the rest of their form is that of JSON. */
function readLiteral(text: string): unknown {
  const json = text.replace(
    /(["'])((?:\\.|(?!\1)[^\\])*)\1|([\p{L}\p{N}_$]+)(?=\s*:)/gsu,
    (_, quote, inner, key) => `"${key ?? inner.replace(/\\.|"/gs, (part: string) => escapes[part] ?? part)}"`,
  );
  return JSON.parse(json);
}

const escapes: Record<string, string> = { '"': '\\"', "\\'": "'" };
