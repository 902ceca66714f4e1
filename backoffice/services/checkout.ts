/*
 * Answers the calls that take an open bill through checkout: locking it, checking its lines and
 * stock, and recording a distributor. The handlers that concern a bill fetch it through `openBill`
 * first, so a bill that is unknown or no longer open is refused before anything is read or
 * changed. Changes are made on the bill object in `db.bills` itself. The list of cashier's buttons
 * goes by the caller's store and needs no bill.
 */
import { byId } from '../data/lookup';
import { channelStock, stockOf } from '../data/shelves';
import { lineRow } from '../rows';
import { Refusal, service, type Ask } from '../service';

/** The open bill that a call names. */
export function openBill({ db, text }: Ask) {
  const bill = byId(db.bills, text('bill_id'));
  // The `?.` gives an unknown id the same refusal as a bill in another state.
  if (bill?.state !== 'open') throw new Refusal('单据已不存在');
  return bill;
}

service('BBJ7', (ask) => ({ bill_id: openBill(ask).id }));

service('miraBillsCheckoutService.CheckOutUpdateLock', (ask) => {
  // Only the text "1" locks the bill; any other text unlocks it.
  openBill(ask).locked = ask.text('bill_lock') === '1';
});

service('miraBillsCheckoutService.CheckOutCancel', (ask) => {
  openBill(ask).locked = false;
});

service('miraBillsCheckoutService.CheckOutCheckInfo', (ask) => {
  if (!openBill(ask).lines.length) throw new Refusal('请先添加商品');
});

service('B475', (ask) => openBill(ask).lines.map((line) => lineRow(ask.db, line, ask.user)));

service('Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo', (ask) => {
  const bill = openBill(ask);
  return bill.lines.map((line) => {
    const stock = stockOf(ask.db, bill.storeId, line.skuId);
    return {
      CLOTHING_ID: line.skuId,
      BILLSUB_NUMS: line.quantity,
      BILLSUB_FREE: line.isGift ? 1 : 0,
      DEPOT_STOCKNUMS: stock.onHand,
      DEPOT_STOCKAVANUMS: stock.free,
      ORGAN_STOCKNUMS: channelStock(ask.db, line.skuId),
    };
  });
});

/** `ISOAGAN_SEND` 1: the store lacks goods that other stores can send. */
for (const name of ['miraBillsCheckoutService.CheckOutStock', 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Check_CheckOutStock']) {
  service(name, (ask) => {
    const { db } = ask;
    const bill = openBill(ask);
    const missing = bill.lines.filter((line) => stockOf(db, bill.storeId, line.skuId).free < line.quantity);
    // One line that can't be sent refuses the whole bill, so an answer of 1 means that each short
    // line passed the test. With 1 free and 3 on the line, a channel stock of 5 gives 1, but a
    // channel stock of 2 is refused.
    for (const line of missing) {
      const canSend = byId(db.stores, bill.storeId)!.channelId > 0 && channelStock(db, line.skuId) >= line.quantity;
      if (!canSend) throw new Refusal(`库存不足：${line.skuId}`);
    }
    return { ISOAGAN_SEND: missing.length ? 1 : 0 };
  });
}

// Without a store, `store?.id` is undefined and the list comes out empty.
service('BBZB', ({ db, store }) =>
  db.cashierButtons.filter((button) => button.storeId === store?.id).map((button) => ({
    FUNCTION_CODE: button.code,
    FUNCTION_CLOSE: button.shown ? '1' : '0',
    FUNCTION_MAKEUP_CLOSE: button.shownInMakeup ? '1' : '0',
  })));

service('MiraBrelService.drp.background.common.SaveDetailPreService', (ask) => {
  openBill(ask).distributorId = ask.text('user_id');
  return 1;
});
