import { money, request } from 'kit';
import { payCodeScreen } from '../../../../members/shared/payCode/screen';
import { checkQrCode, handOutQrCode, orderOf, procedures, takeByCode } from '../../_payment';

const { payinfos } = device.page.params;

/** Takes the mobile payment for a stored-value card. */
payCodeScreen({
  order: { ...payinfos, amount: money(payinfos.ICCARD_AMOUNT) },
  modes: ['authpay', 'prepaycode'],
  pauseMilliseconds: 1000,
  getPrePayCode: () => request(`${procedures}/Q71_IccardPayCode`, orderOf(payinfos)),
  handOut: (bill_id) => handOutQrCode(payinfos, bill_id),
  checkPay: (bill_id) => checkQrCode(bill_id, payinfos.PAY_TYPE),
  doPay: (auth_code) => takeByCode(payinfos, auth_code),
});
