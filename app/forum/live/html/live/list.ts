/*
 * Lists broadcast plans in two tabs and leads from a plan to the camera, the live player or the
 * recording. `onLiveItemClick` picks the way by the plan's state and owner. Each way loads the
 * streaming settings before it opens a window, and stops with a toast when something it checks is
 * missing. The settings travel to the next window inside `live_info`.
 */
import { Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { because, list, type List, save, text } from 'kit';
import { getLiveSettings, getOnlineLiveStream, updateLivePlanInfo } from '../../_plans';

const { USERID } = VekApi.getLoginUser();
const [waiting, live, over] = ['0', '1', '2'];
const words: Record<string, ServerRecord> = {
  [waiting]: { state: '待开播', start: '开始直播' },
  // A broadcast goes on when the presenter leaves the camera page.
  [live]: { state: '直播中', start: '继续直播' },
  [over]: { state: '已结束' },
};

const stateOf = (plan: ServerRecord) => text(plan, 'LIVE_STATE');
/**
 * `text` yields a string, so the id is converted before the strict comparison.
 */
const isOwn = (plan: ServerRecord) => text(plan, 'LIVE_USER_ID') === String(USERID);

/** The options of `save` for changing a plan's state. */
const changing = (plan: ServerRecord, live_state: string) => ({
  service: updateLivePlanInfo,
  params: { live_id: text(plan, 'LIVE_ID'), live_state },
  repeatable: true,
});

/**
 * Returns nothing, so `return toast(...)` can end a method early.
 */
const toast = (words: string) => void VekApiUI.showToast(words);

let plans: List<ServerRecord>;

/** Broadcasts that are planned, running or over. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    plans = list({
      service: 'MiraBrelLive.service.PageQueryLivePlanListService',
      pageSize: 15,
      tabs: { 未完成: '1', 已直播: '2' },
      query: ({ page: pageIndex, size: pageSize, tab: state }) => ({ pageIndex, pageSize, state }),
      fields: (plan) => {
        const begin = Dates.getDate(text(plan, 'BEG_DATE'));
        const state = stateOf(plan);
        // For a running plan, state '1', the owner gets `PUBLISHABLE` and `canEnd`, and others get
        // `canWatch`. A plan in state '0' gives its owner `PUBLISHABLE` alone and others none of
        // the three.
        const PUBLISHABLE = isOwn(plan) && state !== over;
        const canWatch = !isOwn(plan) && state === live;
        return {
          ...words[state],
          look: PUBLISHABLE || canWatch ? 'waiting' : '',
          begin: begin ? Dates.format(begin, 'MM-dd HH:mm') : '',
          PUBLISHABLE,
          canEnd: isOwn(plan) && state === live,
          canWatch,
          BACKABLE: state === over && text(plan, 'PLAYBACK_URL') !== '',
        };
      },
    });
    // The camera and the player fill the screen, and a plan's state may have changed meanwhile.
    VekApiUI.onWindowShow(() => {
      device.screen.fullScreen(false);
      plans.reload();
    });
  },

  onLiveItemClick(plan: ServerRecord) {
    if (!text(plan, 'LIVE_ID')) return;
    if (!device.live) toast('应用暂未支持直播服务');
    else if (stateOf(plan) === over) void page.backLive(plan);
    else if (isOwn(plan)) void page.startLive(plan);
    else if (stateOf(plan) === live) void page.toViewLive(plan);
    else toast('尚未开播，敬请期待');
  },

  /** Starts a broadcast, or goes on with one that the presenter had left. If the stream is still running, it is shown instead. */
  async startLive(plan: ServerRecord) {
    const setting = await getLiveSettings();
    if (!setting) return;
    if (!text(setting, 'PUSH_DOMAIN_NAME')) return toast('尚未配置直播推流域名，请先设置');
    VekApiUI.loader.show();
    // A start time means that the stream is still running. The player opens then, and the plan's
    // state isn't written.
    if (await getOnlineLiveStream(plan)) return void page.toViewLive(plan);
    // The camera opens only once the state is saved; otherwise the plan would still count as
    // waiting and others couldn't watch it.
    if (await save({ ...changing(plan, live), failed: because('开始直播失败') })) page.publicVideo(plan, setting);
  },

  async toViewLive(plan: ServerRecord) {
    const setting = await getLiveSettings();
    if (!setting) return;
    // Watching live takes both the play domain and the signing key, so each is checked with a
    // message of its own.
    if (!text(setting, 'PLAY_DOMAIN_NAME')) return toast('尚未配置直播播流域名，请先设置');
    if (!text(setting, 'URL_SIGN_KEY')) return toast('尚未配置URL鉴权签名key，请先设置');
    page.playVideo(plan, setting);
  },

  async closeLive(plan: ServerRecord) {
    const ended = await save({
      confirm: { msg: '确定要结束当前直播？', cancelText: '取消', sureText: '结束' },
      ...changing(plan, over),
      failed: because('更新直播信息失败'),
    });
    // Ending a broadcast opens no other page, so the list is reloaded here and not left to the
    // window's next appearance.
    if (ended) plans.reload();
  },

  async backLive(plan: ServerRecord) {
    // Checked before the settings are loaded, which spares a request for a plan without a
    // recording.
    if (!text(plan, 'PLAYBACK_URL')) return toast('暂未设置回放地址，无法回放');
    const setting = await getLiveSettings();
    if (setting) page.playVideo(plan, setting);
  },

  publicVideo(plan: ServerRecord, setting: ServerRecord) {
    VekApiUI.openWindow('html/live/publish', 'publicVideo', { live_info: { ...plan, setting } });
  },

  playVideo(plan: ServerRecord, setting: ServerRecord) {
    VekApiUI.openWindow('html/live/play', 'playVideo', { live_info: { ...plan, setting } });
  },
});
