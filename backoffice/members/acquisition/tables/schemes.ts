/*
 * Fills the demo database with acquisition schemes and with the links to them that clerks have
 * shared. Days are written as offsets from today, so some schemes are running and others are over
 * whenever the data is made. The shares are derived from the schemes and the users, so both tables
 * must be obtainable from `db` when `schemeShares` runs.
 */
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** A campaign in which clerks win members. */
export interface AcquisitionScheme {
  id: string;
  name: string;
  /**
   * Days are kept as text that sorts by time: `schemeShares` compares `end` with today by `<`.
   */
  begin: string;
  end: string;
  remark: string;
  /** HTML from an editor. */
  award: string;
  /** Empty: the scheme has no cover. */
  cover: string;
}

/** Records that a clerk has shared a scheme's link through WeChat. */
interface SchemeShare {
  schemeId: string;
  clerkId: string;
  storeId: string;
  sharedOn: string;
  /** How many people have opened the link. */
  visitors: number;
}

declare module '../../../server/database' {
  interface Database {
    acquisitionSchemes: AcquisitionScheme[];
    schemeShares: SchemeShare[];
  }
}

/**
 * Both amounts are in yuan: `award(10, 500)` promises 10 for a new member and 500 for the first
 * place in sales.
 */
const award = (perMember: number, first: number) =>
  `<ol><li>每带来1位新会员，奖励<strong>${perMember}元</strong>；</li><li>新会员首单满300元，再奖励20元；</li><li>活动结束后，店内销售额第一名另奖<strong>${first}元</strong>。</li></ol><p>奖励随次月工资发放，退货订单不计入。</p>`;

tables({
  acquisitionSchemes: () =>
    (
      [
        [
          '8801',
          '新季上新 邀新有礼',
          -25,
          20,
          '好友入会即送30元券，新品到店先试先得',
          award(10, 500),
          'Attachment/acquire-1.svg',
        ],
        ['8802', '周末会员日 老友带新友', -6, 8, '老友带新友，两人同享85折', award(15, 300), 'Attachment/acquire-2.svg'],
        ['8803', '换季招新', -75, -40, '入会送换季护理一次', award(8, 300), ''],
        ['8804', '周年庆 万人入会', -160, -130, '周年庆期间入会，积分翻倍', award(12, 800), 'Attachment/acquire-4.svg'],
      ] as const
    ).map(([id, name, begin, end, remark, rules, cover]) => ({
      id,
      name,
      begin: day(begin),
      end: day(end),
      remark,
      award: rules,
      cover,
    })),

  // A scheme that is over was shared on its last day, a running one on its first, so no share lies
  // in the future. The random draw stands last in the filter, so users of another type and those
  // who have left use up no draw.
  schemeShares(db) {
    const chance = random('schemeShares');
    return db.acquisitionSchemes.flatMap(({ id: schemeId, begin, end }) =>
      db.users
        .filter(({ type, hasLeft }) => type === '2' && !hasLeft && chance.chance(0.7))
        .map(({ id: clerkId, storeId }) => ({
          schemeId,
          clerkId,
          storeId,
          sharedOn: end < day() ? end : begin,
          visitors: chance.between(2, 40),
        })),
    );
  },
});
