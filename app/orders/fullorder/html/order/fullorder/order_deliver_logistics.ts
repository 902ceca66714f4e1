/*
 * Fills a form from the opener's lists, the keyboard or the scanner, and answers with its values
 * once the clerk has confirmed them.
 */
import { definePage, openScanner, VekApiUI } from 'core';
import { form, oneAtATime, PopUp, rowsOf } from 'kit';

const { logistics, clerks } = device.page.params;

const demands = { logistics_code: '请选择快递公司', logistics_billid: '请填写快递单号', send_clerk: '请选择发货人' };

/** Asks for courier, parcel number and sender. The opener gives the choices, and sends the answer to the server. */
export const page = definePage({
  ready: () => PopUp.open(),
  close: PopUp.close,

  chooseCourier: () => form.choose('logistics_code', '快递公司', rowsOf(logistics), ['DEPARTMENT_USER_ID', 'DEPARTMENT_NAME']),
  chooseSender: () => form.choose('send_clerk', '发货人', rowsOf(clerks), ['CLERK_ID', 'CLERK_NAME']),

  scan: () => void openScanner((code) => page.getScanner(code)),

  getScanner(code: unknown) {
    if (typeof code === 'string') form.fill('logistics_billid', code.trim());
  },

  confirm: oneAtATime(async () => {
    // The first gap in the order of `demands` is reported, so an empty form asks for the courier
    // first.
    const missing = Object.entries(demands).find(([name]) => !form.value(name));
    if (missing) return void VekApiUI.showToast(missing[1]);
    // The buttons count from 1, so 2 is '确定'. After any other result the dialog stays open with
    // its values.
    if ((await device.dialogs.confirm({ title: '', text: '确定发货', buttons: ['取消', '确定'] })) === 2)
      PopUp.answer(form.values());
  }),
});
