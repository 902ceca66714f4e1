import { type Database } from '../../server/database';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { random } from '../../server/random';
import type { PhotoShowLog } from '../photoshows/tables/photoShows';

const shared = '3';

/** Photo shows that clerks have sent to customers: those that led to a sale, and recent ones. */
export function demoShares(db: Database): PhotoShowLog[] {
  const share = (photoShowId: string, userId: string, at: string) => ({ photoShowId, kind: shared, userId, at });
  const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
  return [
    ...db.deals
      .filter(({ photoShowId }) => photoShowId)
      .map(({ id, photoShowId, clerkId }) => share(photoShowId, clerkId, `${byId(db.bills, id)!.soldAt.slice(0, 10)} 09:40:00`)),
    ...clerks.flatMap(({ id }) => {
      const chance = random(`shares ${id}`);
      return [0, 0, 1, 2, 4, 9].flatMap((ago) => {
        const morning = `${day(-ago)} 10:${chance.between(10, 59)}:00`;
        const at = morning < now() ? morning : now();
        const known = db.photoShows.filter(({ createdAt }) => createdAt < at);
        return known.length ? share(chance.pick(known).id, id, at) : [];
      });
    }),
  ];
}

/** One time that somebody opened a photo show which a clerk had sent. */
interface ShareRead {
  /** The reader's id in WeChat. */
  openId: string;
  nickname: string;
  /** Empty: the reader isn't a member. */
  memberId: string;
  at: string;
}

const strangers = ['晚风', '小鱼儿', '橙子汽水', '云朵', 'Coco', '一棵树', '阿May', '南方有雨'].map((nickname, nth) => ({
  openId: `wx_guest_${nth}`,
  nickname,
  memberId: '',
}));

export const sharesOf = (db: Database, clerkId: string): PhotoShowLog[] =>
  db.photoShowLogs.filter(({ kind, userId }) => kind === shared && userId === clerkId);

/** Makes up the readers of a sent photo show: members of the clerk's store, and strangers. There are always some. */
function readsAfter(db: Database, { photoShowId, userId, at }: PhotoShowLog): ShareRead[] {
  const chance = random(`readers ${photoShowId} ${userId} ${at.slice(11)}`);
  const storeId = byId(db.users, userId)?.storeId;
  const members = db.members
    .filter((member) => member.storeId === storeId && member.openId)
    .map(({ id, openId, name }) => ({ openId, nickname: name, memberId: id }));
  const readers = new Set(
    Array.from({ length: chance.between(1, 6) }, () => chance.pick(members.length && chance.chance(0.6) ? members : strangers)),
  );
  const isOld = at.slice(0, 10) < day();
  return [...readers].flatMap((reader) =>
    Array.from({ length: isOld ? chance.between(1, 3) : 1 }, (_, nth) => ({
      ...reader,
      at: isOld ? `${at.slice(0, 10)} ${20 + nth}:${chance.between(10, 59)}:00` : at,
    })),
  );
}

/** Each time that somebody opened a photo show which this clerk had sent, the latest first. */
export function readsOf(db: Database, photoShowId: string, clerkId: string): ShareRead[] {
  // A customer who bought something through the photo show must have opened it.
  const bought = db.deals
    .filter((deal) => deal.photoShowId === photoShowId && deal.clerkId === clerkId)
    .flatMap(({ id }) => {
      const { memberId, soldAt } = byId(db.bills, id)!;
      const member = byId(db.members, memberId);
      return member ? [{ openId: member.openId || `wx_${memberId}`, nickname: member.name, memberId, at: soldAt }] : [];
    });
  const shares = sharesOf(db, clerkId).filter((share) => share.photoShowId === photoShowId);
  return [...bought, ...shares.flatMap((share) => readsAfter(db, share))].sort((a, b) => b.at.localeCompare(a.at));
}
