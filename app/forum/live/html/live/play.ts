import { Dates, definePage, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import type { LivePlayer } from '../../../../../device/contract';
import { getOnlineLiveStream } from '../../_plans';
import { enterRoom, leaveRoom, openControls, pause, plan, showNotice, wholeWindow } from '../../_room';

const recording = text(plan, 'PLAYBACK_URL');

let player: LivePlayer | undefined;
/** Whether the stream has broken off, or could not be opened. */
let isOff = false;
let isWatching = false;
let lastPublished: number | undefined;

function liveAddress(): string {
  const domain = text(plan.setting, 'PLAY_DOMAIN_NAME').replace(/\/$/, '');
  const host = /https?:\/\//.test(domain) ? domain : `http://${domain}`;
  const address = `${host}/brellive/${text(plan, 'LIVE_ID')}.flv`;
  return page.getLivePlayUrl(address, new Date(), text(plan.setting, 'URL_SIGN_KEY'));
}

function connect() {
  isOff = false;
  return player?.play(recording || liveAddress());
}

async function lookForStream(): Promise<void> {
  const published = await getOnlineLiveStream(plan);
  // The app can't tell here if the presenter has left, the broadcast is over or the network is down.
  showNotice(published ? '正在连接…' : '直播已中断或结束，恢复后会自动播放');
  const time = Dates.getDate(published)?.getTime();
  const isNew = time !== undefined && time !== lastPublished;
  // The player keeps trying without a stream, because the stream may be back before the server reports it.
  if (isNew || (published ? isOff : lastPublished !== undefined)) void connect();
  if (isNew) lastPublished = time;
}

/** Shows a broadcast or its recording. The controls lie above it in `play_mask`, and call these functions. */
export const page = definePage({
  async ready() {
    enterRoom();
    await pause(500);
    page.initPlayVideo();
    openControls('play_mask');
  },

  initPlayVideo() {
    if (!device.live) return showNotice('应用暂未支持直播服务');
    player?.close();
    player = device.live.player({ rect: wholeWindow }, (state) => {
      if (state === 'playing') return;
      isOff = true;
      if (recording && state === 'failed') showNotice('回放打不开或已中断，请退出后重试');
      void page.checkLiveState();
    });
  },

  async startPlayVideo() {
    const opened = await connect();
    if (!opened?.ok && !opened?.cancelled) void VekApiUI.showToast('打开失败');
  },

  /** Signs an address: the streaming service plays no others. */
  getLivePlayUrl(address: string, time: Date, key: string): string {
    if (!key || !time || !address || typeof address !== 'string') return address;
    const [base] = address.split('?');
    const bare = base.replace(/(https?|rtmp)?:\/\//g, '');
    const signed = `${time.getTime()}-0-0-`;
    return `${base}?auth_key=${signed}${VekApi.MD5(`${bare.slice(Math.max(bare.indexOf('/'), 0))}-${signed}${key}`)}`;
  },

  /** After the first break this checks every five seconds whether the presenter has started a new stream. */
  async checkLiveState() {
    if (recording || isWatching) return;
    isWatching = true;
    for (;;) {
      await lookForStream();
      await pause(5000);
    }
  },

  setMute: (muted: unknown) => player?.setMute(muted === true),
  setVolume: (volume: number) => player?.setVolume(volume),
  play: () => player?.resume(),
  pause: () => player?.pause(),
  stop: () => player?.stop(),

  onKeyBack() {
    leaveRoom();
    player?.close();
    device.windows.close();
  },
});
