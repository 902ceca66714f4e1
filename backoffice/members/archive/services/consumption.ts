/*
 * Serves the part of a member's archive about her style, sizes, spending and service problems.
 * Descriptions and sizes lie in two records on the member, keyed by lower-case column names, and
 * are answered under upper-case ones. Spending is worked out from her bills on each call and
 * stored nowhere. Service problems are rows of their own, kept through the helpers that the other
 * archive lists use.
 */
import { figures, salesAmong } from '../../../reports/figures';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { billsOf, memberOf } from '../../detail/member';
import { salesRow } from '../../detail/spending';
import { dropRow, keepRow, ownRows } from '../rows';

const topic = 'keloBrelService.service_collection';
const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';

const sizeFields = ['vip_topsize', 'vip_bottomsize', 'vip_shoesize', 'vip_bodysize'];
/**
 * Ten sizes, from 35 to 44, where the id is the number itself.
 */
const shoeSizes = Array.from({ length: 10 }, (_, at) => ({ id: String(35 + at), name: `${35 + at}码` }));
const columns = ['vip_colourtype', 'vip_bodytype', 'vip_dressstyle', 'vip_matchadvice'];

service(`${topic}.QueryDedicatedFileService`, { form: 'invoke', keys: 'vip_id' }, (ask) => {
  // A new member has no descriptions yet. The default and the `''` below make each column appear
  // in the answer all the same.
  const { descriptions = {} } = memberOf(ask);
  return [Object.fromEntries(columns.map((name) => [name.toUpperCase(), descriptions[name] ?? '']))];
});

service(`${topic}.UpdateDedicatedFileService`, { form: 'invoke', keys: 'vip_id column content' }, (ask) => {
  const member = memberOf(ask);
  const [column, content] = [ask.text('column'), ask.text('content')];
  // The two lists decide which record a column belongs to and keep other names out of the member.
  // Spreading copes with a record that doesn't exist yet and keeps the other columns.
  if (columns.includes(column)) member.descriptions = { ...member.descriptions, [column]: content };
  else if (sizeFields.includes(column)) member.sizeIds = { ...member.sizeIds, [column]: content };
  else throw new Refusal(`没有字段${column}`);
});

service(`${q71}/Q71_Output_VipFourSize`, { form: 'invoke', keys: 'vip_code' }, (ask) => {
  const { sizeIds = {} } = memberOf(ask);
  // Clothes and shoes share one list, and `find` takes the first match, so an id of `db.sizes`
  // that equals a shoe size would win over it.
  const sizes = [...ask.db.sizes, ...shoeSizes];
  return [
    Object.fromEntries(
      sizeFields.flatMap((field) => [
        [field.toUpperCase(), sizeIds[field] ?? ''],
        [`${field.toUpperCase()}_NAME`, sizes.find(({ id }) => id === sizeIds[field])?.name ?? ''],
      ]),
    ),
  ];
});

service(`${q71}/Q71_Output_VipSizeList`, { form: 'invoke', keys: '' }, ({ db }) =>
  [...db.sizes, ...shoeSizes].map(({ id, name }) => ({ DICT_ID: id, DICT_NAME: name })),
);

service(
  'miraBillsVipService.vip.archives.QueryVipConsumptionInforById',
  {
    form: 'invokeV3Java',
    keys: 'v1{ vipcode vip_id depot_id }',
  },
  (ask) => {
    // The dates below rely on the latest bill coming first: `bought[0]` is the last purchase and
    // `at(-1)` the first.
    const bills = billsOf(ask);
    const all = salesRow(bills);
    // Returns must not count as a first or last purchase, whereas the sums are made from all
    // bills.
    const bought = salesAmong(bills);
    // Without purchases the dates and the store are empty. The 0 in `Math.max` keeps the highest
    // bill from becoming -Infinity when there are no bills, or negative when there are only
    // returns.
    return {
      first_buy_date: bought.at(-1)?.soldAt.slice(0, 10) ?? '',
      last_buy_date: bought[0]?.soldAt.slice(0, 10) ?? '',
      last_buy_depot: byId(ask.db.stores, bought[0]?.storeId ?? '')?.name ?? '',
      buy_sums: all.bill_fsums,
      buy_times: all.buy_num,
      buy_nums: all.sale_num,
      avg_bill_sums: all.kdj,
      avg_rate: all.avg_discount,
      year_buy_sums: figures(bills.filter(({ soldAt }) => soldAt >= day(-365))).amount,
      max_bill_sums: Math.max(0, ...bills.map((bill) => figures([bill]).amount)),
    };
  },
);

// ------------------------------------------------------------------------------------------------ Service problems

service('com.kelo.app.service.spend.QueryQuesPageService', { form: 'invoke', keys: 'vip_id pageindex pagesize' }, (ask) =>
  ask.page(
    ownRows(ask, ask.db.serviceProblems)
      .reverse()
      .map(({ id, problem, solution }) => ({ p1043_id: id, service_problem: problem, service_solution: solution })),
  ),
);

// Both services share a handler and differ in the id: adding fixes it at 0, which `keepRow` takes
// as a new row. Only changing refers to an existing row, so only there is `whose` given; spreading
// `false` adds nothing.
for (const name of ['Add', 'Update']) {
  service(
    `${topic}.${name}ServeProblemService`,
    {
      form: 'invoke',
      keys: `vip_id ${name === 'Add' ? 'p1043_id=0' : 'p1043_id'} service_problem service_solution`,
      ...(name === 'Update' && { whose: { p1043_id: 'serviceProblems' } }),
    },
    (ask) => {
      const [problem, solution] = [ask.text('service_problem'), ask.text('service_solution')];
      if (!problem || !solution) throw new Refusal('问题和解决方案不能为空');
      // Both texts are replaced together. An id from another member's row is refused as deleted,
      // because `keepRow` searches only the rows of the member named in the call.
      keepRow(ask, ask.db.serviceProblems, ask.text('p1043_id'), { problem, solution });
    },
  );
}

// The call names no member, so the row is found by its id alone, and `whose` says to which table
// that id belongs.
service(
  'com.kelo.app.service.spend.VipZsDelService',
  { form: 'invoke', keys: 'p1043_id', whose: { p1043_id: 'serviceProblems' } },
  ({ db, text }) => dropRow(db.serviceProblems, text('p1043_id')),
);
