import { VekApiUI } from 'core';

/** Asks for a number from 0 up. Undefined when the person has thought better of it. */
export async function askNumber(textTitle: string, textDefault: number, rule: object): Promise<number | undefined> {
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault, inputType: 'number', min: 0, focus: true, ...rule });
  return answer?.index === 1 ? Number(answer.value) : undefined;
}

export async function askRemark(textTitle: string, textDefault: string): Promise<string | undefined> {
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault, textHolder: '请输入备注', rows: 3, focus: true });
  return answer?.index === 1 ? String(answer.value ?? '').trim() : undefined;
}

/** Customers know it as "9折", and here it is a part of the price. */
export const askRate = (name: string, rate: number): Promise<number | undefined> =>
  askNumber(name, rate, { textHolder: '9折填0.9', max: 1, decimal: 6, decimal_type: '1' });
