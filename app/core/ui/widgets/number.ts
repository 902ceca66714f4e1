import { Vek } from '../../runtime/Vek';
import { selectText } from './selectText';

/** The rule for a field that takes numbers. */
export interface NumberRule {
  min?: number | string;
  max?: number | string;
  /** Replaces a number that is out of bounds; 0 by default. */
  default?: number | string;
  /** The number of decimals, 2 by default, and the way of rounding: a mode of `getFloatValue`. */
  decimal?: number | string;
  decimal_type?: number | string;
}

/** Removes everything that can't belong to a number: "0012a.3.4" gives "12.34". */
function clean(text: string): string {
  const kept = text.replace(/[。．]/g, '.').replace(/[^\d.-]/g, '');
  const [whole, ...decimals] = kept.replaceAll('-', '').split('.');
  const number = decimals.length ? `${whole || 0}.${decimals.join('')}` : whole;
  return (kept.startsWith('-') ? '-' : '') + number.replace(/^0+(?=\d)/, '');
}

const isBelow = (value: number, { min }: NumberRule) => Vek.isNumber(min) && value < Number(min);
const isAbove = (value: number, { max }: NumberRule) => Vek.isNumber(max) && value > Number(max);

/** The text that a field must show after the user has typed `text`. An unfinished number stays as it is. */
export function typedNumber(text: string, rule: NumberRule = {}): string {
  const typed = clean(text);
  if (!Vek.isNumber(typed)) return typed;
  const value = Number(typed);
  const { default: otherwise = 0, decimal, decimal_type } = rule;
  // A number that is too small stays, because the user may go on typing: a 5 can become 50.
  if (isAbove(value, rule) || (value < 0 && isBelow(value, rule)))
    return String(Vek.getFloatValue(otherwise, decimal, decimal_type));
  const rounded = Vek.getFloatValue(typed, decimal, decimal_type);
  return Number(rounded) === value ? typed : String(rounded);
}

/** Reads the final text of a field: the number as a text, with a fault if it breaks the rule. */
export function readNumber(text: string, rule: NumberRule = {}): { value: string; fault?: string } {
  const value = typedNumber(text, rule).replace(/\.$/, '');
  if (!Vek.isNumber(value)) return { value, fault: '请输入数字' };
  if (isBelow(Number(value), rule)) return { value, fault: `不能小于${rule.min}` };
  if (isAbove(Number(value), rule)) return { value, fault: `不能大于${rule.max}` };
  return { value: String(rule.decimal_type) === '4' ? Vek.getFloatValue(value, rule.decimal, 4) : value };
}

/** Lets the user type only numbers into a field. */
export function bindNumber(field: HTMLInputElement, rule: NumberRule = {}): void {
  // On some phones the keyboard for numbers has no minus.
  field.inputMode = Vek.getFloatValue(rule.min) < 0 ? 'text' : 'decimal';
  field.addEventListener('focus', selectText);
  field.addEventListener('input', () => {
    const text = typedNumber(field.value, rule);
    // The text is written back only if it differs, because writing moves the cursor to the end.
    if (text !== field.value) field.value = text;
  });
}
