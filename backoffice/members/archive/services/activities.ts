/*
 * Keeps two things apart for a member: the activities she likes and those she has taken part in. A
 * liking is unique for a member and an activity and carries a rank, so saving it again changes the
 * rank. Taking part is a dated record that may repeat. The names come from the shared table of
 * activities, to which both kinds of record point by id.
 */
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { keepRow, ownRows } from '../rows';

const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';
/**
 * The `s_type` of a call that picks an activity to record as joined. With it nothing is held back,
 * as joining may repeat.
 */
const joined = '1';

/** The activities to choose from. A member can like an activity only once, but can join it several times. */
service(`${q71}/Q71_Output_ActivityList`, { form: 'invoke', keys: 'vip_id s_type' }, (ask) => {
  const liked = ask.text('s_type') === joined ? [] : ownRows(ask, ask.db.likedActivities);
  return ask.db.memberActivities
    .filter(({ id }) => !liked.some(({ activityId }) => activityId === id))
    .map(({ id, name }) => ({ ACTIVITY_ID: id, ACTIVITY_NAME: name }));
});

/** The activities that the member likes, and others that she has joined this year. */
service(`${q71}/Q71_Output_SelActivityList`, { form: 'invoke', keys: 'vip_id' }, (ask) => {
  const { db } = ask;
  const liked = ownRows(ask, db.likedActivities);
  // Dates are text that starts with the year, so a prefix is enough to compare.
  const thisYear = String(new Date().getFullYear());
  // A set, so several visits to one activity give one row. It is used up while the answer is
  // built.
  const visited = new Set(
    ownRows(ask, db.joinedActivities)
      .filter(({ date }) => date.startsWith(thisYear))
      .map(({ activityId }) => activityId),
  );
  // Relies on the activity still being in the table: removing one to which records point would
  // make this throw.
  const row = (id: string) => ({ ACTIVITY_ID: id, ACTIVITY_NAME: byId(db.memberActivities, id)!.name });
  // The order matters: `delete` tells whether a liked activity was also joined and takes it out,
  // so the second part holds only those not liked. With A and B liked and B and C joined, A gets
  // JON 0, B gets JON 1, and C follows with SEL 0.
  return [
    ...liked.map(({ activityId, fond }) => ({
      ...row(activityId),
      FOND_ORDER: fond,
      SEL: 1,
      JON: visited.delete(activityId) ? 1 : 0,
    })),
    ...[...visited].map((id) => ({ ...row(id), FOND_ORDER: '', SEL: 0, JON: 1 })),
  ];
});

service(
  `${q71}/Q71_Input_VipSelActivity`,
  {
    form: 'invoke',
    keys: 'vip_id activity_id fond_order',
    whose: { activity_id: 'anybody: all stores have the same activities' },
  },
  (ask) => {
    const { db, text, number } = ask;
    const activityId = text('activity_id');
    if (!byId(db.memberActivities, activityId)) throw new Refusal('该活动已下架');
    // Looks among this member's likings only, since the table holds those of all members. Pushing
    // without this search would list the activity twice.
    const known = ownRows(ask, db.likedActivities).find((one) => one.activityId === activityId);
    if (known) known.fond = number('fond_order');
    else db.likedActivities.push({ memberId: memberOf(ask).id, activityId, fond: number('fond_order') });
  },
);

service(
  `${q71}/Q71_Delete_VipSelActivity`,
  { form: 'invoke', keys: 'vip_id activity_id', whose: { activity_id: 'anybody: all stores have the same activities' } },
  (ask) => {
    const liked = ownRows(ask, ask.db.likedActivities).find(({ activityId }) => activityId === ask.text('activity_id'));
    if (!liked) throw new Refusal('该活动已取消');
    // `ownRows` returns a new array with the same objects, so the position must be looked up in
    // the table itself.
    ask.db.likedActivities.splice(ask.db.likedActivities.indexOf(liked), 1);
  },
);

// Sorting is done on the copy from `ownRows`, so the table keeps its order. The latest visit comes
// first.
service(`${q71}/Q71_Output_JoinActivityList`, { form: 'invoke', keys: 'vip_id pageindex pagesize' }, (ask) =>
  ask.page(
    ownRows(ask, ask.db.joinedActivities)
      .sort((a, b) => b.date.localeCompare(a.date))
      .map(({ activityId, joinType, date }) => ({
        ACTIVITY_ID: activityId,
        ACTIVITY_NAME: byId(ask.db.memberActivities, activityId)!.name,
        JOIN_TYPE: joinType,
        JOIN_DATE: date,
      })),
    0,
  ),
);

service(
  `${q71}/Q71_Input_VipJoinActivity`,
  {
    form: 'invoke',
    keys: 'vip_id activity_id join_type join_date',
    whose: { activity_id: 'anybody: all stores have the same activities' },
  },
  (ask) => {
    const { db, text } = ask;
    if (!byId(db.memberActivities, text('activity_id'))) throw new Refusal('该活动已下架');
    // The leading zeros are needed: the lists sort these dates as text and find the year by its
    // prefix.
    if (!text('join_type') || !/^\d{4}-\d\d-\d\d$/.test(text('join_date'))) throw new Refusal('参与信息不完整');
    const visit = { activityId: text('activity_id'), joinType: text('join_type'), date: text('join_date') };
    // The id "0" makes `keepRow` add a row each time, even for a second visit on the same day.
    keepRow(ask, db.joinedActivities, '0', visit);
  },
);
