import { billToChange, isReturn, openBill } from '../bills/open';
import { settle } from '../bills/settle';
import { choosePayment, splitBill, splitRows, totals } from '../bills/split';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { payTypeRow } from './payTypes';

const checkout = 'miraBillsCheckoutService';

/** Has no effect on a sale, but the phone waits for the answer. */
const done = () => undefined;

const amounts = (ask: Ask) => {
  const { tagged, pieces, due } = totals(openBill(ask));
  return { xsums: tagged, nums: pieces, ssums: due, ysums: round(tagged - due) };
};

service(`${checkout}.CheckOutCaclPayAmount`, amounts);
/** These stores take no deposits: a presale is paid in full. */
service(`${checkout}.PresaleCaclPayAmount`, (ask) => ({ ...amounts(ask), payed: 0, zdsums: amounts(ask).ssums }));

/** The store's pay types with what each takes of the bill. */
const rows = (ask: Ask) => splitRows(ask.db, openBill(ask)).map(({ type, amount }) => ({ ...payTypeRow(type), SUMS: amount }));

for (const name of ['CheckOutCaclPayType', 'PresaleCaclPayType']) {
  service(`${checkout}.${name}`, (ask) => {
    splitBill(ask.db, openBill(ask));
    return rows(ask);
  });
}

for (const name of ['CheckOutSavePayType', 'PresaleSavePayType']) {
  service(`${checkout}.${name}`, (ask) => {
    choosePayment(ask.db, billToChange(ask), ask.text('pay_type'), ask.number('sums'));
    return rows(ask);
  });
}

service('BBJA', (ask) => void openBill(ask));

service('miraBillsPaymentService.back.BackClothsRemind', (ask) => {
  const bill = openBill(ask);
  const sold = byId(ask.db.bills, bill.soldBillId ?? '');
  if (!isReturn(bill) || !sold) throw new Refusal('');
  return `原单${sold.code}的商品已全部收回，确定退款？`;
});

service(`${checkout}.CheckOutUpdateIsAppPay`, (ask) => {
  const bill = byId(ask.db.bills, ask.text('bill_id'));
  if (bill?.state === 'settled') throw new Refusal('单据已经提交，不能操作');
  openBill(ask).paidInApp = ask.text('is_app_pay') === '1';
});

for (const name of ['MiraBillsSubmitCheckOut', 'PresaleSubmit']) service(`${checkout}.${name}`, (ask) => void settle(ask));

service('keloBrelService.cashierRecord.SaveCashierRecordService', done);
service('BC4F', done);
service('BD1R', done);
