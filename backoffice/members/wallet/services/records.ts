/*
 * Answers calls about a member's wallet: the balance, the list of changes of one type, and the
 * details of one change as a purchase or as a top-up. The handlers here only read. Both detail
 * calls find their record through `recordOf` and extend the row that the list shows too, so a
 * change to `recordRow` reaches all three answers.
 */
import { lineRow } from '../../../cashier/rows';
import { figures } from '../../../reports/figures';
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { ofMember } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import type { WalletRecord } from '../tables/ledger';

const topic = 'MiraBrelService.vip_purse';

/**
 * A bill, store or user that can't be found becomes an empty string, so one missing record doesn't
 * spoil the list. The last three fields are empty for a change without `topUp`, such as a
 * purchase.
 */
const recordRow = (db: Database, record: WalletRecord) => ({
  p1060_id: record.id,
  p0670_id: record.billId,
  bill_code: byId(db.bills, record.billId)?.code ?? '',
  CHANGE_AMOUNT: record.amount,
  vip_purse: record.balance,
  purse_date: record.at,
  department_name: byId(db.stores, record.storeId)?.name ?? '',
  user_name: byId(db.users, record.userId)?.name ?? '',
  remark: record.remark,
  charge_remark: record.topUp?.schemeName ?? '',
  pay_sum: record.topUp?.paid ?? '',
  reward_sum: record.topUp?.bonus ?? '',
});

function recordOf({ db, text }: Ask): WalletRecord {
  const record = byId(db.walletRecords, text('p1060_id'));
  if (!record) throw new Refusal('没有找到该记录');
  return record;
}

service(`${topic}.QueryVipPurseService`, { form: 'invoke', keys: 'vip_id' }, (ask) => ({
  VIP_PURSE: memberOf(ask).walletBalance,
}));

service(`${topic}.QueryVipPurseRecordService`, { form: 'invoke', keys: 'vip_id type pageIndex pageSize' }, (ask) => {
  const { id } = memberOf(ask);
  // Type "1" brings refunds along with purchases; only the sign of the amount tells them apart.
  const found = ask.db.walletRecords.filter(({ memberId, type }) => memberId === id && type === ask.text('type'));
  // `filter` has made a new array, so `reverse` puts the newest first without disturbing the
  // stored order.
  return ask.page(found.reverse().map((record) => recordRow(ask.db, record)));
});

service(
  `${topic}.QueryVipPurseBillDetailService`,
  { form: 'invoke', keys: 'p0670_id p1060_id', whose: { p0670_id: 'purchase', p1060_id: ofMember('walletRecords') } },
  (ask) => {
    const { db, user } = ask;
    const record = recordOf(ask);
    // The bill comes from the record, not from the call's `p0670_id`. Unlike in the list, it must
    // exist here, because the sum and the lines are read from it.
    const bill = byId(db.bills, record.billId);
    if (!bill) throw new Refusal('单据已不存在');
    return {
      ...recordRow(db, record),
      sale_sum: figures([bill]).amount,
      chlist: bill.lines.map((line) => lineRow(db, line, user)),
    };
  },
);

service(
  `${topic}.QueryVipPurseChargeDetailService`,
  { form: 'invoke', keys: 'p1060_id', whose: { p1060_id: ofMember('walletRecords') } },
  (ask) => {
    const record = recordOf(ask);
    const payType = ask.db.payTypes.find(({ code }) => code === record.topUp?.payType);
    return { ...recordRow(ask.db, record), bill_id: record.billId, pay_type_name: payType?.name ?? '' };
  },
);
