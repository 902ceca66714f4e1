/*
 * Lets a member's points pay part of a bill, either freely within the limits of a rule or through
 * a fixed scheme. Both ways take the bill from `billToChange` and end in `cashOut`, while the
 * services that only show rules or schemes leave the bill alone. The SMS services share
 * `db.smsCodes`, keyed by mobile number: a code must be recorded there before `BA8F` answers.
 */
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { cashOut, cashOutRule, memberOf } from '../bills/fromMember';
import { billToChange, openBill } from '../bills/open';
import { dueBeforePoints } from '../bills/split';
import { keysOf } from '../whose';

service('B6W1', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  const { percent, leastPoints, ratio, multiple } = cashOutRule(ask.db, openBill(ask));
  return { PERCENT: percent, START_SCORE: leastPoints, RATIO: ratio, MULTIPLE: multiple };
});

service('B6W8', { form: 'invokeOld', ...keysOf('depot_id bill_id sums userscore') }, (ask) => {
  const bill = billToChange(ask);
  const { percent, leastPoints, ratio } = cashOutRule(ask.db, bill);
  const [amount, points] = [ask.number('sums'), ask.number('userscore')];
  if (points < leastPoints) throw new Refusal(`使用积分不能小于${leastPoints}`);
  // Points and amount both come from the call, so they must agree. With a ratio of 100, 500 points
  // have to come with an amount of 5.
  if (round(points / ratio) !== amount) throw new Refusal('积分与抵现金额不符');
  // With 80 due before points and a percent of 50, the limit is 40, and exactly 40 still passes.
  if (amount > round((dueBeforePoints(ask.db, bill) * percent) / 100)) throw new Refusal(`抵现金额不能大于应收的${percent}%`);
  cashOut(ask.db, bill, points, amount);
});

service('B6W3', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  const { points: held } = memberOf(ask.db, openBill(ask));
  // A scheme that costs exactly the points held is still offered.
  return ask.db.cashOutSchemes
    .filter(({ points }) => points <= held)
    .map(({ id, name, points, amount }) => ({ SCHEME_ID: id, SCHEME_NAME: name, SCHEME_SCORE: points, SCHEME_SUMS: amount }));
});

/**
 * Shared by the service that shows a scheme and the one that spends it, so both refuse an unknown
 * id in the same way.
 */
function askedScheme({ db, text }: Ask) {
  const scheme = byId(db.cashOutSchemes, text('scheme_id'));
  if (!scheme) throw new Refusal('兑现方案不存在');
  return scheme;
}

service('BA8C', { form: 'invokeOld', ...keysOf('scheme_id') }, (ask) => {
  const { points, amount } = askedScheme(ask);
  return [{ SCHEME_SUMS: amount, SCHEME_SCORE: points }];
});

service('B6W7', { form: 'invokeOld', ...keysOf('depot_id bill_id scheme_id') }, (ask) => {
  // Points and amount are read from the stored scheme, so the call can choose only which scheme
  // applies.
  const { points, amount } = askedScheme(ask);
  cashOut(ask.db, billToChange(ask), points, amount);
});

// The test for a card number keeps members without a card from matching an empty `card_id`. An
// unknown card gives an empty list, not a refusal.
service('B6T9', { form: 'invokeOld', ...keysOf('depot_id bill_id card_id') }, ({ db, text }) =>
  db.members.filter(({ cardNo }) => cardNo && cardNo === text('card_id')).map(({ mobile }) => ({ VIP_MOBILE: mobile })),
);

/** Sends the code by SMS that was made for the member's number before. */
service('BA8F', { form: 'invokeOld', ...keysOf('depot_id bill_id vip_id exscore exsums') }, (ask) => {
  const { mobile } = memberOf(ask.db, openBill(ask));
  if (!ask.db.smsCodes.has(mobile)) throw new Refusal('请先获取验证码');
  // Shows the first three and the last four digits: 13800001234 becomes 138****1234.
  return { V_VIP_MOBILE: `${mobile.slice(0, 3)}****${mobile.slice(-4)}` };
});

service(
  'miraBillsVipService.vip.archives.GetVIPMobileCheckSMSCodeService',
  { form: 'invokeV3Java', ...keysOf('v1{ mobile_number }') },
  ({ db, text }) => {
    if (!db.members.some(({ mobile }) => mobile === text('mobile_number'))) throw new Refusal('没有找到该会员');
    db.smsCodes.set(text('mobile_number'), '1234');
  },
);
