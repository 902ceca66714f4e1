import { isValidIdentity, isValidMobile, VekApiUI } from 'core';
import { openRow } from './_rows';

/** A check of the form's values. It answers the fault and the row with the wrong value, or false. */
export type Rule = (values: Record<string, string>) => [fault: string, row?: string] | false;

export const wrongMobile = '手机号码格式不对';
export const wrongIdentity = '身份证号码格式不对或不是有效的身份证号码';

const demands = {
  user_mobile: '手机号码不能为空',
  user_name: '姓名不能为空',
  user_password: '密码不能为空',
  user_hire_date: '入职日期不能为空',
  user_birthday: '生日不能为空',
  user_code: '营业员编号不能为空',
  shift_id: '班次不能为空',
};

const given =
  (name: keyof typeof demands): Rule =>
  (values) =>
    !values[name].trim() && [demands[name], name];

const mobile: Rule = ({ user_mobile }) => !isValidMobile(user_mobile) && [wrongMobile, 'user_mobile'];
const identity: Rule = ({ user_id_card }) => !!user_id_card && !isValidIdentity(user_id_card) && [wrongIdentity, 'user_id_card'];
const position: Rule = ({ role_id }) => !role_id && ['请选择职位'];

const distinctNumbers: Rule = ({ user_code, user_jobno, user_mobile }) => {
  const numbers = [user_code, user_jobno, user_mobile].filter(Boolean);
  return new Set(numbers).size < numbers.length && ['营业员编号,工号,手机号不能两两重复'];
};

export const Check = { given, mobile, identity, position, distinctNumbers };

/** Shows the first fault, and then opens its row. */
export async function passes(values: Record<string, string>, rules: Rule[]): Promise<boolean> {
  const [fault, row] = rules.map((rule) => rule(values)).find(Boolean) || [];
  if (!fault) return true;
  const shown = VekApiUI.showToast(fault, 1000);
  // The caller waits for the toast too: otherwise a second tap meanwhile would open a second editor.
  if (row) await shown.then(() => void openRow(row));
  return false;
}
