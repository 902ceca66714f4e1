/*
 * Declares the tables of a member's archive and fills them with demo rows. Except for the fixed
 * list of activities, each builder starts from `db.members`, keeps those with a high enough `f`,
 * and uses the position `at` in this filtered list to vary the rows. Where rows have an `id`, it
 * comes from a base number for the table plus this position. Most dates count from today, so the
 * demo doesn't grow old. The liked and joined activities also read `memberActivities`.
 */
import { personName } from '../../../clerks/names';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/**
 * The base of rows that have an id of their own and belong to one member. `LikedActivity` doesn't
 * extend it, because its rows carry no id, only the member and the activity.
 */
interface OfMember {
  id: string;
  memberId: string;
}

interface MemberPhoto extends OfMember {
  path: string;
  createdAt: string;
}

interface FamilyMember extends OfMember {
  name: string;
  /** The relation in words: 孩子, 父母, … */
  relation: string;
  sex: string;
  birthday: string;
  remark: string;
}

interface MemorialDay extends OfMember {
  categoryCode: string;
  date: string;
  remark: string;
}

interface ServiceProblem extends OfMember {
  problem: string;
  solution: string;
}

/** An activity that the brand offers to its members. */
export interface Activity {
  id: string;
  name: string;
}

/** An activity that a member likes. `fond`: 1 very much, 2 much, 3 somewhat. */
interface LikedActivity {
  memberId: string;
  activityId: string;
  fond: number;
}

interface JoinedActivity extends OfMember {
  activityId: string;
  /** "0" for free, "1" on a condition. */
  joinType: string;
  date: string;
}

/**
 * Merges these tables into the shared `Database` type, so that other modules can use them as typed
 * properties of `db`.
 */
declare module '../../../server/database' {
  interface Database {
    memberPhotos: MemberPhoto[];
    familyMembers: FamilyMember[];
    memorialDays: MemorialDay[];
    serviceProblems: ServiceProblem[];
    memberActivities: Activity[];
    likedActivities: LikedActivity[];
    joinedActivities: JoinedActivity[];
  }
}

const problems = [
  ['羊绒衫洗后有些缩水', '已教顾客低温手洗，并免费整烫恢复'],
  ['裤长偏长，想改短三厘米', '当天送改衣师傅，两日后到店取回'],
  ['想找上季断码的连衣裙', '从滨江店调货，到货后电话通知'],
] as const;

/** True for members who are married without children, or single. */
const isChildless = (marriage = '') => ['2', '3'].includes(marriage);

/** Each memorial day's code, and its age in days: wedding, birth of a child, birth of a parent, first day at work. */
const occasions: [categoryCode: string, ago: number][] = [
  ['1', 1500],
  ['2', 1500],
  ['3', 24000],
  ['4', 1500],
];

/** Only members who buy often have an archive in the demo. */
tables({
  // Each member gets one picture of their own and then up to four style pictures. For `at` 7 that
  // makes three rows, with the ids 4100070 to 4100072, dated 3, 23 and 43 days ago. Ids are ten
  // apart per member, so a member must have no more than ten rows.
  memberPhotos(db) {
    const chance = random('memberPhotos');
    return db.members
      .filter(({ f }) => f >= 4)
      .flatMap(({ id: memberId }, at) =>
        [`VIP/${memberId}.svg`, ...Array.from({ length: at % 5 }, () => chance.pick(db.styleColors).picture)].map(
          (path, nth) => ({ id: `${4100000 + at * 10 + nth}`, memberId, path, createdAt: `${day(-3 - nth * 20)} 15:20:00` }),
        ),
      );
  },

  // An even `at` gives one relation, a child or a friend, and an odd one adds a parent.
  familyMembers(db) {
    const chance = random('familyMembers');
    const year = new Date().getFullYear();
    return db.members
      .filter(({ f }) => f >= 3)
      .flatMap(({ id: memberId, marriage, birthday }, at) =>
        [isChildless(marriage) ? '好友' : '孩子', '父母'].slice(0, 1 + (at % 2)).map((relation, nth) => {
          const sex = chance.chance(0.5) ? '1' : '2';
          const born = Number(birthday.slice(0, 4));
          // All three years are drawn although the row uses only one. The friend's and the
          // parent's year depend on the member's: for a member born in 1985, a draw of 30 gives a
          // parent born in 1955.
          const years: Record<string, number> = {
            孩子: year - chance.between(3, 16),
            好友: born + chance.between(-3, 3),
            父母: born - chance.between(22, 32),
          };
          // The month is drawn from 1 to 9 because the text already holds a zero before it: 7
          // gives "-07-15".
          return {
            id: `${4200000 + at * 10 + nth}`,
            memberId,
            name: personName(chance, sex),
            relation,
            sex,
            birthday: `${years[relation]}-0${chance.between(1, 9)}-15`,
            remark: relation === '孩子' ? '喜欢画画' : '',
          };
        }),
      );
  },

  memorialDays: (db) =>
    db.members
      .filter(({ f }) => f >= 4)
      .map(({ id: memberId, marriage }, at) => {
        // Members without children get no birthday of a child, and single members no wedding day.
        const [categoryCode, ago] = occasions[isChildless(marriage) ? 2 + (at % 2) : at % 4]!;
        // `at % 300` spreads the dates but stays below the smallest age of 1500 days, so each date
        // lies in the past. For `at` 3 and a married member with children, the code is "4" and the
        // date is 1497 days ago.
        return {
          id: `${4300000 + at}`,
          memberId,
          categoryCode,
          date: day((at % 300) - ago),
          remark: at % 3 ? '' : '提前一周送上祝福',
        };
      }),

  // Starting at `at % 3` leaves three, two or one of the problems, so no member in this list is
  // without one.
  serviceProblems: (db) =>
    db.members
      .filter(({ f }) => f >= 4)
      .flatMap(({ id: memberId }, at) =>
        problems
          .slice(at % 3)
          .map(([problem, solution], nth) => ({ id: `${4400000 + at * 10 + nth}`, memberId, problem, solution })),
      ),

  // The ids run from 451 to 458. `joinedActivities` counts on exactly eight entries.
  memberActivities: () =>
    ['会员沙龙', '新品品鉴会', '亲子烘焙', '瑜伽体验课', '花艺课堂', '穿搭讲座', '城市徒步', '羊绒护理课'].map((name, at) => ({
      id: String(451 + at),
      name,
    })),

  // Takes two neighbours from the list. For `at` 4 these are 455 with `fond` 2 and 456 with `fond`
  // 3.
  likedActivities: (db) =>
    db.members
      .filter(({ f }) => f >= 3)
      .flatMap(({ id: memberId }, at) =>
        db.memberActivities
          .slice(at % 5, (at % 5) + 2)
          .map(({ id }, nth) => ({ memberId, activityId: id, fond: 1 + ((at + nth) % 3) })),
      ),

  // Steps of three, wrapped at eight, give a member different activities. For `at` 5 the indexes
  // are 5, 0 and 3, so the ids are 456, 451 and 454, dated 10, 140 and 270 days ago.
  joinedActivities: (db) =>
    db.members
      .filter(({ f }) => f >= 4)
      .flatMap(({ id: memberId }, at) =>
        Array.from({ length: 1 + (at % 3) }, (_, nth) => ({
          id: `${4600000 + at * 10 + nth}`,
          memberId,
          activityId: db.memberActivities[(at + nth * 3) % 8]!.id,
          joinType: String(nth % 2),
          date: day(-10 - nth * 130),
        })),
      ),
});
