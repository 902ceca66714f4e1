import $ from 'jquery';
import { VekApi } from '../../runtime/VekApi';
import { readNumber, typedNumber, type NumberRule } from '../../ui/widgets/number';

type Target = string | Element | JQuery;

/** The report table that is this element, is inside it, or surrounds it. */
function tableOf(el: Target): JQuery {
  const table = '.common-list.fix-list';
  const element = $(el as Element).first() as JQuery;
  const inside = element.find(table).first();
  return element.is(table) || !inside.length ? element.closest(table) : inside;
}

/** Gives the columns the widths in the `width` attributes of their heads. The left column takes the remaining space. */
export function setLeftColdWidth(el: Target): void {
  const table = tableOf(el);
  const heads = table.find('.common-list-header .common-list-item').first().children('.common-list-item-col');
  heads.not('.left-col').each((_, head) => {
    const width = VekApi.getFloatValue($(head).attr('width'));
    const place = heads.index(head) + 1;
    if (width > 0) table.find(`.common-list-item > .common-list-item-col:nth-child(${place})`).css({ width, maxWidth: width });
  });
}

/** Keeps the head of a report table in view while the page scrolls. Call this after adding rows. */
export function doScrollFixTable(el: Target): void {
  setLeftColdWidth(el);
  tableOf(el).find('.common-list-header').css({ position: 'sticky', top: 0 });
}

const rules = ['default', 'min', 'max', 'decimal', 'decimal_type'] as const;

/**
 * Makes sure that an input holds a number. `op` has the input in `el`, and the rule. A number above `max` is replaced
 * by `default` at once. A number below `min` is replaced only when the user leaves the input, because a 5 may still
 * become 50.
 */
export function checkInputNumber(val: unknown, op: (NumberRule & { el: Target }) | string): void {
  if (typeof val !== 'string') return;
  const options = VekApi.getJson(op);
  const input = $(options.el).first() as JQuery<HTMLInputElement>;
  const rule: NumberRule = Object.fromEntries(rules.map((name) => [name, VekApi.getVal(options, name, '1')]));
  const write = (text: string) => {
    if (!input.length || input.val() === text) return;
    input.val(text);
    input[0]!.dispatchEvent(new Event('input', { bubbles: true }));
  };
  write(typedNumber(val, rule));
  input.off('change.number').one('change.number', () => {
    const text = String(input.val());
    if (text && readNumber(text, rule).fault) write(String(VekApi.getFloatValue(rule.default, rule.decimal, rule.decimal_type)));
  });
}
