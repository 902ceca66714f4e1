/*
 * Turns a notice into the window that it leads to. `prcNotifyClick` reads the server's record into
 * a `Notice`, picks a route by the push type code and opens the target that the route gives:
 * window, page, title and optional parameters. The routes for applications ask the server first,
 * so every result is awaited. Without a route or a target, no window opens.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, recordOf, request, text } from 'kit';
import { type Matter, matters, sections, type Target } from '../../../shared/matters';

/** What the routes need to know of a notice. `about` holds the extra fields of its kind. */
interface Notice {
  /**
   * Has to be a number, because a route compares it with `===`, while a notice may carry "4" as
   * well as 4.
   */
  subKind: number;
  refId: string;
  title: string;
  /**
   * Its `ref_id` falls back on that of the notice when the extras bring none.
   */
  about: Matter;
}

const applications = 'mira-service-mobile/api/mobile';
const toDos = (): Target => ['index_task', 'html/index_task', '任务'];

/** Loads an application, because its page depends on whether it has been decided. */
async function application(service: string, params: ServerRecord, choose: (state: (name: string) => string) => Target) {
  // Any failure ends in a toast and `undefined`, so the caller opens nothing. The server's own
  // message goes first; a success without a record is told as an application that no longer
  // exists.
  const { success, msg, data } = await covered(request(`${applications}/${service}`, params));
  const found = recordOf(data);
  if (success && found) return choose((name) => text(found, name));
  void VekApiUI.showToast(msg || (success ? '这条申请已不存在' : '查询数据失败'));
  return undefined;
}

/** The page for each kind of notice. Other kinds have no page. */
const routes: Record<string, (notice: Notice) => Target | Promise<Target | undefined>> = {
  10000: ({ refId }) => ['growth_path_info', 'html/growth_path/info', '成长路径', { path_id: refId, rightBtnText: '更多' }],
  10001: matters.questions,
  10002: matters.forum,
  10003: toDos,
  10004: toDos,
  10005: toDos,
  10006: toDos,
  10007: toDos,
  // Only "1" leads to the details; any other state leads to the page for confirming.
  10010: ({ refId: applyId }) =>
    application('storechange/app/query', { aplId: applyId }, (state) =>
      state('AUT_STATE') === '1'
        ? ['store_apply_detail', 'html/user/store_apply_detail', '调店申请详情', { applyId }]
        : ['store_apply_confirm', 'html/user/store_apply_confirm', '调店申请确认', { applyId }],
    ),
  // Here the default is the other way round: only "0" leads to the review, and any other state to
  // the details.
  10011: ({ refId: applyId }) =>
    application('register/get/detail/user', { aplId: applyId, method_type: 'GET' }, (state) =>
      state('state') === '0'
        ? ['user_register_check', 'html/user/user_register_check', '用户注册审核', { applyId }]
        : ['user_apply_detail', 'html/user/user_apply_detail', '用户申请详情', { applyId }],
    ),
  // A sub kind without a name in `sections` takes the notice's title: 4 gives "公司公告", while 7
  // keeps the title.
  10012: ({ subKind, refId, title }) => [
    'user_apply_detail',
    'html/article/index',
    sections[subKind] || title,
    { new_id: refId },
  ],
  10013: ({ subKind }) =>
    subKind === 2 ? ['wait_answer_list', 'html/green_channel/wait_answer_list', '待回复的反馈'] : matters.feedback(),
  10014: ({ about }) => matters.material(about),
  10015: ({ about }) => matters.test(about),
  10016: ({ about }) => matters.taskCard(about),
  10017: ({ about }) => matters.questionnaire(about),
  10018: () => ['growth_path_info', 'html/growth_path/info', '成长路径', { my_path: 0 }],
};

export const router = definePage({
  /** Opens the page that a notice is about. */
  async prcNotifyClick(notice: ServerRecord) {
    const refId = text(notice, 'ref_id');
    // `extras` goes before `EXTRAS`, and a notice with neither gets an empty object, so that the
    // lines below can read from it.
    const extras: Matter = VekApi.getJson(notice.extras ?? VekApi.getVal(notice, 'EXTRAS', '1')) || {};
    const target = await routes[text(notice, 'push_type_code')]?.({
      subKind: Number(text(notice, 'push_sub_type')),
      refId,
      title: text(notice, 'msg_title', 'type_name'),
      about: { ...extras, ref_id: extras.ref_id || refId },
    });
    if (!target) return;
    const [window, content, title, params] = target;
    // The route's parameters are spread last, so one named `title` or `content` would replace the
    // value given here.
    VekApiUI.openWindow('base', window, { title, content, ...params });
  },
});
