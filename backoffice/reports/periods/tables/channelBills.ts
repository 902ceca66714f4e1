import type { Bill } from '../../../cashier/tables/selling';
import { tables } from '../../../server/database';
import { groupBy } from '../../../server/lookup';
import { random } from '../../../server/random';

/** A purchase that a store's member made elsewhere. It counts for the store and its clerks only in figures over all channels. */
interface ChannelBill extends Bill {
  /** "1" from the members' mall, "2" an NC order. */
  channel: '1' | '2';
}

declare module '../../../server/database' {
  interface Database {
    channelBills: ChannelBill[];
  }
}

tables({
  /** For every sixth sale in a store there is one in the members' mall at the same hour, for every twentieth an NC order. */
  channelBills(db) {
    const chance = random('channel bills');
    const sales = db.bills.filter(({ state, type, remark }) => state === 'settled' && type === 18 && !remark);
    return [...groupBy(sales, ({ storeId }) => storeId).values()].flatMap((ofStore) =>
      ofStore.flatMap((sale, at): ChannelBill[] => {
        const channel = chance.chance(1 / 6) ? '1' : chance.chance(1 / 20) ? '2' : undefined;
        // The goods come from another sale of the store, so that they differ from those sold at the same hour.
        const model = ofStore[at + 9];
        if (!channel || !model) return [];
        const id = `56${sale.id}`;
        const lines = model.lines.map((line, nth) => ({ ...line, id: `${id}${nth + 1}` }));
        const payments = [{ payType: 'WXPAY', amount: model.payments[0]!.amount }];
        return [{ ...sale, id, channel, code: `${channel === '1' ? 'HY' : 'NC'}${sale.code}`, lines, payments }];
      }),
    );
  },
});
