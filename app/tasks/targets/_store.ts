// The pages of targets are always about the store that the user works in.
import { $, type Dates, mayManage, VekApi, VekApiUI } from 'core';
import { save } from 'kit';

export const depot_id = VekApi.getLoginUser().DEPARTID ?? '';

export const between = ({ start, end }: Dates.DayRange) => ({ depot_id, beg_date: start, end_date: end });

/** Shows the elements that only a store manager may use. */
export async function showEditing(): Promise<boolean> {
  const isManager = Boolean(await mayManage());
  $('body').attr('plan_edit', isManager ? '1' : '0');
  return isManager;
}

interface Change {
  title: string;
  /** The present sum. */
  sum: number;
  service: string;
  params: Record<string, string>;
  failed: string;
}

/** Asks for another sum and saves it. True if it was saved. */
export async function changeSum({ title, sum, service, params, failed }: Change): Promise<boolean> {
  const answer = await VekApiUI.showInputDialog({ textTitle: title, textDefault: sum, inputType: 'number', decimal: 2 });
  if (!answer?.value) return false;
  const plan_sums = Math.round(Number(answer.value) * 100) / 100;
  if (plan_sums === sum) return false;
  return Boolean(await save({ service, params: { ...params, plan_sums }, failed, repeatable: true }));
}
