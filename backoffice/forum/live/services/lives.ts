/*
 * Lists the planned streams, hands out the streaming settings and lets a presenter start and end a
 * stream. A plan's state only moves forward, and ending it moves the recording from
 * `db.liveStreams` into the stored files, whose path then becomes the plan's `playback`.
 */
import { keepFile } from '../../../files/storage';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import type { LivePlan } from '../tables/lives';
import { keysOf } from '../../whose';

/**
 * An empty `playback` stays empty here instead of becoming the URL of the bare folder.
 */
const planRow = ({ db, origin }: Ask, plan: LivePlan) => ({
  LIVE_ID: plan.id,
  LIVE_STATE: plan.state,
  LIVE_USER_ID: plan.userId,
  LIVE_USER_NAME: byId(db.users, plan.userId)?.name ?? '',
  TITLE: plan.title,
  COVER_IMG: plan.cover,
  BEG_DATE: plan.begin,
  PLAYBACK_URL: plan.playback && `${origin}/UploadFiles/${plan.playback}`,
});

service('MiraBrelLive.service.PageQueryLivePlanListService', { form: 'invoke', keys: 'pageIndex pageSize state' }, (ask) => {
  // Any value other than "2" asks for waiting and running streams together.
  const isOver = ask.text('state') === '2';
  const found = ask.db.lives.filter(({ state }) => (state === '2') === isOver);
  // Running streams come first, then the next ones. Of those that have ended, the latest comes first.
  const order = isOver
    ? (a: LivePlan, b: LivePlan) => b.begin.localeCompare(a.begin)
    : (a: LivePlan, b: LivePlan) => b.state.localeCompare(a.state) || a.begin.localeCompare(b.begin);
  const { data, total } = ask.page(found.sort(order));
  return { data: data.map((plan) => planRow(ask, plan)), total };
});

service('MiraBrelLive.service.background.QueryLiveSettingsService', { form: 'invoke', ...keysOf('setting_id?') }, (ask) => {
  // The back office itself also plays the streaming service.
  const { host } = new URL(ask.origin);
  return { PUSH_DOMAIN_NAME: host, PLAY_DOMAIN_NAME: host, URL_SIGN_KEY: ask.db.liveSettings.signKey };
});

function findPlan({ db, text }: Ask): LivePlan {
  const plan = byId(db.lives, text('live_id'));
  if (!plan) throw new Refusal('直播计划不存在或已删除');
  return plan;
}

service(
  'MiraBrelLive.service.background.UpdateLivePlanService',
  { form: 'invoke', ...keysOf('live_id state live_state playback_url') },
  (ask) => {
    const { db, user, text } = ask;
    const plan = findPlan(ask);
    if (plan.userId !== user.id) throw new Refusal('只有主播可以操作');
    if (plan.state === '2') throw new Refusal('直播已结束');
    const state = text('live_state');
    // At this point the plan is waiting or live. "1" is accepted from both, so starting twice does
    // no harm, but "2" only from live: a waiting stream can't be ended.
    if (state !== '1' && !(state === '2' && plan.state === '1')) throw new Refusal('直播状态不正确');
    plan.state = state;
    const stream = state === '2' && db.liveStreams.get(plan.id);
    // Nothing is left to store when the stream has just started, or when it ended without an entry
    // in the map. The new state stands in both cases.
    if (!stream) return;
    stream.end();
    // Without its entry, the plan gets an empty object from the online query below.
    db.liveStreams.delete(plan.id);
    const film = { field: 'file', name: 'live.webm', type: stream.type, content: stream.recording() };
    plan.playback = keepFile(db, film, '14');
  },
);

service('MiraBrelLiveService.QueryAliLiveOnLineStremInfo', { form: 'invoke', ...keysOf('live_id') }, (ask) => {
  const stream = ask.db.liveStreams.get(findPlan(ask).id);
  // The answer is JSON text, not an object; "{}" means that nothing is on air.
  return JSON.stringify(stream?.isOn ? { PublishTime: stream.begunAt } : {});
});
