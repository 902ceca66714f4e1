import { money, request } from 'kit';
import { payCodeScreen } from '../../../../members/shared/payCode/screen';
import { checkQrCode, handOutQrCode, orderOf, procedures } from '../../_payment';

const { payinfos } = device.page.params;

/** Takes the mobile payment for a stored-value card. */
payCodeScreen({
  order: { ...payinfos, amount: money(payinfos.ICCARD_AMOUNT) },
  modes: ['authpay', 'prepaycode'],
  pauseMilliseconds: 1000,
  getPrePayCode: () => request(`${procedures}/Q71_IccardPayCode`, orderOf(payinfos)),
  handOut: (bill_id) => handOutQrCode(payinfos, bill_id),
  checkPay: (bill_id) => checkQrCode(bill_id, payinfos.PAY_TYPE),
  // There is no time limit, because the customer may have to type a password.
  doPay: (auth_code) => request(`${procedures}/Q71_Input_IccardPay`, { auth_code, ...orderOf(payinfos), timeout: 0 }),
});
