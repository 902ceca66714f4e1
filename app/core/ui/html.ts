import $ from 'jquery';

const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** Escapes a text, so that as markup it shows exactly this text. */
export const escapeHtml = (text: unknown): string => String(text ?? '').replace(/[&<>"']/g, (sign) => references[sign]);

/**
 * Markup that the app itself has written. The server's replies can't contain instances of this class, so every other
 * value is treated as a text.
 */
export class Markup {
  constructor(private readonly source: string) {}

  toString(): string {
    return this.source;
  }

  toJSON(): string {
    return this.source;
  }
}

/** Only for core and the kit, which have made the markup from safe parts or have cleaned it. Pages use `html`. */
export const trustedMarkup = (source: string): Markup => new Markup(source);

function written(value: unknown): string {
  if (value instanceof Markup) return value.toString();
  if (Array.isArray(value)) return value.map(written).join('');
  return value === false ? '' : escapeHtml(value);
}

/** Makes markup in which every value is shown as a text, unless it is `Markup`. Lists are joined; null and false show nothing. */
export const html = (pieces: readonly string[], ...values: unknown[]): Markup =>
  new Markup(pieces.reduce((source, piece, at) => source + written(values[at - 1]) + piece));

/** The type of a content that may be given directly, in a list, or by a function. */
type Given<T> = T extends readonly (infer One)[] ? One : T extends (...args: any[]) => infer One ? One : T;
type IsOpen<T> = T extends string ? ({} extends Record<T, 1> ? true : false) : false;
/** `unknown` if one of these types may be any text, not only a literal. */
type AnyText<T> = true extends IsOpen<Given<T>> ? unknown : never;
type Content = Markup | Markup[] | JQuery.TypeOrArray<JQuery.Node | JQuery<JQuery.Node>>;

// The linter reports calls of the deprecated forms.
declare global {
  interface JQuery<TElement = HTMLElement> {
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    html<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    html(markup: Markup | Markup[]): this;
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    append<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    append(...contents: Content[]): this;
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    prepend<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    prepend(...contents: Content[]): this;
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    before<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    before(...contents: Content[]): this;
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    after<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    after(...contents: Content[]): this;
    /** @deprecated A text would become markup. Use .text(…) or the tag html`…`. */
    replaceWith<const T extends unknown[]>(...contents: T & AnyText<T[number]>): this;
    replaceWith(markup: Markup): this;
  }
}

const isMarkup = (content: unknown) => (Array.isArray(content) ? content[0] : content) instanceof Markup;

for (const name of ['html', 'append', 'prepend', 'before', 'after', 'replaceWith'] as const) {
  const insert = $.fn[name] as (...contents: unknown[]) => any;
  $.fn[name] = function (this: JQuery, ...contents: unknown[]) {
    return insert.apply(
      this,
      contents.map((one) => (isMarkup(one) ? written(one) : one)),
    );
  };
}
