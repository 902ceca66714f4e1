/*
 * Lets a store write a transfer to another store, fill it with goods and send it off. The head is
 * saved first, which creates the transfer; then quantities are set for each SKU through the size
 * matrix, stock is checked, and `ship` moves the goods. Calls that change or send a transfer get
 * it from `transferOf` with 'open', so these stop working once it is shipped. The viewing calls at
 * the end use `toSee` or `seen` instead, which accept any state. Both lists share `listed`, and
 * differ in the states they ask for.
 */
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { styleColorRow } from '../../../goods/rows';
import { checkStock } from '../../shared/checking';
import { colorRows, matrixHeads, skuAsked } from '../../shared/matrix';
import { storeLabel } from '../../shared/rows';
import { showLines } from '../../shared/viewing';
import { checkQuantity, lineFor, ship, shortLines, transferOf } from '../moving';
import { headFields, lineRow, transferRow } from '../rows';
import { newTransfer, type Transfer } from '../tables/transfers';

const paged = 'pageIndex pageSize start end';
const everyStore = 'get_depot_id=-2';

/** The transfers of the store that a list asks for, the newest first. */
function listed(ask: Ask, states: Transfer['state'][]) {
  // The code is compared in lower case and without outer spaces. An empty one is part of each
  // code, so it filters nothing.
  const [code, styleId] = [ask.text('bill_id').trim().toLowerCase(), ask.text('style')];
  // For `bill_type`, 1 keeps the transfers without a notice and 2 those with one. Another value
  // such as -2 has no entry in the small table, and `?? true` then keeps them all.
  const found = ask.db.transfers
    .filter(({ fromStoreId, state }) => fromStoreId === ask.text('depot_id') && states.includes(state))
    // Open transfers for a notice are shipped from the notice's page, so they aren't in this list.
    .filter(({ noticeId, state }) => !noticeId || state !== 'open')
    .filter(({ noticeId }) => ({ 1: !noticeId, 2: Boolean(noticeId) })[ask.text('bill_type')] ?? true)
    .filter((one) => ask.during(one.date) && one.code.toLowerCase().includes(code))
    .filter(({ lines }) => !styleId || lines.some(({ skuId }) => byId(ask.db.skus, skuId)!.styleId === styleId))
    .sort((one, other) => other.date.localeCompare(one.date) || other.id.localeCompare(one.id));
  return pageOf(ask, found, (transfer) => transferRow(ask.db, transfer));
}

service(
  'B83D',
  {
    form: 'invokeOld',
    keys: [
      `${paged} depot_id ${everyStore} BILL_ID STYLE begdate enddate`,
      `start end depot_id ${everyStore} bill_id style begdate enddate`,
    ],
  },
  (ask) => listed(ask, ['open']),
);

service(
  'B6FE',
  {
    form: 'invokeOld',
    keys: [
      `${paged} depot_id ${everyStore} BILL_ID STYLE begdate enddate bill_type=-2 bill_type2=-2`,
      'start end depot_id begdate enddate style bill_id bill_type',
    ],
  },
  (ask) => listed(ask, ['shipped', 'received']),
);

service('B7XL', { form: 'invokeOld', keys: 'department_id' }, ({ db, store }) => {
  if (!store) throw new Refusal('店铺不存在');
  return { ...storeRow(db, store), department_name: storeLabel(db, store.id) };
});

/** The stores to which this store can send goods: those that sell one of its brands. */
service('BABC', { form: 'invokeOld', keys: `${paged} searchstr depot_id setbrand_same=1`, search: 'searchstr' }, (ask) => {
  const { db, store } = ask;
  // One shared brand is enough: brands 1 and 2 here and 2 and 3 there make a match. If the call
  // has no store, no brand can match and the list is empty. The search also finds the text
  // "[code]name" as a whole.
  const others = db.stores.filter(
    ({ id, kind, brandIds, code, name }) =>
      id !== store?.id &&
      kind === 'store' &&
      brandIds.some((brandId) => store?.brandIds.includes(brandId)) &&
      ask.matches(code, name, `[${code}]${name}`),
  );
  return pageOf(ask, others, (other) => ({ ...storeRow(db, other), department_name: storeLabel(db, other.id) }));
});

const head = 'BILL_ID SET_DEPARTMENT_NAME GET_DEPARTMENT_ID GET_DEPARTMENT_NAME BILL_STYLE_SORT BILL_REMARK BILL_SETDATE';
const consignee = 'BILL_CNEE BILL_CNEE_TEL BILL_CNEE_ADDR LOGITICS_ID LOGITICS_BILL';
const terms = 'BILL_SELLTYPE BACK_CALCTYPE BILL_BUSINESS_SORT';
const ofCity = 'depot_id bill_setdate get_department_id bill_style_sort bill_remark';

