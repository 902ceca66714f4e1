/*
 * Pays gold for work and turns gold into points of the user's own member card. A claim goes one of
 * two ways: counted work pays what has been earned less what was already paid, while a deed pays a
 * fixed sum once for its member or article, or once a day. Both ways look up earlier claims in
 * db.gold, so its entries are the balance and the record of claims at once. Points can be had only
 * after a card is bound.
 */
import { changePoints } from '../../promotions/points';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { changeGold, goldOf, ownId, ruleOf } from '../gold';
import { bindOwnMember, ownMember } from '../ownCards';
import { reasonNames } from '../tables/rewards';

/** Whether the user has earned the gold, by its reason. It is given once for each member or article; without one, once a day. */
const deeds: Record<string, (ask: Ask, refId: string) => boolean> = {
  1006: ({ db }, id) => Boolean(byId(db.articles, id)?.published),
  1009: ({ db }, id) => db.memberTags.some(({ memberId }) => memberId === id),
  1010: ({ db, user }, id) =>
    db.yearCareRecords.some(({ memberId, clerkId, done }) => memberId === id && clerkId === user.id && done),
  // An id is refused here because only claims without one are limited to once a day; with an id
  // the limit would be once for each id.
  1011: (_ask, id) => !id,
};
/**
 * Used both for the points shown beside the balance and for the exchange itself, so the two agree:
 * 120 gold gives 240 points.
 */
const pointsPerGold = 2;

/** Work that is rewarded by number: the rule, and how often the user has met it. For 1007 only today's work counts. */
const work: Record<string, { rule: string; times(ask: Ask, from: number): number }> = {
  1007: {
    rule: '10070001',
    times: ({ db, user }) => db.members.filter(({ clerkId, joinedOn }) => clerkId === user.id && joinedOn === day()).length,
  },
  1008: {
    rule: '10080001',
    // Only full groups count: with a from of 10, 25 members make 2.
    times: ({ db, user }, from) => Math.floor(db.members.filter(({ clerkId }) => clerkId === user.id).length / from),
  },
  1012: {
    rule: '10120002',
    // Each share that has reached the required number of visitors counts once.
    times: ({ db, user }, from) =>
      db.schemeShares.filter(({ clerkId, visitors }) => clerkId === user.id && visitors >= from).length,
  },
};

/** The gold that a user has earned for such work and hasn't claimed yet. */
function goldOwed(ask: Ask, reason: string): number {
  const { db, user } = ask;
  const { rule, times } = work[reason]!;
  const { from, gold } = ruleOf(db, rule)!;
  // The claims must cover the same time as the count. 1007 counts today's new members, so only
  // today's gold is subtracted; the others count everything so far.
  const claimed = db.gold.filter(
    (one) => one.userId === user.id && one.reason === reason && (reason !== '1007' || one.at.startsWith(day())),
  );
  // If the work was met 2 times at 50 gold and 50 has been claimed, 50 is still owed. The result
  // can fall to 0 or below, for example when members move to another clerk, and the claim is then
  // refused.
  return times(ask, from) * gold - claimed.reduce((sum, { change }) => sum + change, 0);
}

service(
  'mira-service-mobile/api/mobile/getgoldreward/get',
  { form: 'microservice POST', keys: 'ref_id type sub_type', whose: { ref_id: 'member' } },
  (ask) => {
    const { db, user, text } = ask;
    const [reason, refId] = [text('type'), text('ref_id')];
    // An own-property check keeps inherited names such as "toString" from being taken for a
    // reason.
    if (Object.hasOwn(work, reason)) {
      const owed = goldOwed(ask, reason);
      if (owed <= 0) throw new Refusal('暂无可领取的奖励');
      changeGold(db, { userId: user.id, reason, subReason: work[reason]!.rule, change: owed });
      return { remind: `恭喜获得${owed}金币` };
    }
    // Head office sets for each notice how much gold a reader gets.
    const change = reason === '1006' ? byId(db.articles, refId)?.gold : db.goldRules.find((one) => one.reason === reason)?.gold;
    // Refuses a reason without gold, whether it is unset or 0, as well as an unknown reason or a
    // deed not done.
    if (!change || !deeds[reason]?.(ask, refId)) throw new Refusal('暂无可领取的奖励');
    // With an id, an earlier claim blocks for good; without one, only a claim made today does.
    const isSame = (at: string) => refId !== '' || at.startsWith(day());
    if (db.gold.some((one) => one.userId === user.id && one.reason === reason && one.refId === refId && isSame(one.at))) {
      throw new Refusal('已领取过奖励，无法再次领取');
    }
    changeGold(db, { userId: user.id, reason, subReason: text('sub_type'), refId, change });
    return { remind: `恭喜获得${change}金币` };
  },
);

