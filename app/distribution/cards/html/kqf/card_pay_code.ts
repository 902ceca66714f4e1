import { request } from 'kit';
import { payCodeScreen } from '../../../../members/shared/payCode/screen';

const { payinfos } = device.page.params;
const procedures = 'Dorv_Payment.dll/Dorv_Payment';
const { ICCARD_AMOUNT: amount_in, ICCARD_ID: iccard_id, PAY_TYPE: pay_type, DEPARTMENT_ID: depot_id } = payinfos;
const order = { amount_in, iccard_id, pay_type, depot_id };

/** Takes the mobile payment for a stored-value card. */
payCodeScreen({
  order: payinfos,
  modes: ['authpay', 'prepaycode'],
  interval: 1000,
  getPrePayCode: () => request(`${procedures}/Q71_IccardPayCode`, order),
  checkPay: (bill_id) => request(`${procedures}/Q71_App_Check_IccardPay`, { bill_id, pay_type }),
  // The customer may take her time over her password.
  doPay: (auth_code) => request(`${procedures}/Q71_Input_IccardPay`, { auth_code, ...order, timeout: 0 }),
});
