import { Dates, isValidIdentity, isValidMobile, VekApiUI } from 'core';
import { dayOf, form, today } from 'kit';
import { wrongIdentity, wrongMobile } from './_checks';
import { chooseJob, onChooseClerkShit } from './_choosers';
import { type Row, rowValue } from './_rows';

interface Typing {
  inputType?: 'number';
  rows?: number;
  /** Checks an answer. If there is a fault, the user is asked again. */
  findFault?: (answer: string) => string | false;
  shape?: (answer: string) => string;
}

function typed(name: string, label: string, { findFault, shape, ...dialog }: Typing = {}): Row {
  async function edit(): Promise<void> {
    for (let textDefault = rowValue(name); ;) {
      const answer = await VekApiUI.showInputDialog({ textTitle: label, textDefault, ...dialog });
      if (answer?.index !== 1) return;
      const value = String(answer.value ?? '');
      const fault = findFault?.(value);
      if (!fault) return form.fill(name, shape?.(value) ?? value);
      await VekApiUI.showToast(fault, 1000);
      // The dialog opens again with the typed text, so that the user needn't type all of it again.
      textDefault = value;
    }
  }
  return { name, label, edit, placeholder: '请输入' };
}

export const chosen = (name: string, label: string, edit: Row['edit']): Row => ({ name, label, edit, placeholder: '请选择' });

/** The picker for birthdays begins with this age, because most new clerks are about this old. */
const youngAgeYears = 25;

const sexes: Record<string, string> = { 0: '保密', 1: '男', 2: '女' };

/** The rows for the forms with a person's data. */
export const Field = {
  name: typed('user_name', '姓名'),
  sex: (...codes: string[]): Row => ({ name: 'user_sex', label: '性别', options: codes.map((code) => [code, sexes[code]]) }),
  mobile: typed('user_mobile', '手机', { inputType: 'number', findFault: (answer) => !isValidMobile(answer) && wrongMobile }),
  code: typed('user_code', '营业员编号'),
  fixedCode: { name: 'user_code', label: '营业员编号' },
  jobNo: typed('user_jobno', '工号', { shape: (answer) => answer.toUpperCase() }),
  jobNoAsTyped: typed('user_jobno', '工号'),
  position: chosen('role_id', '职位(APP)', chooseJob),
  shift: chosen('shift_id', '班次', onChooseClerkShit),
  hired: chosen('user_hire_date', '入职时间', () => form.chooseDate('user_hire_date')),
  birthday: chosen('user_birthday', '生日', () => {
    const date = dayOf(Dates.addMonths(new Date(), -12 * youngAgeYears));
    return form.chooseDate('user_birthday', { date, enddate: today() });
  }),
  identity: typed('user_id_card', '身份证', { findFault: (answer) => !isValidIdentity(answer) && wrongIdentity }),
  address: typed('clerk_address', '住址'),
  remark: typed('clerk_remark', '备注', { rows: 3 }),
  password: typed('user_password', '密码'),
};

export const must = (row: Row): Row => ({ ...row, isRequired: true });
