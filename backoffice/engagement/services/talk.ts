/*
 * Registers the calls behind comments, praise and activities: it logs what users do, saves, lists
 * and counts comments, and reads activities and a colleague's details. Praise is a row in
 * `db.comments` with kind "1", beside remarks ("0") and shares ("2"), while reads are counted from
 * `db.contentLogs`. The calls on comments and logs pick their rows with `isAbout`, and both saving
 * and listing answer through `commentRow`, so a new comment has the same fields as a listed one.
 */
import { notifyOfComment } from '../../forum/notices';
import { expectMayTalk } from '../../forum/rights';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { rewardComment } from '../gold';
import type { Activity, Comment } from '../tables/talk';
import { keysOf } from '../whose';

/** True for comments and logs about the content that a call names. */
const isAbout = ({ text }: Ask) => {
  // An id alone isn't enough, because content of different kinds may share one. An empty `type`
  // becomes "0" here and also when rows are written below, so rows saved without a type are found
  // again.
  const [kind, id] = [text('type') || '0', text('ref_id')];
  return ({ targetKind, targetId }: { targetKind: string; targetId: string }) => targetKind === kind && targetId === id;
};

service(
  'MiraBrelService.Common.AddLogService',
  { form: 'invoke', ...keysOf('user_id user_name log_type source type ref_id') },
  (ask) => {
    const { db, user, text } = ask;
    // Apart from "-1", each call just adds a row, also when the same user reads the same content
    // again. The summary therefore counts such a user once in `read_users` but each time in
    // `read_num`.
    const kind = text('log_type') || '0';
    if (kind !== '-1') {
      db.contentLogs.push({ targetKind: text('type') || '0', targetId: text('ref_id'), kind, userId: user.id, at: now() });
      return;
    }
    // The user takes the praise back, so the praise and its log are removed.
    const isMine = isAbout(ask);
    // Praise can leave a log from this call and a comment from `SaveCommentService`, so both
    // tables are filtered. The test of `kind` keeps the user's reads and remarks on the same
    // content. Without earlier praise nothing changes.
    db.contentLogs = db.contentLogs.filter((log) => !(log.userId === user.id && log.kind === '1' && isMine(log)));
    db.comments = db.comments.filter((comment) => !(comment.userId === user.id && comment.kind === '1' && isMine(comment)));
  },
);

service(
  'MiraBrelService.common.comment.SaveCommentService',
  {
    form: 'invoke',
    ...keysOf(
      'comment_user_id comment_user_name comment_user_img comment_type source type content attach reply_comment_id is_read ref_id log_type?',
    ),
  },
  (ask) => {
    const { db, user, text } = ask;
    const kind = text('comment_type') || '0';
    const isSame = isAbout(ask);
    // Only remarks need text or at least one attachment. Praise and shares may come without
    // either.
    if (kind === '0' && !text('content') && !ask.json('attach')?.length) throw new Refusal('评论内容不能为空');
    // `praise_num` counts rows, not people, so a second praise by the same user would count twice.
    // Remarks and shares may repeat.
    if (kind === '1' && db.comments.some((one) => one.kind === '1' && one.userId === user.id && isSame(one)))
      throw new Refusal('您已经点过赞了');
    const comment: Comment = {
      id: db.newId(),
      targetKind: text('type') || '0',
      targetId: text('ref_id'),
      kind,
      userId: user.id,
      createdAt: now(),
      text: text('content'),
      files: ask.json('attach') ?? [],
      replyToId: text('reply_comment_id'),
      read: false,
    };
    // This check needs the finished comment but must come before the push: if it throws, nothing
    // has been stored and `notifyOfComment` isn't reached.
    expectMayTalk(ask, comment);
    db.comments.push(comment);
    notifyOfComment(db, comment);
    // Only a remark goes through `rewardComment`. For praise and shares `remind` stays empty.
    return { ...commentRow(ask, comment), remind: kind === '0' ? rewardComment(db, user, comment.id) : '' };
  },
);

const authorOf = ({ db }: Ask, userId: string) => {
  // A user who can't be found still gives a complete row, with an empty name and picture and sex
  // "0".
  const user = byId(db.users, userId);
  return {
    comment_user_id: userId,
    comment_user_name: user?.name ?? '',
    comment_user_img: user?.photo ?? '',
    comment_user_sex: user?.sex ?? '0',
  };
};

