import { type AppConfig, definePage, VekApiUI } from 'core';
import { text } from 'kit';
import type { LiveBeauty, LiveOptions, LivePublisher } from '../../../../../device/contract';
import { enterRoom, leaveRoom, openControls, pause, plan, showNotice, wholeWindow } from '../../_room';

const usual: LiveOptions = {
  resolution: '1080P',
  bitRate: 800,
  targetBitRate: 800,
  minBitRate: 800,
  quality: 'resolution',
  beautyMode: 'professional',
  beauty: true,
  orientation: 'portrait',
  frameRate: 20,
  videoOnly: false,
  audioOnly: false,
  camera: 'back',
};

let config: AppConfig;
let publisher: LivePublisher | undefined;
let isLandscape = false;
/** The presenter's answer to the question whether to leave. */
let leaving: Promise<boolean | undefined> | undefined;

function fail(words: string, reason: string): void {
  void VekApiUI.showToast(words);
  showNotice(`${words}：${reason}`);
}

/** The presenter's camera. The controls lie above it in `publish_mask`, and call these functions. */
export const page = definePage({
  ready(given: AppConfig) {
    config = given;
    enterRoom();
    void page.publicVideo();
  },

  async publicVideo(options?: Partial<LiveOptions>) {
    if (!device.live) return showNotice('应用暂未支持直播服务');
    publisher?.close();
    const made = await device.live.publisher({ ...usual, ...options });
    if (!made.ok) return fail('初始化失败', made.error);
    publisher = made.publisher;
    const shown = await publisher.preview({ rect: wholeWindow });
    if (!shown.ok) return fail('开始预览失败', shown.error);
    // The camera needs a moment before it accepts the filter. The filter needs one too, before the broadcast starts.
    await pause(500);
    page.setBeautyOn(true);
    await pause(1000);
    // The controls wait for the answer, as they would cover the question.
    if (!(await leaving)) openControls('publish_mask');
  },

  /** Starts the stream, and tells the controls whether it runs. */
  async startPushVideo() {
    const address = `rtmp://${text(plan.setting, 'PUSH_DOMAIN_NAME')}/brellive/${text(plan, 'LIVE_ID')}`;
    const pushed = await publisher?.push(address);
    if (!pushed?.ok) void VekApiUI.showToast('推流失败');
    return pushed?.ok === true;
  },

  switchCamera: () => publisher?.switchCamera(),
  setMute: (muted: unknown) => publisher?.setMute(muted === true),
  setBeautyOn: (on: unknown) => publisher?.setBeauty(on === true),
  setBeautyLevel: (part: LiveBeauty, level = 50) => publisher?.setBeautyLevel(part, level),
  setFlash: (on: unknown) => publisher?.setFlash(on === true),
  setAutoFocus: (on: unknown) => publisher?.setAutoFocus(on === true),

  setScreen() {
    isLandscape = !isLandscape;
    device.screen.orientation(isLandscape ? 'landscape' : 'portrait');
  },

  /** Leaving doesn't end the broadcast: the presenter can go on with it, or end it in the list. */
  async onKeyBack() {
    leaving = VekApiUI.confirmPop({ msg: '确定退出当前直播间？', cancelText: '取消', sureText: '退出' });
    if (!(await leaving)) return;
    if (config.setStatusBarStyle !== false) device.screen.setStatusBar({ style: 'dark', color: 'rgba(0,0,0,0)' });
    leaveRoom();
    publisher?.close();
    device.windows.close();
  },
});
