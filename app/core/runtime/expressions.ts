import { registry } from './page';
import { isNumber } from './values';

const name = '[\\p{L}_$][\\p{L}\\p{N}_$]*';
const bareName = new RegExp(`^${name}$`, 'u');
const call = new RegExp(`^(${name})\\s*\\((.*)\\)$`, 'su');

/**
 * Evaluates the text of a markup attribute or page parameter: the name of a function of the page, a call of one with
 * literal arguments, or a literal. Anything else gives undefined; no text is ever run as code.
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
    // A text that is no expression is a normal case and not reported. An error in the called function is reported.
    if (!(error instanceof SyntaxError)) console.error(error);
    return undefined;
  }
}

const lookUp = (key: string) => (Object.hasOwn(registry, key) ? registry[key] : undefined);

/** Reads a literal, which is JSON except that keys may be bare and quotes single. */
function readLiteral(text: string): unknown {
  const json = text.replace(
    /(["'])((?:\\.|(?!\1)[^\\])*)\1|([\p{L}\p{N}_$]+)(?=\s*:)/gsu,
    (_, quote, inner, key) => `"${key ?? inner.replace(/\\.|"/gs, (part: string) => escapes[part] ?? part)}"`,
  );
  return JSON.parse(json);
}

const escapes: Record<string, string> = { '"': '\\"', "\\'": "'" };
