import { answer } from '../../runtime/callbacks';
import { VekApi } from '../../runtime/VekApi';
import { getSystemParameter } from '../settings/parameters';

interface Verdict {
  success: boolean;
  /** The kinds of characters in the password, and what is missing. */
  msg: string;
}

const kinds: [name: string, pattern: RegExp][] = [
  ['数字', /\d/],
  ['大写字母', /[A-Z]/],
  ['小写字母', /[a-z]/],
  ['字符', /[^\dA-Za-z]/],
];

/** The demands of each strength. Strength 1 needs two kinds of characters, 2 needs three, and 3 all four. */
const demands: Record<string, string> = { 1: '中的至少两种', 2: '中的至少三种', 3: '' };

function madeOf(names: string[]): string {
  const last = names.at(-1);
  return names.length > 1 ? `密码由${names.slice(0, -1).join('、')}和${last}组成` : `密码为纯${last}`;
}

const values = new Map<string, string>();

export const password = {
  /** A value of the company's rules for passwords: "1088" the strength, "1098" the least length. */
  async getPassSetParameter(code: string, callback?: (value: string) => unknown): Promise<string | undefined> {
    const value = values.get(code) || (await getSystemParameter(code));
    if (value === undefined) return undefined;
    values.set(code, value);
    answer(callback, value);
    return value;
  },

  /** Whether a new password meets the company's rules. If the rules can't be read, the callback isn't called. */
  async checkInputPass(text: string, callback?: (verdict: Verdict) => unknown): Promise<Verdict> {
    const verdict = await judge(text);
    if (verdict) answer(callback, verdict);
    return verdict ?? { success: false, msg: '' };
  },
};

async function judge(text: string): Promise<Verdict | undefined> {
  const passed = { success: true, msg: '' };
  if (!text) return passed;
  const strength = await password.getPassSetParameter('1088');
  if (strength === undefined) return undefined;
  if (!(strength in demands)) return passed;
  const length = await password.getPassSetParameter('1098');
  if (length === undefined) return undefined;
  const least = Math.max(0, VekApi.getFloatValue(length)) || 10;
  const names = kinds.filter(([, pattern]) => pattern.test(text)).map(([name]) => name);
  if ([...text].length >= least && names.length > Number(strength)) return passed;
  const demand = `必须包含数字、大写字母、小写字母及特殊字符${demands[strength]}`;
  return { success: false, msg: `${madeOf(names)}，不满足长度${least}位或强度（${demand}）` };
}
