/*
 * Reports how far care tasks have got and what their members bought again. The members in scope
 * are grouped into units, which are companies, stores or the clerks of one store, and unitPage
 * turns each unit into a row with figuresOf, the same function that gives the status service its
 * totals. The purchases come from boughtAgain as a map from member id to bills, and a member
 * counts as a buyer when the map has her id. The last service lists those bills themselves with
 * their lines.
 */
import type { Bill } from '../../cashier/tables/selling';
import { credited, round, salesAmong } from '../../reports/figures';
import { byId, groupBy } from '../../server/lookup';
import { type Ask, service } from '../../server/service';
import { boughtAgain, clerksOf, type InTask, isDone, membersInScope, ofTask, scopeKeys } from '../scope';

/**
 * A caller with several groups passes `again`, so that the purchases are looked up once for all of
 * them. Without it they are looked up for these members alone.
 */
function figuresOf(ask: Ask, members: InTask[], again = boughtAgain(ask, members)) {
  // isDone decides this count, while unwh_num goes by the state alone. They are separate tests, so
  // don't derive one number from the other.
  const done = members.filter(({ row }) => isDone(ask, row)).length;
  const buyers = members.filter(({ member }) => again.has(member.id));
  // A percentage of the members: 3 of 8 give 37.5 before rounding. An empty group gives 0 instead
  // of a division by zero.
  const share = (count: number) => (members.length ? round((count * 100) / members.length) : 0);
  return {
    wh_num: members.length,
    iswh_num: done,
    unwh_num: members.filter(({ row }) => row.state !== '2').length,
    rebuy_num: buyers.length,
    rebuy_bill: buyers.reduce((sum, { member }) => sum + salesAmong(again.get(member.id)!).length, 0),
    finish_rate: share(done),
    rebuy_rate: share(buyers.length),
  };
}

// In the replacement text `$&` stands for the match, so `dealer_ids` becomes `dealer_ids?` and the
// other scope keys stay as they are.
service(
  'MiraBrelService.Task.QueryTaskExecuteStatusService',
  { form: 'invoke', keys: scopeKeys.replace('dealer_ids', '$&?'), whose: ofTask },
  (ask) => figuresOf(ask, membersInScope(ask)),
);

/**
 * One future row: the members are what figuresOf counts, and an empty id marks the group without a
 * clerk.
 */
interface Unit {
  id: string;
  name: string;
  members: InTask[];
}

const unassigned = '未分配';

/**
 * Members without a clerk are grouped under the empty id and come first, if there are any. Clerks
 * follow in the order of clerksOf, and those with no members in the task are left out.
 */
function clerksIn(ask: Ask, storeId: string, members: InTask[]): Unit[] {
  const ofClerk = groupBy(members, ({ member }) => member.clerkId);
  const clerks = clerksOf(ask.db, storeId).map(({ id, name }) => ({ id, name, members: ofClerk.get(id) ?? [] }));
  const free = ofClerk.get('');
  return [...(free ? [{ id: '', name: unassigned, members: free }] : []), ...clerks.filter((unit) => unit.members.length)];
}

/**
 * The stores are found through the members, so a store with no member in scope gets no row. Each
 * store id must exist in the table, because the name is read without a check.
 */
function storesOf({ db }: Ask, members: InTask[]): Unit[] {
  const ofStore = groupBy(members, ({ member }) => member.storeId);
  return [...ofStore].map(([id, own]) => ({ id, name: byId(db.stores, id)!.name, members: own }));
}

/**
 * The company is reached through the member's store, so both records must exist.
 */
function companiesOf({ db }: Ask, members: InTask[]): Unit[] {
  const ofCompany = groupBy(members, ({ member }) => byId(db.stores, member.storeId)!.companyId);
  return [...ofCompany].map(([id, own]) => ({ id, name: byId(db.companies, id)!.name, members: own }));
}

