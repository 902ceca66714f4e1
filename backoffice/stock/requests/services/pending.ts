// Goods that a store has marked on the goods pages, and that aren't part of a request yet.
import { styleColorRow } from '../../../goods/rows';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { addBill, billAsked, headRow, storeAsked, submit, totalsOf } from '../bills';
import { partnersOf, replenishmentTypes } from '../tables/requests';

/**
 * Keeps a store's marked SKUs in `db.pendingSkus` and turns them into a submitted bill. Marks are
 * separated by store and by `op_type`, where '2' leads to a return and any other value to a
 * request for goods. The reading calls, the deletion and the saving all select their marks through
 * `pendingOf`. Saving puts all marks of the kind on one bill, submits it and then clears them.
 */
const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const form = 'invoke';

service(`${api}/Mobile_Input_DemandReturn`, { form, keys: 'department_id op_data op_type' }, (ask) => {
  const { db, text, json } = ask;
  const { id: storeId } = storeAsked(ask);
  const kind = text('op_type');
  for (const { clothing_id: skuId, num } of json('op_data') ?? []) {
    if (!byId(db.skus, skuId)) throw new Refusal(`没有找到商品：${skuId}`);
    // The old mark goes first, so a new number replaces it instead of adding to it. If 3 pieces
    // are marked, sending 5 leaves 5, and sending 0 leaves no mark at all.
    db.pendingSkus = db.pendingSkus.filter((one) => !(one.storeId === storeId && one.kind === kind && one.skuId === skuId));
    if (Number(num) > 0) db.pendingSkus.push({ storeId, kind, skuId, quantity: Number(num) });
  }
});

/** The goods that the store has marked for this kind of bill. If the call names a style colour, only goods of this one. */
function pendingOf(ask: Ask) {
  const { db, text } = ask;
  const { id } = storeAsked(ask);
  return db.pendingSkus
    .filter(({ storeId, kind }) => storeId === id && kind === text('op_type'))
    .map((one) => ({ ...one, styleColorId: byId(db.skus, one.skuId)!.styleColorId }))
    .filter(({ styleColorId }) => !text('stycolver_id') || styleColorId === text('stycolver_id'));
}

service(`${api}/Mobile_Output_DemandReturnQuery`, { form, keys: 'pageindex pagesize=50 department_id op_type' }, (ask) => {
  // Marks are kept by SKU but shown by style colour: 2 pieces in one size and 1 in another give a
  // single row with 3.
  const groups = new Map<string, number>();
  for (const { styleColorId, quantity } of pendingOf(ask)) groups.set(styleColorId, (groups.get(styleColorId) ?? 0) + quantity);
  const { db, user } = ask;
  const rowOf = ([id, quantity]: [string, number]) => ({
    ...styleColorRow(db, byId(db.styleColors, id)!, user),
    req_num: quantity,
  });
  return pageOf(ask, [...groups], rowOf, 0);
});

const groupKeys = 'department_id op_type stycolver_id';
service(`${api}/Mobile_Output_DemandReturn_QueryDetail`, { form, keys: groupKeys }, (ask) =>
  pendingOf(ask).map(({ skuId, quantity }) => ({ CLOTHING_ID: skuId, REQ_NUM: quantity })),
);

service(`${api}/Mobile_Input_DelDemandReturn`, { form, keys: groupKeys }, (ask) => {
  // `pendingOf` returns copies, so the stored marks can't be found by identity. They are matched
  // by SKU, and by store and kind too, since the same SKU may be marked elsewhere.
  const removed = new Set(pendingOf(ask).map(({ skuId }) => skuId));
  const isRemoved = (one: { storeId: string; kind: string; skuId: string }) =>
    one.storeId === storeAsked(ask).id && one.kind === ask.text('op_type') && removed.has(one.skuId);
  ask.db.pendingSkus = ask.db.pendingSkus.filter((one) => !isRemoved(one));
});

service(`${api}/Mobile_Input_SaveDemandReturn`, { form, keys: 'department_id op_type' }, (ask) => {
  const { db, text } = ask;
  const pending = pendingOf(ask);
  if (!pending.length) throw new Refusal('没有待提交的商品');
  const { id: storeId } = storeAsked(ask);
  // The call names no warehouse, so the first of the store's partners is taken, as the receiver of
  // a return or the sender of a request.
  const warehouseId = partnersOf(db, storeId)[0]!.id;
  const lines = pending.map(({ skuId, quantity }) => ({ skuId, quantity, sellCode: '10', remark: '' }));
  const category = db.goodsCategories[1]!.name;
  const bill = addBill(
    ask,
    text('op_type') === '2'
      ? { kind: 'return', storeId, fromStoreId: storeId, toStoreId: warehouseId, type: '1', category, lines }
      : {
          kind: 'replenishment',
          storeId,
          fromStoreId: warehouseId,
          toStoreId: storeId,
          sellType: replenishmentTypes[0],
          category,
          lines,
        },
  );
  submit(bill);
  // This call takes no style colour, so the bill holds every mark of this store and kind, and
  // exactly those are cleared. Marks of the other kind stay.
  db.pendingSkus = db.pendingSkus.filter((one) => one.storeId !== storeId || one.kind !== text('op_type'));
  return [{ P0670_ID: bill.id }];
});

service(`${api}/Mobile_Output_SaveResult`, { form, keys: 'P0670_ID' }, (ask) => {
  // `billAsked` checks the kind, so it is read from the bill itself. For an unknown ID the
  // fallback merely gives `billAsked` a kind with which to refuse.
  const kind = byId(ask.db.stockRequests, ask.text('P0670_ID'))?.kind ?? 'return';
  const bill = billAsked(ask, kind);
  return [{ ...headRow(ask.db, bill), ...totalsOf(ask.db, bill) }];
});
