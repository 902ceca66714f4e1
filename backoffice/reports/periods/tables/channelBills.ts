import type { Bill } from '../../../cashier/tables/selling';
import { tables } from '../../../server/database';
import { groupBy } from '../../../server/lookup';
import { random } from '../../../server/random';

/** What a store's members bought elsewhere. It counts for the store and its clerks over all channels, not in the store's own figures. */
interface ChannelBill extends Bill {
  /** "1" the members' mall, "2" an NC order. */
  channel: '1' | '2';
}

declare module '../../../server/database' {
  interface Database {
    channelBills: ChannelBill[];
  }
}

tables({
  /** For every sixth sale in a store one of the same hour in the mall, for every twentieth an NC order. */
  channelBills(db) {
    const chance = random('channel bills');
    const sales = db.bills.filter(({ state, type, remark }) => state === 'settled' && type === 18 && !remark);
    return [...groupBy(sales, ({ storeId }) => storeId).values()].flatMap((ofStore) =>
      ofStore.flatMap((sale, at): ChannelBill[] => {
        const channel = chance.chance(1 / 6) ? '1' : chance.chance(1 / 20) ? '2' : undefined;
        // Other goods than those that were sold beside it in the store.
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