/** The fields of a transfer's head, by the phone's names for them. Fields that a call leaves out stay as they are. */
const fields = {
  bill_setdate: 'date',
  get_department_id: 'toStoreId',
  bill_style_sort: 'category',
  bill_remark: 'remark',
  bill_cnee: 'contact',
  bill_cnee_tel: 'tel',
  bill_cnee_addr: 'address',
  logitics_id: 'courierId',
  logitics_bill: 'courierNo',
  bill_selltype: 'sellType',
  back_calctype: 'backCalcType',
  bill_business_sort: 'businessSort',
} as const satisfies Record<string, keyof Transfer>;

function checkReceiver(db: Database, fromStoreId: string, toStoreId: string): void {
  // Zero, an empty text and a text that isn't a number all count as no choice made.
  if (!Number(toStoreId)) throw new Refusal('请选择收货店铺');
  // Refuses an unknown id, and also an entry in `stores` of another kind.
  if (byId(db.stores, toStoreId)?.kind !== 'store') throw new Refusal('收货店铺不存在');
  if (toStoreId === fromStoreId) throw new Refusal('收货店铺不能是本店');
}

service(
  'B83F',
  {
    form: 'invokeOld',
    keys: [
      `depot_id ${head} ${consignee} ${terms} P0670_ID? SET_DEPARTMENT_ID?`,
      `bill_id=0 p0670_id=0 set_department_name get_department_name ${ofCity}`,
      `p0670_id set_department_id ${ofCity}`,
    ],
  },
  (ask) => {
    const { db, user, store, text, params } = ask;
    if (!store) throw new Refusal('没有所属店铺，不能调拨');
    // The forms of this call spell their names in different cases, while `fields` has them in
    // lower case.
    const sent = new Set(Object.keys(params).map((name) => name.toLowerCase()));
    // A "0" is stored as an empty text. `headFields` shows an empty courier as 0 and the phone
    // sends that back, so otherwise "0" would be saved as a courier's id. The sending store isn't
    // among `fields`, so a call can't change it.
    const changes = Object.fromEntries(
      Object.entries(fields).flatMap(([name, field]) => (sent.has(name) ? [[field, text(name) === '0' ? '' : text(name)]] : [])),
    );
    // An id of "0", as the city form sends for a new bill, or an empty id means that the transfer
    // doesn't exist yet.
    const isNew = !Number(text('p0670_id'));
    // The receiver stays empty for now and is filled in by the changes below.
    const transfer = isNew ? { ...newTransfer(db.newId(), store.id, ''), createdBy: user.id } : transferOf(ask, 'open');
    // Stands before both the assignment and the push, so a refused receiver leaves an old transfer
    // untouched and adds no new one. The sender is read from the transfer, which for an old one is
    // the store saved on it.
    checkReceiver(db, transfer.fromStoreId, text('get_department_id'));
    Object.assign(transfer, changes);
    if (isNew) db.transfers.push(transfer);
    // Gives the id, not the readable code; later calls send it as `p0670_id`.
    return { V_BILL_NO: transfer.id };
  },
);

const ofBill = { form: 'invokeOld', keys: 'p0670_id depot_id' } as const;

service('B83B', ofBill, (ask) => headFields(ask.db, transferOf(ask, 'open')));

/** One row for each style and version. Each row also has the quantity of the whole transfer. */
service(
  'B834',
  { form: 'invokeOld', keys: ['depot_id p0670_id pageSize=100 start end', 'depot_id p0670_id start end'] },
  (ask) => {
    const { db, user } = ask;
    const { lines } = transferOf(ask, 'open');
    // Summed over all lines before the paging, so it is the same on each page.
    const total = lines.reduce((sum, { quantity }) => sum + quantity, 0);
    // A Map keeps the order of insertion, so the rows follow the first line of each style and
    // version, and paging is stable between calls.
    const styles = new Map<string, { styleColorId: string; price: number; quantity: number }>();
    for (const { skuId, quantity } of lines) {
      const { styleId, versionId, styleColorId, price } = byId(db.skus, skuId)!;
      // The first SKU of a group provides the colour and the price for the whole row. Two lines of
      // 2 and 3 pieces become one row of 5, and its amount is 5 times that price.
      const style = styles.get(styleId + versionId) ?? { styleColorId, price, quantity: 0 };
      styles.set(styleId + versionId, { ...style, quantity: style.quantity + quantity });
    }
    // Cuts the groups, not the lines, and `total` below counts the groups too.
    const rows = [...styles.values()].slice(ask.number('start'), ask.number('end'));
    return {
      total: styles.size,
      data: rows.map(({ styleColorId, price, quantity }) => ({
        ...styleColorRow(db, byId(db.styleColors, styleColorId)!, user),
        SELL_CODE: '0',
        BILLSUB_SPRICE: price,
        BILLSUB_NUMS: quantity,
        BILLSUB_SSUM: quantity * price,
        TOTAL_BILL_NUMS: total,
      })),
    };
  },
);