function commentRow(ask: Ask, comment: Comment) {
  const { db, user } = ask;
  // `replyToId` and `targetId` are independent. A reply to a reply names that reply here but still
  // has the top comment as its target, so it counts in the top comment's `comment_num`.
  const answered = byId(db.comments, comment.replyToId);
  const answeredName = byId(db.users, answered?.userId ?? '')?.name ?? '';
  // Replies and praise of a comment are themselves comments with target kind "1". Two replies and
  // three praises give `comment_num` 2 and `praise_num` 3, and `state` is "1" only if the asking
  // user is among the three.
  const under = db.comments.filter((one) => one.targetKind === '1' && one.targetId === comment.id);
  const praises = under.filter(({ kind }) => kind === '1');
  return {
    ...authorOf(ask, comment.userId),
    comment_id: comment.id,
    comment_type: comment.kind,
    comment_date: comment.createdAt,
    content: comment.text,
    attachList: comment.files,
    type: comment.targetKind,
    ref_id: comment.targetId,
    is_read: comment.read ? '1' : '0',
    reply_comment_id: comment.replyToId,
    reply_comment_user_id: answered?.userId ?? '',
    reply_comment_user_name: answeredName,
    reply_user_id: answered?.userId ?? '',
    reply_user_name: answeredName,
    comment_num: under.filter(({ kind }) => kind === '0').length,
    praise_num: praises.length,
    state: praises.some(({ userId }) => userId === user.id) ? '1' : '0',
  };
}

service(
  'MiraBrelService.common.comment.QueryCommentListService',
  { form: 'invoke', ...keysOf('user_id comment_type type order beg_date end_date ref_id pageIndex? pageSize?') },
  (ask) => {
    const isWanted = isAbout(ask);
    const kind = ask.text('comment_type') || '0';
    const found = ask.db.comments.filter(
      (comment) => comment.kind === kind && isWanted(comment) && ask.during(comment.createdAt),
    );
    // Of two comments in the same second, the later one has the higher id.
    const { data, total } = ask.page(ask.sorted(found, { '1': ({ createdAt, id }) => createdAt + id.padStart(12, '0') }));
    // Rows are built after paging because `commentRow` searches the whole comment table for each
    // one.
    return { data: data.map((comment) => commentRow(ask, comment)), total };
  },
);

service('MiraBrelService.Common.QueryCommonSummaryService', { form: 'invoke', ...keysOf('user_id type ref_id') }, (ask) => {
  const isWanted = isAbout(ask);
  const comments = ask.db.comments.filter(isWanted);
  const logs = ask.db.contentLogs.filter(isWanted);
  const [remarks, praises, shares] = ['0', '1', '2'].map((kind) => comments.filter((one) => one.kind === kind));
  // In logs kind "0" means a read, whereas in comments it means a remark, so the two tables can't
  // be counted together.
  const reads = logs.filter(({ kind }) => kind === '0');
  // Counts each user once: three remarks by one person add 3 to `comment_num` but 1 to
  // `comment_users`.
  const people = (rows: { userId: string }[]) => new Set(rows.map(({ userId }) => userId)).size;
  return {
    comment_num: remarks.length,
    praise_num: praises.length,
    read_num: reads.length,
    comment_users: people(remarks),
    praise_users: people(praises),
    share_users: people(shares),
    read_users: people(reads),
    is_praised: praises.some(({ userId }) => userId === ask.user.id) ? '1' : '0',
  };
});

const activityRow = ({ db }: Ask, { id, title, cover, createdAt, userId }: Activity) => ({
  id,
  title,
  cover_img: cover,
  create_date: createdAt,
  create_user_name: byId(db.users, userId)?.name ?? '',
});

service(
  'MiraBrelService.activity.QueryActivityListService',
  { form: 'invoke', keys: 'select_type depot_id beg_date end_date pageIndex pageSize user_id' },
  (ask) => {
    const wanted = ask.text('select_type');
    // "1" asks for running activities and "2" for ended ones; otherwise the begin day must lie in
    // the requested period. Both ends are inclusive, so an activity that ends today is still
    // running.
    const found = ask.db.activities.filter(({ begin, end }) =>
      wanted === '1' ? begin <= day() && end >= day() : wanted === '2' ? end < day() : ask.during(begin),
    );
    const { data, total } = ask.page(found);
    return { data: data.map((activity) => activityRow(ask, activity)), total };
  },
);

service('MiraBrelService.activity.QueryActivityDetailService', { form: 'invoke', ...keysOf('id') }, (ask) => {
  const activity = byId(ask.db.activities, ask.text('id'));
  if (!activity) throw new Refusal('活动不存在或已删除');
  // The HTML leaves percent-encoded, "<p>" as "%3Cp%3E", so the receiver has to decode it before
  // showing it.
  return { ...activityRow(ask, activity), content: encodeURIComponent(activity.body) };
});

service(
  'MiraBrelService.forum.QueryGuideInfoService',
  { form: 'invoke', keys: 'user_id', whose: { user_id: 'anybody: staff of all stores meet here' } },
  ({ db, text }) => {
    const user = byId(db.users, text('user_id'));
    if (!user) throw new Refusal('用户不存在');
    const store = byId(db.stores, user.storeId);
    // A user without a store still gets an answer: the store's name and region are empty, and the
    // company falls back to the first of the user's own. The grade is the last one in the list.
    return {
      userName: user.name,
      userImg: user.photo,
      userSex: user.sex,
      userGrade: user.grades.at(-1)?.name ?? '',
      mobile: user.mobile,
      departmentArea: db.regions.find(({ code }) => code === store?.regionCode)?.name ?? '',
      company: byId(db.companies, store?.companyId ?? user.companyIds[0] ?? '')?.name ?? '',
      departmentName: store?.name ?? '',
    };
  },
);
