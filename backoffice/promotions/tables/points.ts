import { tables, type Database } from '../../server/database';
import { day, dayText } from '../../server/days';

export interface PointsChange {
  id: string;
  memberId: string;
  storeId: string;
  /** Empty: the points don't come from a sale. */
  billId: string;
  /** Below 0: points were taken. */
  points: number;
  date: string;
  reason: string;
}

declare module '../../server/database' {
  interface Database {
    /**
     * All changes of points except those by sales, which `pointsRecord` reads from the bills. Code that adds a change also has to
     * change the member's `points`.
     */
    pointsChanges: PointsChange[];
  }
}

const birthdayPoints = 200;
const daysToUseThem = 30;

/**
 * Holders of the better cards get points on their birthday. These points have all expired in the demo, since a demo member's
 * `points` only count purchases.
 */
function lapsedGifts(db: Database): PointsChange[] {
  const betterCards = db.cardTypes.filter(({ from }) => from > 0).map(({ id }) => id);
  const holders = db.members.filter(({ cardTypeId }) => betterCards.includes(cardTypeId));
  const thisYear = new Date().getFullYear();
  const today = day();

  return holders.flatMap(({ id: memberId, storeId, birthday, cardIssuedOn }) =>
    [thisYear - 1, thisYear].flatMap((year) => {
      const [, month, date] = birthday.split('-').map(Number);
      const [given, lapsed] = [0, daysToUseThem].map((later) => dayText(new Date(year, month - 1, date + later)));
      if (given < cardIssuedOn || lapsed > today) return [];
      const gift = { memberId, storeId, billId: '' };
      return [
        { ...gift, id: `${memberId}${year}1`, points: birthdayPoints, date: given, reason: '生日赠送' },
        { ...gift, id: `${memberId}${year}2`, points: -birthdayPoints, date: lapsed, reason: '赠送积分到期' },
      ];
    }),
  );
}

tables({ pointsChanges: lapsedGifts });
