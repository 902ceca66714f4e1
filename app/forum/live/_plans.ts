import { type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { recordOf, request, text } from 'kit';

const refused = (msg: string): Promise<RequestResult> => Promise.resolve({ success: false, msg, data: null });

/** The streaming settings. Undefined after a failure, which the user has seen. */
export async function getLiveSettings(): Promise<ServerRecord | undefined> {
  VekApiUI.loader.show();
  const asked = { setting_id: '1' };
  const { success, data } = await request('MiraBrelLive.service.background.QueryLiveSettingsService', asked);
  const setting = success ? recordOf(data) : undefined;
  if (!setting) void VekApiUI.showToast('查询直播设置失败');
  return setting;
}

interface LiveUpdate {
  live_id?: string;
  state?: string;
  live_state?: string;
  playback_url?: string;
}

export function updateLivePlanInfo({ live_id = '', state = '', live_state = '', playback_url = '' }: LiveUpdate) {
  if (!live_id) return refused('直播计划编号不能为空');
  if (!state && !live_state && !playback_url) return refused('直播更新内容不能为空');
  const changes = { live_id, state, live_state, playback_url };
  return request('MiraBrelLive.service.background.UpdateLivePlanService', changes);
}

/** The time at which the plan's stream began. Empty while there is no stream, and when the request failed. */
export async function getOnlineLiveStream(plan: ServerRecord): Promise<string> {
  const asked = { live_id: text(plan, 'LIVE_ID') };
  const { success, data } = await request('MiraBrelLiveService.QueryAliLiveOnLineStremInfo', asked);
  return success ? text(recordOf(data), 'PublishTime') : '';
}
