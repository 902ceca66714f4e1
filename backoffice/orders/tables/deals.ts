import type { Address } from '../../cashier/tables/addresses';
import { tables, type Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { random } from '../../server/random';
import { someConsignee, someParcelNumber } from './parcels';

interface Parcel {
  /** "无": the goods were handed over without a courier. */
  courierId: string;
  courierNo: string;
}

/** A line of the bill that another store ships. */
interface ChannelLine {
  lineId: string;
  storeId: string;
  /** Missing until the goods are on their way. */
  parcel?: Parcel;
}

/** A sale that a customer made in the store's WeChat shop, through goods that a clerk had shared. */
export interface Deal {
  /** The id of the deal's bill. */
  id: string;
  clerkId: string;
  storeId: string;
  photoShowId: string;
  consignee: Address;
  remark: string;
  /** The lines that other stores ship. The store itself ships all others, in one parcel. */
  channelLines: ChannelLine[];
  shipment?: Parcel & { remark: string; photos: string[]; shippedAt: string };
}

declare module '../../server/database' {
  interface Database {
    deals: Deal[];
  }
}

/** For each of a clerk's demo deals, the newest first: who ships its lines, and whether the goods are on their way. */
const kinds = [
  ['store', false],
  ['both', false],
  ['channel', false],
  ['store', true],
  ['both', true],
  ['channel', true],
] as const;

function dealsOf(db: Database, clerkId: string): Deal[] {
  const chance = random(`deals ${clerkId}`);
  const today = day();
  const sales = db.bills.filter(
    ({ state, soldAt, clerkShares, memberId, payments }) =>
      state === 'settled' &&
      clerkShares[0]?.clerkId === clerkId &&
      memberId &&
      soldAt < today &&
      payments[0]?.payType === 'WXPAY',
  );
  return sales.slice(0, kinds.length).map(({ id, storeId, memberId, lines, soldAt }, at) => {
    const [shipper, isDone] = kinds[at]!;
    const parcel = (courierId = chance.pick(db.couriers).id) => ({ courierId, courierNo: someParcelNumber(chance, courierId) });
    const sender = db.stores.find((store) => store.channelId > 0 && store.id !== storeId)!;
    const { name: contact, mobile: tel } = byId(db.members, memberId)!;
    const byChannel = { store: [], both: lines.slice(1), channel: lines }[shipper];
    const shipment = { ...parcel(), remark: '已核对尺码，随包裹附赠衣架', photos: [`Style/Original/waybill-${id}.svg`] };
    return {
      id,
      clerkId,
      storeId,
      photoShowId: at % 3 === 2 ? '' : `8${id}`,
      consignee: { ...someConsignee(chance), contact, tel },
      remark: at % 2 ? '' : '周末在家，请周六送到',
      channelLines: byChannel.map((line) => ({ lineId: line.id, storeId: sender.id, parcel: isDone ? parcel() : undefined })),
      shipment: isDone && shipper !== 'channel' ? { ...shipment, shippedAt: `${soldAt.slice(0, 10)} 22:10:00` } : undefined,
    };
  });
}

tables({
  deals: (db) => db.users.flatMap(({ id, storeId }) => (byId(db.stores, storeId)?.channelId ? dealsOf(db, id) : [])),
});
