import $ from 'jquery';

const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** A text as markup that shows just that text. */
export const escapeHtml = (text: unknown): string => String(text ?? '').replace(/[&<>"']/g, (sign) => references[sign]);

/** Markup that the app has written itself. No reply of a server can hold one, so whatever is none is a text. */
export class Markup {
  constructor(private readonly source: string) {}

  toString(): string {
    return this.source;
  }

  toJSON(): string {
    return this.source;
  }
}

/** For core and the kit, which vouch for what they have put together or cleaned. Pages use `html`. */
export const trustedMarkup = (source: string): Markup => new Markup(source);

function written(value: unknown): string {
  if (value instanceof Markup) return value.toString();
  if (Array.isArray(value)) return value.map(written).join('');
  return value === false ? '' : escapeHtml(value);
}

/**
 * Markup in which every value is a text, unless it is markup itself. Lists are joined; null and false show nothing.
 *
 *     $('.tags').html(html`<b>${name}</b>${tags.map((tag) => html`<i class="tag">${tag}</i>`)}`);
 */
export const html = (pieces: readonly string[], ...values: unknown[]): Markup =>
  new Markup(pieces.reduce((source, piece, at) => source + written(values[at - 1]) + piece));

/** The library takes a content as it is, in a list, or from a function. */
type Given<T> = T extends readonly (infer One)[] ? One : T extends (...args: any[]) => infer One ? One : T;
type IsOpen<T> = T extends string ? ({} extends Record<T, 1> ? true : false) : false;
/** `unknown` where one of these may be any text at all, as against a literal. */
type AnyText<T> = true extends IsOpen<Given<T>> ? unknown : never;
type Content = Markup | Markup[] | JQuery.TypeOrArray<JQuery.Node | JQuery<JQuery.Node>>;

// The linter refuses a call that takes one of the deprecated forms.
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
