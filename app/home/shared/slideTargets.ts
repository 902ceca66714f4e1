/*
 * Turns the type and id of a tapped picture into what is needed to open its window. The type, made
 * a string, picks a function from a table, and that function gets the id. Type 3 alone asks the
 * server first, because its page needs fields of the record besides the id.
 */
import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { recordOf, text } from 'kit';

/**
 * The order counts: `openSlide` takes the tuple apart by position. It spreads `params` after title
 * and content, so a param with either name would replace that value.
 */
type Target = [window: string, title: string, content: string, params: ServerRecord];

/** The page for each kind of the company's pictures. Live streams have no page. */
const targets: Record<string, (id: string) => Target | Promise<Target | undefined>> = {
  0: (activity_id) => ['activityInfo', '活动详情', 'html/activity/info', { activity_id }],
  1: (comp_act_id) => ['activity_pk_info', 'PK活动详情', 'html/activity/pk_info', { comp_act_id }],
  2: (path_id) => ['growth_path_info', '成长路径', 'html/growth_path/info', { path_id, rightBtnText: '更多' }],
  3: findKnowledge,
  4: (post_id) => ['forum_post_info', '帖子详情', 'html/forum/info', { post_id }],
  6: (new_id) => ['new_detail', '公司公告', 'html/article/index', { new_id }],
};

async function findKnowledge(info_id: string): Promise<Target | undefined> {
  const service = 'MiraBrelService.clerk.material.QueryClerkMaterialStoreService';
  const asked = { userId: VekApi.getLoginUser().USERID, group_id: '', search_key: '', info_id };
  const { data } = await VekApi.invoke(service, asked);
  const item = recordOf(VekApi.getVal(recordOf(data), 'INFO_LISTS', '1'));
  // The page gets both ids, so a record that lacks either opens nothing. The user is told here,
  // and callers can treat undefined as "do nothing".
  if (!text(item, 'info_id') || !text(item, 'group_id')) {
    void VekApiUI.showToast('获取知识信息失败');
    return undefined;
  }
  return [
    'task_info_details',
    '知识详情',
    'html/study/task_info_details',
    {
      info_id: text(item, 'info_id'),
      record_id: text(item, 'last_record_id'),
      state: text(item, 'store_state'),
      learn_type: '1',
      group_id: text(item, 'group_id'),
      group_name: text(item, 'group_name'),
      path_id: '',
      max_rate: text(item, 'achieve_accuracy'),
      is_set_top: text(item, 'is_set_top'),
    },
  ];
}

/** The page that a tap on a picture opens. Undefined when there is none, and after a failure. */
export const findSlideTarget = async (type: unknown, id: unknown): Promise<Target | undefined> =>
  targets[String(type)]?.(String(id));
