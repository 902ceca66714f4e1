import { money, request } from 'kit';
import { payCodeScreen } from '../../../../members/shared/payCode/screen';

const { payinfos } = device.page.params;
const procedures = 'Dorv_Payment.dll/Dorv_Payment';

/** The parameters that every way of paying needs. */
const order = {
  amount_in: payinfos.ICCARD_AMOUNT,
  iccard_id: payinfos.ICCARD_ID,
  pay_type: payinfos.PAY_TYPE,
  depot_id: payinfos.DEPARTMENT_ID,
};

/** Takes the mobile payment for a stored-value card. */
payCodeScreen({
  order: { ...payinfos, amount: money(payinfos.ICCARD_AMOUNT) },
  modes: ['authpay', 'prepaycode'],
  pauseMilliseconds: 1000,
  getPrePayCode: () => request(`${procedures}/Q71_IccardPayCode`, order),
  checkPay: (bill_id) => request(`${procedures}/Q71_App_Check_IccardPay`, { bill_id, pay_type: payinfos.PAY_TYPE }),
  // There is no time limit, because the customer may have to type a password.
  doPay: (auth_code) => request(`${procedures}/Q71_Input_IccardPay`, { auth_code, ...order, timeout: 0 }),
});