service('mira-service-mobile/api/mobile/userextend/query', { form: 'microservice GET', keys: '' }, ({ db, user }) => {
  // The set keeps the order in which the reasons first appear in the rules, and the first rule of
  // each gives the group's SUB_TYPE.
  const reasons = [...new Set(db.goldRules.map(({ reason }) => reason))];
  return {
    rewardSum: goldOf(db, user.id).available,
    rewardSettingsGroup: reasons.map((reason) => ({
      TYPE: reason,
      SUB_TYPE: db.goldRules.find((rule) => rule.reason === reason)!.subReason,
      rewardSettingsList: db.goldRules
        .filter((rule) => rule.reason === reason)
        .map(({ subReason, from, to, gold }) => ({
          sub_type: subReason,
          require_num: from,
          require_num_max: to,
          require_num_type: '1',
          receive_sum: gold,
        })),
    })),
  };
});

service('mira-service-mobile/api/mobile/gold/query/num', { form: 'microservice', keys: 'user_id' }, (ask) => {
  const userId = ownId(ask, 'user_id');
  const { available } = goldOf(ask.db, userId);
  return { USER_GOLD: available, CARD_ID: ownMember(ask.db, userId)?.cardNo ?? '', VIP_SCORE: available * pointsPerGold };
});

service(
  'mira-service-mobile/api/mobile/gold/banding',
  {
    form: 'microservice POST',
    keys: 'vipId',
    whose: { vipId: 'anybody: it is the caller’s own card, which any store may have given out' },
  },
  ({ db, user, text }) => bindOwnMember(db, user.id, byId(db.members, text('vipId'))),
);

service('miraBillsVipService.vip.gold.GoldExchangeScoreService', { form: 'invoke', keys: 'user_id gold_num' }, (ask) => {
  const { db } = ask;
  const userId = ownId(ask, 'user_id');
  const member = ownMember(db, userId);
  if (!member) throw new Refusal('请先绑定会员卡');
  const gold = ask.number('gold_num');
  // Only the whole balance can be exchanged. If the user saw 120 and has 125 by now, the call is
  // refused. The check for 0 is needed because an empty balance would match a gold_num of 0.
  if (gold <= 0 || gold !== goldOf(db, userId).available) throw new Refusal('金币数量已变化，请刷新后重试');
  // The gold goes first, so a refusal here leaves the points untouched.
  changeGold(db, { userId, reason: '', change: -gold, remark: '兑换会员积分' });
  changePoints(db, member, member.storeId, gold * pointsPerGold, '金币兑换积分');
});

service('MiraBrelService.user_extend.QueryRewardLogUserService', { form: 'invoke', keys: 'pageindex pagesize userId' }, (ask) => {
  const userId = ownId(ask, 'userId');
  const entries = ask.db.gold.filter((entry) => entry.userId === userId).sort((a, b) => b.at.localeCompare(a.at));
  const { data, total } = ask.page(entries);
  // A remark takes precedence over the name of the reason; exchanges have an empty reason and are
  // told by their remark.
  return {
    data: data.map(({ reason, change, at, remark }) => ({
      REMARK: remark ?? reasonNames[reason] ?? '',
      CREATE_DATE: at,
      CHANGE_SUM: change,
    })),
    total,
  };
});
