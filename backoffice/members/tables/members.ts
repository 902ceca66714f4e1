import { tables, type Database } from '../../server/database';
import { day } from '../../server/days';
import { mobileNumber, personName } from '../../clerks/names';
import { createProfile, type Profile } from '../archive/profile';
import { random } from '../../server/random';

export interface CardType {
  id: string;
  name: string;
  /** How much a member must have spent in all to get the card, in yuan. */
  from: number;
  markColor: string;
}

/** A customer with a member record. The figures of the member's purchases aren't stored here, they follow from the bills. */
export interface Member extends Partial<Profile> {
  id: string;
  /** Empty when the member has no card. */
  cardNo: string;
  name: string;
  mobile: string;
  /** "0" unknown, "1" male, "2" female. */
  sex: string;
  photo: string;
  birthday: string;
  storeId: string;
  /** The clerk who looks after this member; empty: the member is in the store's public pool. */
  clerkId: string;
  cardTypeId: string;
  points: number;
  /** In yuan. */
  walletBalance: number;
  joinedOn: string;
  cardIssuedOn: string;
  active: boolean;
  /** Ids of the users who follow this member. */
  followerIds: string[];
  /** The member's id in WeChat; empty when the member isn't bound there. */
  openId: string;
  isTmall: boolean;
  province: string;
  city: string;
  district: string;
  address: string;
  remark: string;
  /** How recently, how often, how much and how widely the member buys, 0 to 5 each. */
  r: number;
  f: number;
  i: number;
  m: number;
  qq?: string;
  email?: string;
  wechat?: string;
  jobCode?: string;
  idCardNo?: string;
  /** The card number of the member who introduced this one. */
  introducerCardNo?: string;
  children?: { name: string; sex: string; birthday: string; height: string }[];
}

declare module '../../server/database' {
  interface Database {
    cardTypes: CardType[];
  }
}

tables({
  cardTypes: () => [
    { id: '51', name: '普卡', from: 0, markColor: '#9aa5b1' },
    { id: '52', name: '银卡', from: 1500, markColor: '#8fa3bf' },
    { id: '53', name: '金卡', from: 4000, markColor: '#d4a24c' },
    { id: '54', name: '铂金卡', from: 9000, markColor: '#6f7f95' },
    { id: '55', name: '黑金卡', from: 18000, markColor: '#2f2f35' },
  ],
});

/** The demo members as they joined. Cards, points and marks follow from their purchases later. */
export function enrolMembers(db: Database): Member[] {
  const chance = random('members');
  const profiles = random('profiles');
  const stores = db.stores.filter((store) => store.kind === 'store');
  const clerks = new Map(
    stores.map((store) => [store.id, db.users.filter((user) => user.storeId === store.id && !user.hasLeft)]),
  );
  const year = new Date().getFullYear();
  const joinedDays = Array.from({ length: 1500 }, (_, ago) => day(-ago));

  return Array.from({ length: 5000 }, (_, at) => {
    const store = stores[at % stores.length]!;
    const id = String(70001 + at);
    const sex = chance.chance(0.02) ? '0' : chance.chance(0.78) ? '2' : '1';
    // Some members joined this week. The others joined over the last four years.
    const joinedOn = joinedDays[at % 50 === 0 ? chance.between(0, 7) : chance.between(8, 1499)]!;
    const month = chance.between(1, 12);
    const date = chance.between(1, month === 2 ? 28 : 30);
    const cardOf = (place: number) => (place % 40 === 39 ? '' : String(80000000 + place * 13));
    return {
      ...(profiles.chance(0.7) && createProfile(profiles, store.city)),
      // The introducers are among the first members of each store.
      introducerCardNo: at >= 60 && profiles.chance(0.03) ? cardOf(at % 60) : '',
      id,
      cardNo: cardOf(at),
      name: personName(chance, sex),
      mobile: at % 60 === 59 ? '' : mobileNumber(chance, 5000 + at),
      sex,
      photo: at % 3 === 0 ? `VIP/${id}.svg` : '',
      birthday: `${year - chance.between(19, 62)}-${String(month).padStart(2, '0')}-${String(date).padStart(2, '0')}`,
      storeId: store.id,
      clerkId: chance.chance(0.1) ? '' : chance.pick(clerks.get(store.id)!).id,
      cardTypeId: '51',
      points: 0,
      walletBalance: chance.chance(0.08) ? chance.between(1, 20) * 100 : 0,
      joinedOn,
      cardIssuedOn: joinedOn,
      active: !chance.chance(0.03),
      followerIds: [],
      openId: chance.chance(0.33) ? `wx_${id}` : '',
      isTmall: chance.chance(0.1),
      province: store.province,
      city: store.city,
      district: store.district,
      address: '',
      remark: '',
      r: 0,
      f: 0,
      i: 0,
      m: 0,
    };
  });
}
