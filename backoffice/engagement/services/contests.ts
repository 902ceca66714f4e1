/*
 * Lists the contests, shows one, lets a clerk join, and tells the ranking and the caller's own row
 * in it. Joining only adds the user's id to the contest, which the ranking then reads as its list
 * of clerks. The own row is picked from the full ranking, so its rank agrees with the table.
 */
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { ownId } from '../gold';
import { rank } from '../ranking';
import type { Contest } from '../tables/contests';
import { keysOf } from '../whose';

const joinState = ({ user }: Ask, { between, joinedIds }: Contest) =>
  between !== '0' ? '自动参赛' : joinedIds.includes(user.id) ? '已报名' : '未报名';

const contestRow = (ask: Ask, contest: Contest) => ({
  comp_act_id: contest.id,
  title: contest.title,
  cover_img: contest.cover,
  comp_obj_type: contest.between,
  beg_date: contest.begin,
  end_date: contest.end,
  flag: joinState(ask, contest),
});

service(
  'MiraBrelService.pkactivity.QueryPkActivityListService',
  { form: 'invoke', keys: 'pageindex pagesize user_id user_key user_type query_search' },
  (ask) => {
    // Pinned contests come first, then those that begin latest.
    const found = ask.db.contests
      .filter(({ title }) => ask.matches(title))
      .sort((a, b) => Number(b.pinned) - Number(a.pinned) || b.begin.localeCompare(a.begin));
    const { data, total } = ask.page(found);
    return {
      data: data.map((contest) => ({
        ...contestRow(ask, contest),
        IS_SET_TOP: contest.pinned ? 1 : 0,
        join_type: contest.joinedIds.includes(ask.user.id) ? '1' : '0',
      })),
      total,
    };
  },
);

/**
 * Refuses an unknown id, so the callers can use the contest without a check.
 */
function findContest({ db, text }: Ask): Contest {
  const contest = byId(db.contests, text('comp_act_id'));
  if (!contest) throw new Refusal('PK活动不存在或已删除');
  return contest;
}

service('MiraBrelService.pkactivity.QueryPkActivityDetailService', { form: 'invoke', ...keysOf('comp_act_id') }, (ask) => {
  const contest = findContest(ask);
  return {
    ...contestRow(ask, contest),
    comp_type: contest.measures,
    join_end_time: contest.joinUntil,
    des: encodeURIComponent(contest.body),
  };
});

service('MiraBrelService.pkactivity.JoinInPkActivityService', { form: 'invoke', ...keysOf('comp_act_id user_id') }, (ask) => {
  const contest = findContest(ask);
  const userId = ownId(ask, 'user_id');
  if (contest.between !== '0' || ask.user.type !== '2') throw new Refusal('该活动无需报名');
  // Compared as text; joining at exactly the closing time still succeeds.
  if (contest.joinUntil < now()) throw new Refusal('报名已截止');
  // Keeps the ids unique: the ranking makes one participant of each id, so a double would appear
  // twice.
  if (contest.joinedIds.includes(userId)) throw new Refusal('您已报名');
  contest.joinedIds.push(userId);
});

service(
  'MiraBrelService.pkactivity.QueryVqPkActivityResultService',
  { form: 'invoke', ...keysOf('comp_act_id comp_obj_type order_column comp_code pageIndex pageSize order_type user_id') },
  (ask) => ask.page(rank(ask.db, findContest(ask), ask.text('order_column')).map(({ result }) => result)),
);

service(
  'MiraBrelService.pkactivity.QueryVqPkActivityMyResultService',
  { form: 'invoke', ...keysOf('comp_act_id comp_obj_type order_column comp_code order_type depot_id clerk_id user_id') },
  (ask) => {
    const { db, user, text } = ask;
    const contest = findContest(ask);
    // A user whose store isn't found counts for the first of her companies.
    const company = byId(db.stores, user.storeId)?.companyId ?? user.companyIds[0];
    // All three values are worked out before one is picked, so clerk_id must be the caller's id
    // even when stores or companies compete.
    const own = { '0': ownId(ask, 'clerk_id'), '1': text('depot_id'), '2': company }[contest.between];
    // A clerk who hasn't joined has no row and gets an empty object.
    return rank(db, contest, text('order_column')).find(({ id }) => id === own)?.result ?? {};
  },
);
