import { type InputOptions, VekApiUI } from 'core';

/** Asks for a number from 0 up. Undefined when the clerk cancels. */
export async function askNumber(textTitle: string, textDefault: number, rule: InputOptions): Promise<number | undefined> {
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault, inputType: 'number', min: 0, focus: true, ...rule });
  return answer?.index === 1 ? Number(answer.value) : undefined;
}

/** Remarks that could not be saved, by the id of their bill or line. The dialog offers them again when it is next opened. */
const drafts = new Map<string, string>();

/** Asks for a remark, and answers it once it is saved. */
export async function askRemark(
  textTitle: string,
  { id, remark }: { id: string; remark: string },
  save: (typed: string) => Promise<{ success: boolean }>,
): Promise<string | undefined> {
  const textDefault = drafts.get(id) ?? remark;
  drafts.delete(id);
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault, textHolder: '请输入备注', rows: 3, focus: true });
  if (answer?.index !== 1) return undefined;
  const typed = String(answer.value ?? '').trim();
  VekApiUI.loader.show();
  return (await save(typed)).success ? typed : void drafts.set(id, typed);
}

/** Asks for a discount as a part of the price: what customers call "9折" is 0.9. */
export const askRate = (name: string, rate: number): Promise<number | undefined> =>
  askNumber(name, rate, { textHolder: '9折填0.9', max: 1, decimal: 6, decimal_type: '1' });
