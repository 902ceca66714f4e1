import { managersOf } from '../../../stores/staff';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** The position of a store or an office, as proposed by a user who was there. */
export interface PositionProposal {
  id: string;
  /** The proposal is for a store or for an office; the other id is empty. */
  storeId: string;
  officeId: string;
  lng: number;
  lat: number;
  address: string;
  /** "0" waiting, "1" agreed, "2" refused. */
  state: string;
  createdBy: string;
  createdAt: string;
  /** Empty until the proposal is decided. */
  decidedBy: string;
  decidedAt: string;
}

declare module '../../../server/database' {
  interface Database {
    positionProposals: PositionProposal[];
  }
}

/** The states of each store's proposals, by store, the latest proposal first. */
const histories: Record<string, string> = { 101: '0121', 102: '1', 104: '21', 107: '0', 109: '0211', 112: '2' };

tables({
  positionProposals(db) {
    const office = db.users.find(({ code }) => code === 'office')!;
    const ofStores = Object.entries(histories).flatMap(([storeId, states], place) => {
      const store = db.stores.find(({ id }) => id === storeId)!;
      return [...states].map((state, at) => {
        // The store has the position of the latest agreed proposal. The others lie a little off.
        const off = at === states.indexOf('1') ? 0 : (at + 1) * 0.0012;
        return {
          storeId,
          officeId: '',
          // A store that has no position yet proposes this one.
          lng: Number(((store.lng ?? 120.48) + off).toFixed(4)),
          lat: Number(((store.lat ?? 30.08) + off).toFixed(4)),
          address: store.city + store.district + store.address,
          state,
          createdBy: managersOf(db, storeId)[0]!.id,
          createdAt: `${day(-1 - place - at * 40)} 11:20:00`,
          decidedBy: state === '0' ? '' : office.id,
          decidedAt: state === '0' ? '' : `${day(-place - at * 40)} 09:05:00`,
        };
      });
    });
    const [{ id: officeId, lng, lat, address }] = db.offices;
    const ofOffice = {
      storeId: '',
      officeId,
      lng,
      lat,
      address,
      state: '1',
      createdBy: office.id,
      createdAt: `${day(-200)} 10:10:00`,
      decidedBy: office.id,
      decidedAt: `${day(-199)} 09:30:00`,
    };
    return [...ofStores, ofOffice].map((proposal, at) => ({ id: String(8801 + at), ...proposal }));
  },
});
