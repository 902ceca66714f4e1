import {
  $, checkLogin, checkUpdate, createRows, definePage, getFileServerURL, getWXShopUrl, loadImageUrl, VekApi, VekApiUI,
  type AppConfig, type ServerRecord,
} from 'core';
import { startCarousel } from './_carousel';

/** A picture that the company shows while the app starts; a tap on it opens what it is about. */
interface Slide {
  /** -1 or empty: nothing. */
  refId: string | number;
  type: string | number;
  coverImg: string;
}

type Target = [window: string, title: string, content: string, params: ServerRecord];

/** The page behind each kind of slide. A live stream has none. */
const targets: Record<string, (id: Slide['refId']) => Target | Promise<Target | undefined>> = {
  0: (activity_id) => ['activityInfo', '活动详情', 'html/activity/info', { activity_id }],
  1: (comp_act_id) => ['activity_pk_info', 'PK活动详情', 'html/activity/pk_info', { comp_act_id }],
  2: (path_id) => ['growth_path_info', '成长路径', 'html/growth_path/info', { path_id, rightBtnText: '更多' }],
  3: findKnowledge,
  4: (post_id) => ['forum_post_info', '帖子详情', 'html/forum/info', { post_id }],
  6: (new_id) => ['new_detail', '公司公告', 'html/article/index', { new_id }],
};

async function findKnowledge(info_id: Slide['refId']): Promise<Target | undefined> {
  const service = 'MiraBrelService.clerk.material.QueryClerkMaterialStoreService';
  const asked = { userId: VekApi.getLoginUser().USERID, group_id: '', search_key: '', info_id };
  const { data } = await VekApi.invoke(service, asked);
  const read = (record: unknown, name: string) => VekApi.getVal(record, name, '1');
  const item = VekApi.getJson(read(VekApi.getJson(data)[0], 'INFO_LISTS'))[0];
  if (!read(item, 'info_id') || !read(item, 'group_id')) {
    void VekApiUI.showToast('获取知识信息失败');
    return undefined;
  }
  return ['task_info_details', '知识详情', 'html/study/task_info_details', {
    info_id: read(item, 'info_id'),
    record_id: read(item, 'last_record_id'),
    state: read(item, 'store_state'),
    learn_type: '1',
    group_id: read(item, 'group_id'),
    group_name: read(item, 'group_name'),
    path_id: '',
    max_rate: read(item, 'achieve_accuracy'),
    is_set_top: read(item, 'is_set_top'),
  }];
}

/** The kept session is to be renewed before it is used. */
let isRenewalDue = false;
let areSlidesDone = false;
/** The person has gone on from the slides already. */
let isLeft = false;

/** Covers the start: signs the user in again, shows the company's slides, and then opens the main window. */
export const page = definePage({
  ready({ appname, debug }: AppConfig) {
    $('#name').text(appname ?? '');
    document.body.style.setProperty('--safe-top', `${device.facts.safeArea().top}px`);
    if (['1', '2', '3'].includes(String(debug))) device.app.setRemoteDebugging(true);
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ initHead: true, initStatusBarStyle: false });
    VekApiUI.setKeyBack(() => {});
    VekApi.invokeHistory(true);
    void device.app.clearCache(1);
    setTimeout(page.tidyUp, 3000);
    setTimeout(checkUpdate, 15_000);
    page.setStup();
  },

  tidyUp() {
    void device.files.remove('fs://downloads');
    void device.files.remove('fs://picture');
    VekApiUI.uploadAppLog();
  },

  /** Goes on with the user who is signed in; otherwise the login window opens, and its login leads on. */
  setStup() {
    if (!checkLogin()) return;
    isRenewalDue = !areSlidesDone;
    void page.onUserlog();
  },

  async onUserlog() {
    const isDue = isRenewalDue;
    isRenewalDue = false;
    if (isDue && !(await page.renewSession())) return;
    if (areSlidesDone) page.openMain();
    else await page.showSlides();
  },

  /** False when the server refuses the kept password; the login window is open then. */
  async renewSession(): Promise<boolean> {
    const usercode = VekApi.getLoginUser()._usercode;
    const password = await VekApi.getPassword(usercode);
    if (!usercode || !password) return true;
    $('#state').text('正在登录中...');
    const { success, msg, unanswered } = await VekApi.login(usercode, password);
    $('#state').text('');
    // Without a connection the old session has to do.
    if (unanswered) return true;
    if (!success) {
      await VekApiUI.alert(msg || '登录验证失败');
      checkLogin(false, null, true);
      return false;
    }
    VekApi.storage('PosBillID', '');
    void getWXShopUrl('', true);
    void getFileServerURL(true);
    return true;
  },

  async showSlides() {
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/settinglogin/app/query');
    areSlidesDone = true;
    const setting = VekApi.getJson(data);
    const read = (name: string) => VekApi.getVal(setting, name, '1');
    const list: Slide[] = VekApi.getJson(read('subList'));
    if (!read('settingId') || !Array.isArray(list) || !list.length) return page.openMain();

    const seconds = VekApi.getFloatValue(read('countSeconds'));
    $('#slides').removeClass('dn');
    startCarousel(createRows(VekApiUI.getTemplateByID('slide'), list), seconds > 0 ? (seconds * 1000) / list.length : 2000);
    loadImageUrl('#slides');
    $('#counter').toggleClass('dn', String(read('canCount')) !== '1');
    $('#skip').toggleClass('dn', String(read('canSkip')) !== '1');
    page.count(seconds);
  },

  count(seconds: number) {
    if (isLeft) return;
    $('#counter').text(`${seconds}s后关闭`);
    if (seconds > 0) setTimeout(() => page.count(seconds - 1), 1000);
    else page.skip();
  },

  skip() {
    isLeft = true;
    page.setStup();
  },

  async openSlide({ refId, type }: Slide) {
    if (String(type) === '-1' || ['', '-1'].includes(String(refId ?? ''))) return;
    page.skip();
    const target = await targets[String(type)]?.(refId);
    if (!target) return;
    const [window, title, content, params] = target;
    // The main window comes first: it is what the person returns to.
    setTimeout(() => VekApiUI.openWindow('base', window, { title, content, ...params }), 1000);
  },

  /** It stays open for good, also when somebody else signs in. */
  openMain() {
    if (device.windows.names().includes('index')) return;
    device.windows.open({
      name: 'index',
      url: VekApiUI.getChannelFile('widget://index.html'),
      bounces: false,
      zoom: false,
      swipeBack: false,
      transition: 'fade',
      // It comes into sight with its header and tabs drawn.
      delay: 250,
    });
  },
});
