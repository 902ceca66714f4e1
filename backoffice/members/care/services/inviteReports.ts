/*
 * Reports how many invitations were made and what was sold after them: in total, per clerk, per
 * store and bill by bill. `results` applies the call's stores, clerk and period once, `figuresOf`
 * turns any part of its two lists into the same set of figures, and the clerk and store reports
 * only divide the lists before calling it. The bill list uses the sales alone.
 */
import { totals } from '../../../cashier/bills/split';
import type { Bill, BillLine } from '../../../cashier/tables/selling';
import { skuRow } from '../../../goods/rows';
import { costOf, figures, round } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { askedInvitations, type Conversion, conversions } from '../conversions';
import type { Invitation } from '../tables/invitations';

const path = 'mira-service-mobile/api/mobile/vipinvite';

/** The invitations made in the call's period, and the sales of this period that followed from an invitation. */
function results(ask: Ask) {
  // Each list uses its own date: an invitation of 28 April with a sale on 2 May counts in May as a
  // sale but not as an invitation, so there can be more buyers than invited members. Sales are
  // linked to invitations before the filter, so a sale whose last invitation came from another
  // store isn't credited to an earlier one from this store.
  const isAsked = askedInvitations(ask);
  return {
    made: ask.db.invitations.filter((one) => isAsked(one) && ask.during(one.createdAt)),
    sales: conversions(ask.db).filter(({ invitation, bill }) => isAsked(invitation) && ask.during(bill.soldAt)),
  };
}

/**
 * Counts each member once, however many rows they have.
 */
const countMembers = (rows: { memberId: string }[]) => new Set(rows.map(({ memberId }) => memberId)).size;

/**
 * Two bills of one member give a `BUY_NUM` of 1 and a `BILL_NUM` of 2.
 */
function figuresOf(made: Invitation[], sales: Conversion[]) {
  const bills = sales.map(({ bill }) => bill);
  return {
    INVITE_NUM: countMembers(made),
    SUCCESS_NUM: countMembers(made.filter(({ result }) => result === '1')),
    BUY_NUM: countMembers(bills),
    BILL_NUM: bills.length,
    BUY_SUM: figures(bills).amount,
  };
}

service(`${path}/query/inversion/total`, { form: 'microservice', keys: 'clerkId departmentId begDate endDate' }, (ask) => {
  const { made, sales } = results(ask);
  return figuresOf(made, sales);
});

type Row = ReturnType<typeof figuresOf>;
/**
 * The figures by which the clerk and store reports can be sorted. `SUCCESS_NUM` isn't among them.
 */
const columns: Record<string, (row: Row) => number> = {
  buy_sum: ({ BUY_SUM }) => BUY_SUM,
  invite_num: ({ INVITE_NUM }) => INVITE_NUM,
  buy_num: ({ BUY_NUM }) => BUY_NUM,
  bill_num: ({ BILL_NUM }) => BILL_NUM,
};

const reportKeys = 'pageIndex pageSize begDate endDate orderColumn orderType';

service(`${path}/page/query/inversion/clerk`, { form: 'microservice', keys: `${reportKeys} departmentId` }, (ask) => {
  const { made, sales } = results(ask);
  const stores = ask.stores();
  // Starts from the clerks, so one without invitations still gets a row of zeros. The rows needn't
  // add up to the total: clerks who have left get no row, and a member invited by two clerks
  // counts in both rows but once in the total.
  const rows = ask.db.users
    .filter(({ type, storeId, hasLeft }) => type === '2' && !hasLeft && stores.some(({ id }) => id === storeId))
    .map(({ id, name }) => ({
      CLERK_ID: id,
      CLERK_NAME: name,
      ...figuresOf(
        made.filter(({ clerkId }) => clerkId === id),
        sales.filter(({ invitation }) => invitation.clerkId === id),
      ),
    }));
  return ask.page(ask.sorted(rows, columns));
});

service(`${path}/page/query/inversion/depot`, { form: 'microservice', keys: reportKeys }, (ask) => {
  const { made, sales } = results(ask);
  // The store of the invitation gets the sale, even if the bill was made in another store.
  const rows = ask.stores().map(({ id, name }) => ({
    DEPARTMENT_ID: id,
    DEPARTMENT_NAME: name,
    ...figuresOf(
      made.filter(({ storeId }) => storeId === id),
      sales.filter(({ invitation }) => invitation.storeId === id),
    ),
  }));
  return ask.page(ask.sorted(rows, columns));
});

/**
 * `orderSubRate` is the share of the tag price: a price of 300 at a tag price of 500 gives 0.6.
 */
function lineRow({ db, user }: Ask, line: BillLine) {
  const sku = skuRow(db, byId(db.skus, line.skuId)!, user);
  return {
    styleId: sku.style_id,
    styleName: sku.style_name,
    colorName: sku.color_name,
    sizeName: sku.size_name,
    clothingImg: sku.clothing_img,
    orderSubNums: line.quantity,
    orderSubSsum: round(costOf(line)),
    orderSubRate: line.price / line.tagPrice,
  };
}

/**
 * The bill comes from `conversions`, so it has the data of the first sale, but its lines are the
 * goods kept after returns and exchanges.
 */
const billRow = (ask: Ask, bill: Bill) => ({
  orderId: bill.id,
  orderCode: bill.code,
  billType: bill.type,
  orderSetdate: bill.soldAt,
  orderSsums: totals(bill).due,
  orderFsums: totals(bill).due,
  vipName: byId(ask.db.members, bill.memberId)?.name ?? '',
  subList: bill.lines.map((line) => lineRow(ask, line)),
});

service(
  `${path}/page/query/bill`,
  { form: 'microservice', keys: 'pageIndex pageSize departmentId clerkId keyword begDate endDate' },
  (ask) => {
    // The search covers the bill's code and the member's name and mobile number. It runs before
    // paging, so the pages hold matches only.
    const found = results(ask).sales.filter(({ bill }) => {
      const member = byId(ask.db.members, bill.memberId);
      return ask.matches(bill.code, member?.name, member?.mobile);
    });
    return pageOf(ask, found, ({ bill }) => billRow(ask, bill));
  },
);
