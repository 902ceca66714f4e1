import { Vek } from '../../runtime/Vek';

/** What a field for numbers takes. */
export interface NumberRule {
  min?: number | string;
  max?: number | string;
  /** Takes the place of a number out of bounds; 0 unless given. */
  default?: number | string;
  /** How many decimals, 2 unless given, and how they are rounded: the modes of `getFloatValue`. */
  decimal?: number | string;
  decimal_type?: number | string;
}

/** Digits with one point and a minus in front: "0012a.3.4" gives "12.34". */
function clean(text: string): string {
  const kept = text.replace(/[。．]/g, '.').replace(/[^\d.-]/g, '');
  const [whole, ...decimals] = kept.replaceAll('-', '').split('.');
  const number = decimals.length ? `${whole || 0}.${decimals.join('')}` : whole;
  return (kept.startsWith('-') ? '-' : '') + number.replace(/^0+(?=\d)/, '');
}

const isBelow = (value: number, { min }: NumberRule) => Vek.isNumber(min) && value < Number(min);
const isAbove = (value: number, { max }: NumberRule) => Vek.isNumber(max) && value > Number(max);

/** What a field has to show when this was typed into it. What may still become a number stays as it is. */
export function typedNumber(text: string, rule: NumberRule = {}): string {
  const typed = clean(text);
  if (!Vek.isNumber(typed)) return typed;
  const value = Number(typed);
  const { default: otherwise = 0, decimal, decimal_type } = rule;
  // A number that is too small may be on its way: the 5 of 50.
  if (isAbove(value, rule) || (value < 0 && isBelow(value, rule)))
    return String(Vek.getFloatValue(otherwise, decimal, decimal_type));
  const rounded = Vek.getFloatValue(typed, decimal, decimal_type);
  return Number(rounded) === value ? typed : String(rounded);
}

/** Reads a field that is to be answered: the number as a text, or what is wrong with it. */
export function readNumber(text: string, rule: NumberRule = {}): { value: string; fault?: string } {
  const value = typedNumber(text, rule).replace(/\.$/, '');
  if (!Vek.isNumber(value)) return { value, fault: '请输入数字' };
  if (isBelow(Number(value), rule)) return { value, fault: `不能小于${rule.min}` };
  if (isAbove(Number(value), rule)) return { value, fault: `不能大于${rule.max}` };
  return { value: String(rule.decimal_type) === '4' ? Vek.getFloatValue(value, rule.decimal, 4) : value };
}

/** Keeps a field to numbers while somebody types. */
export function bindNumber(field: HTMLInputElement, rule: NumberRule = {}): void {
  // The keys for numbers have no minus on some phones.
  field.inputMode = Vek.getFloatValue(rule.min) < 0 ? 'text' : 'decimal';
  field.addEventListener('input', () => {
    const text = typedNumber(field.value, rule);
    // Written back only when it differs, for that moves the cursor to the end.
    if (text !== field.value) field.value = text;
  });
}
