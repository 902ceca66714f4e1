/*
 * Takes a bill through its last steps: the sums, the split over pay types, changes to that split
 * and the submission through `settle`. The split is kept with the bill, and `rows` reads it back
 * through `splitRows`, so each service that changes it does so before it answers with rows.
 * Ordinary sales and presales go through the same functions and differ mainly in their names and
 * keys.
 */
import { dropUnbacked, payFromWallet } from '../bills/fromMember';
import { billToChange, isReturn, openBill, ownBill } from '../bills/open';
import { splitRefund } from '../bills/refund';
import { settle } from '../bills/settle';
import { choosePayment, dueInMoney, splitBill, splitRows, taken, totals } from '../bills/split';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { payTypeRow } from './payTypes';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

/** For services without effect on a sale: the phone only waits for their answer. */
const done = () => undefined;

const amounts = (ask: Ask) => {
  // `ysums` is what the customer saves: with 100 tagged and 80 due it is 20.
  const { tagged, pieces, due } = totals(openBill(ask));
  return { xsums: tagged, nums: pieces, ssums: due, ysums: round(tagged - due) };
};

service(`${checkout}.CheckOutCaclPayAmount`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id }') }, amounts);
/** These stores take no deposits: a presale is paid in full at once. */
service(`${checkout}.PresaleCaclPayAmount`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id }') }, (ask) => ({
  ...amounts(ask),
  payed: 0,
  zdsums: dueInMoney(ask.db, openBill(ask)),
}));

/** The store's pay types, each with the amount that it takes of the bill. */
const rows = (ask: Ask) => splitRows(ask.db, openBill(ask)).map(({ type, amount }) => ({ ...payTypeRow(type), SUMS: amount }));

/**
 * `dropUnbacked` runs first, so that the new split starts from what it leaves on the bill.
 * `splitRefund` tells by its result whether it has dealt with the bill, and the ordinary split
 * runs only if it has not.
 */
function splitAnew(ask: Ask): void {
  const bill = ownBill(ask);
  dropUnbacked(ask.db, bill);
  if (!splitRefund(ask.db, bill)) splitBill(ask.db, bill);
}

for (const name of ['CheckOutCaclPayType', 'PresaleCaclPayType']) {
  service(
    `${checkout}.${name}`,
    { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id terminal_type bill_type bill_makeup }') },
    (ask) => {
      // The split is made anew on each call, so the rows follow changes to the bill since the last
      // one.
      splitAnew(ask);
      return rows(ask);
    },
  );
}

/**
 * Wallet payments take their own path because they carry an `identifyCode`. The types in `taken`
 * are refused, as their amounts cannot be typed in directly. The answer holds all rows, not just
 * the changed one.
 */
function savePayType(ask: Ask) {
  const [bill, payType, amount] = [billToChange(ask), ask.text('pay_type'), ask.number('sums')];
  if (payType === 'VIPPURSE') payFromWallet(ask.db, bill, amount, ask.text('identifyCode'));
  else if (taken.includes(payType)) throw new Refusal('该收款方式的金额不能直接修改');
  else choosePayment(ask.db, bill, payType, amount);
  return rows(ask);
}

/** Only payments from the member's wallet send an `identifyCode`, and these never send `isAsync`. */
const payTypeKeys = 'bill_id pay_type sums terminal_type department_id';
const walletKeys = `v1{ ${payTypeKeys} identifyCode? }`;
service(
  `${checkout}.CheckOutSavePayType`,
  { form: 'invokeV3Java', ...keysOf(`v1{ ${payTypeKeys} isAsync }`, walletKeys) },
  savePayType,
);
// The wallet keys are enough here: `identifyCode` is optional, so other pay types can be saved
// with the same set.
service(`${checkout}.PresaleSavePayType`, { form: 'invokeV3Java', ...keysOf(walletKeys) }, savePayType);

// The bill itself is not sent back. The call succeeds if `openBill` does not refuse it.
service('BBJA', { form: 'invokeOld', ...keysOf('bill_id depot_id') }, (ask) => void openBill(ask));

service('miraBillsPaymentService.back.BackClothsRemind', { form: 'invokeV3Java', ...keysOf('v1{ bill_id }') }, (ask) => {
  const bill = openBill(ask);
  const sold = byId(ask.db.bills, bill.soldBillId ?? '');
  if (!isReturn(bill) || !sold) throw new Refusal('');
  // Returned lines have negative quantities, and lines sold on the same bill count as 0:
  // quantities of -2, 1 and -1 give 3 pieces.
  const pieces = bill.lines.reduce((sum, { quantity }) => sum - Math.min(quantity, 0), 0);
  return `原单${sold.code}的${pieces}件商品已收回，确定退款？`;
});

service(`${checkout}.CheckOutUpdateIsAppPay`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id is_app_pay }') }, (ask) => {
  // The bill is looked up directly first, so that a settled one is refused with this message
  // before `ownBill` is asked. The flag can therefore not change after settlement.
  const bill = byId(ask.db.bills, ask.text('bill_id'));
  if (bill?.state === 'settled') throw new Refusal('单据已经提交，不能操作');
  ownBill(ask).paidInApp = ask.text('is_app_pay') === '1';
});

/** `bill_type` is missing when the money of a settled order is collected again. */
const submitKeys = 'bill_id depot_id op_type change pay bill_type?';
service(
  `${checkout}.MiraBillsSubmitCheckOut`,
  {
    form: 'invokeV3Java',
    ...keysOf(`v1{ ${submitKeys} device_id _req_time_ _req_type }`),
  },
  (ask) => void settle(ask),
);
// Settles like the service above, but takes no keys about the device or the request.
service(`${checkout}.PresaleSubmit`, { form: 'invokeV3Java', ...keysOf(`v1{ ${submitKeys} }`) }, (ask) => void settle(ask));

service('BC4F', { form: 'invokeOld', ...keysOf('bill_id') }, done);
service('BD1R', { form: 'invokeOld', ...keysOf('bill_id opr_type') }, done);
