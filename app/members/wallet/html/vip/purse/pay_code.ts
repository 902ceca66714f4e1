/*
 * Connects the shared code screen with the requests for a top-up. Both ways of paying send the
 * same order parameters. A scanned code goes through `takeMoney`, which keeps a note until the
 * answer comes, while a QR code is handed out under its bill id and then checked.
 */
import { money, request } from 'kit';
import { noResult } from '../../../../shared/payCode/opener';
import { payCodeScreen } from '../../../../shared/payCode/screen';
import { handOutQrCode } from '../../../_owed';
import { checkQrCode, orderOf, takeMoney } from '../../../_payment';

const { payinfos, pay_type } = device.page.params;

/** Takes the mobile payment of a top-up. */
payCodeScreen({
  order: { ...payinfos, paid: money(payinfos.PSUMS), credited: money(payinfos.CHARGE_SUM) },
  modes: ['prepaycode', 'authpay'],
  pauseMilliseconds: 5000,
  getPrePayCode: () => request('Dorv_Payment.dll/Dorv_Payment/Q71_VipPursePayCode', orderOf(payinfos)),
  handOut: (bill_id) => handOutQrCode(payinfos, bill_id),
  checkPay: (bill_id) => checkQrCode(bill_id, pay_type),
  // The customer may take her time over her password.
  doPay: (auth_code) => takeMoney('Q71_Input_VipPursePay', payinfos, { auth_code, timeout: 0 }, noResult),
});