function unitPage(ask: Ask, units: Unit[]) {
  // Looked up once for the members of all units and then shared. figuresOf picks out the bills of
  // its own members by id.
  const again: Map<string, Bill[]> = boughtAgain(
    ask,
    units.flatMap(({ members }) => members),
  );
  const rows = units.map(({ id, name, members }) => ({ id, name, ...figuresOf(ask, members, again) }));
  // The order matters: the position plus one is the number of the sort column, so "1" is wh_num
  // and "4" is rebuy_rate. Moving a name changes what a call sorts by.
  const columns = ['wh_num', 'iswh_num', 'finish_rate', 'rebuy_rate'] as const;
  return ask.page(ask.sorted(rows, Object.fromEntries(columns.map((name, at) => [at + 1, (row) => row[name]]))));
}

const paging = 'pageIndex pageSize';

/** One row for each company, each store of a company, or each clerk of a store, depending on what the call names. */
service(
  'MiraBrelService.Task.QueryTaskExecuteDetailService',
  { form: 'invoke', keys: `${scopeKeys} ${paging} order_column order_type`, whose: ofTask },
  (ask) => {
    // A store id leads to rows for clerks. Without one, `dealer_ids` leads to rows for stores, and
    // a call with neither gets companies.
    const [members, storeId] = [membersInScope(ask), ask.text('depot_ids')];
    if (storeId) return unitPage(ask, clerksIn(ask, storeId, members));
    return unitPage(ask, (ask.text('dealer_ids') ? storesOf : companiesOf)(ask, members));
  },
);

/** The same rows for editions without companies. */
service(
  'mira-service-mobile/api/mobile/viptask/app/details/user',
  {
    form: 'microservice',
    keys: `depotIds taskId userId ${paging} orderColumn orderType whBegDate? whEndDate? rebuyBegDate? rebuyEndDate?`,
    whose: { taskId: ofTask.task_id },
  },
  (ask) => {
    const [members, storeId] = [membersInScope(ask), ask.text('depotIds')];
    return unitPage(ask, storeId ? clerksIn(ask, storeId, members) : storesOf(ask, members));
  },
);

service(
  'MiraBrelService.Task.QueryRebuyBillService',
  { form: 'invoke', keys: `${scopeKeys} ${paging}`, whose: ofTask },
  (ask) => {
    const { db } = ask;
    const bills = [...boughtAgain(ask, membersInScope(ask)).values()].flat();
    // Sorted before paging, so that the pages run from the latest bill to the oldest across all
    // members.
    const { data, total } = ask.page(bills.sort((a, b) => b.soldAt.localeCompare(a.soldAt)));
    return {
      data: data.map((bill) => {
        const [store, member] = [byId(db.stores, bill.storeId)!, byId(db.members, bill.memberId)!];
        return {
          p0670_id: bill.id,
          bill_id: bill.code,
          department_id: store.id,
          department_user_id: store.code,
          department_name: store.name,
          vip_name: member.name,
          bill_create_date: bill.soldAt,
          sale_sum: round(credited(bill)),
          chlist: bill.lines.map((line) => {
            // The article, its style and its style colour must exist, while a missing colour or
            // size gives an empty name. The discount is a fraction of the tag price: 150 for a tag
            // of 200 is 0.75, and a tag price of 0 gives 1 instead of a division by zero.
            const sku = byId(db.skus, line.skuId)!;
            const style = byId(db.styles, sku.styleId)!;
            return {
              clothing_id: sku.id,
              style_id: sku.styleId,
              color_id: sku.colorId,
              stylever_id: sku.versionId,
              style_name: style.name,
              style_pic: byId(db.styleColors, sku.styleColorId)!.picture,
              color_name: byId(db.colors, sku.colorId)?.name ?? '',
              size_name: byId(db.sizes, sku.sizeId)?.name ?? '',
              billsub_nums: line.quantity,
              discount: line.tagPrice ? round(line.price / line.tagPrice) : 1,
              j_price: line.tagPrice,
              billsub_sprice: round(line.price),
            };
          }),
        };
      }),
      total,
    };
  },
);
