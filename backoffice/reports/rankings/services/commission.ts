/*
 * Answers two questions of a clerk about her own pay: the base pay of each grade, and the
 * commission on her bills. Both services refuse a foreign user id before they read anything else.
 * Commission is worked out per bill from the part credited to the user, then rounded and summed.
 */
import { gradeNames } from '../../../clerks/tables/people';
import type { Bill } from '../../../cashier/tables/selling';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { credited, round } from '../../figures';

const mycommission = 'com.kelo.app.service.mycommission';

/** Users may only see their own pay and commission. */
function requireSelf({ user, text }: Ask): void {
  if (text('user_id') !== user.id) throw new Refusal('只能查看自己的提成');
}

service(`${mycommission}.QueryMyGradeService`, { form: 'invoke', keys: 'depot_id user_id' }, (ask) => {
  requireSelf(ask);
  // The last entry of the user's grades counts as the current one; without grades no row is marked
  // "Y".
  const own = ask.user.grades.at(-1)?.level;
  // Levels count from 1 and the pay rises by 600 with each: the third name has index 2, so 3000 +
  // 2 * 600 = 4200.
  return gradeNames.map((name, at) => ({
    GRADE_NAME: name,
    BASE_PAY: 3000 + at * 600,
    SHOW_ORDER: at + 1,
    ORNO: at + 1 === own ? 'Y' : 'N',
  }));
});

/** Percent of a sale: `sales` for every sale, and for a sale to a member `ownMember` or `otherMember` on top. */
const rates = { sales: 1, ownMember: 1, otherMember: 0.5 };

service(`${mycommission}.QueryMycommissionService`, { form: 'invoke', keys: 'date state user_id' }, (ask) => {
  requireSelf(ask);
  const { db, user, text } = ask;
  const isOwnMember = ({ memberId }: Bill) => byId(db.members, memberId)?.clerkId === user.id;
  // The date is matched as a prefix, so "2024-05" takes in the whole month and "2024-05-03" one
  // day.
  const bills = db.bills.filter(
    (bill) => bill.soldAt.startsWith(text('date')) && bill.state === 'settled' && credited(bill, user.id) !== 0,
  );
  // With 250 credited, a rate of 0.5 earns 250 * 0.5 / 100 = 1.25.
  const earned = (bill: Bill, rate: number) => round((credited(bill, user.id) * rate) / 100);
  const line = (bill: Bill, wages_type: number, rate: number) => ({
    create_time: bill.soldAt,
    wages_type,
    wages_sums: earned(bill, rate),
    bill_id: bill.code,
    order_id: bill.id,
  });
  const ofSales = bills.map((bill) => line(bill, 1, rates.sales));
  // A member's bill gets a second line here besides its line of type 1, so both commissions add
  // up.
  const ofMembers = bills
    .filter(({ memberId }) => memberId)
    .map((bill) => (isOwnMember(bill) ? line(bill, 2, rates.ownMember) : line(bill, 3, rates.otherMember)));
  const sum = (lines: typeof ofSales) => round(lines.reduce((all, { wages_sums }) => all + wages_sums, 0));
  // The state only picks the list; both sums are answered either way.
  const lines = text('state') === '1' ? ofSales : ofMembers;
  return {
    xs_sum: sum(ofMembers),
    fw_sum: sum(ofSales),
    clerkwagesList: lines.sort((a, b) => b.create_time.localeCompare(a.create_time)),
  };
});