const ofLine = { form: 'invokeOld', keys: 'p0670_id style_id stylever_id sell_code' } as const;

/** The quantity of each SKU on a transfer, for the size matrix. */
const quantityIn = (transfer: Transfer) => {
  // Built once for each call, so the matrix needn't search the lines for each cell. A SKU that
  // isn't on the transfer shows 0.
  const quantities = new Map(transfer.lines.map(({ skuId, quantity }) => [skuId, quantity]));
  return (skuId: string) => quantities.get(skuId) ?? 0;
};

service('B342', ofLine, matrixHeads);
// Transfers within a city ask for the same rows, but with a code of their own.
for (const code of ['B341', 'BAJG']) service(code, ofLine, (ask) => colorRows(ask, quantityIn(transferOf(ask, 'open'))));

service(
  'miraBillsBusinessService.Bill.SaveSubMoveNotice',
  { form: 'invokeV3Java', keys: 'v1{ color_id size_id style_id stylever_id p0670_id nums }' },
  (ask) => {
    const transfer = transferOf(ask, 'open');
    // The number replaces the quantity of the line: 4 on a line of 3 gives 4, not 7. `lineFor`
    // adds the line if needed and refuses an id that is no SKU. A quantity of 0 leaves the line in
    // place, and `ship` drops it later.
    lineFor(ask.db, transfer, skuAsked(ask)?.id ?? '').quantity = checkQuantity(ask.number('nums'));
  },
);

service('B82X', { form: 'invokeOld', keys: 'p0670_id style_id stylever_id depot_id? sell_code' }, (ask) => {
  const transfer = transferOf(ask, 'open');
  // Keeps a line if its style or its version differs, so all colours and sizes of the named pair
  // go together.
  const left = transfer.lines.filter(({ skuId }) => {
    const { styleId, versionId } = byId(ask.db.skus, skuId)!;
    return styleId !== ask.text('style_id') || versionId !== ask.text('stylever_id');
  });
  // The same length means that nothing matched.
  if (left.length === transfer.lines.length) throw new Refusal('单据中没有该商品');
  transfer.lines = left;
});

service('B82W', { form: 'invokeOld', keys: 'p0670_id' }, (ask) => {
  const transfer = transferOf(ask, 'open');
  // Nothing has to be put back, because an open transfer hasn't taken any stock yet.
  ask.db.transfers = ask.db.transfers.filter((one) => one !== transfer);
});

function refuseShort(ask: Ask, held: 'onHand' | 'free', refusal: string): void {
  // Only the first short line is named in the message, even if there are more.
  const [short] = shortLines(ask, transferOf(ask, 'open'), held);
  if (short) throw new Refusal(`${refusal}：${short.style_name} ${short.color_name} ${short.size_name}`);
}

// Counts only free stock, where the check below counts all pieces on hand. With 5 on hand, 2 of
// them promised and 4 wanted, this one refuses and the other passes.
service('miraBillsBusinessService.Bill.CheckChannelStock', { form: 'invokeV3Java', keys: 'v1{ p0670_id check_type=0 }' }, (ask) =>
  refuseShort(ask, 'free', '有商品已被全渠道订单占用，库存不足'),
);

checkStock({
  // Stock-takes register with `checkStock` under the same key, so the id is looked up among the
  // transfers.
  concerns: ({ db, text }) => byId(db.transfers, text('p0670_id')),
  check: (ask) => refuseShort(ask, 'onHand', '库存不足'),
});

// `ship` tests the free stock again, since the checks above are calls of their own and the stock
// can change in between.
service('B832', { form: 'invokeOld', keys: 'p0670_id remark?' }, (ask) => ship(ask, transferOf(ask, 'open'), 'free'));

/** The transfer that a call names, for a page that only shows it: both stores may look. */
const seen = ({ db, text }: Ask): Transfer | undefined => byId(db.transfers, text('p0670_id'));

/**
 * Unlike `transferOf`, this doesn't ask for a state, so shipped and received transfers can be
 * shown as well.
 */
function toSee(ask: Ask): Transfer {
  const transfer = seen(ask);
  if (!transfer) throw new Refusal('单据不存在');
  return transfer;
}

for (const code of ['BCOQ', 'BCP0', 'B846', 'BC9G', 'B6KZ']) service(code, ofBill, (ask) => transferRow(ask.db, toSee(ask)));

const wholeBill = 'p0670_id depot_id pageIndex=1 pageSize=1000000 start=0 end=1000000';
for (const code of ['BCW9', 'BCUW']) {
  service(code, { form: 'invokeOld', keys: wholeBill }, (ask) => {
    // The answer holds all lines of the transfer; the paging fields of the call aren't read.
    const lines = toSee(ask).lines.map((line) => lineRow(ask, line));
    return { total: lines.length, data: lines };
  });
}

// Gives undefined when the id names no transfer, where `toSee` would refuse.
showLines((ask) => seen(ask)?.lines.map((line) => lineRow(ask, line)));
