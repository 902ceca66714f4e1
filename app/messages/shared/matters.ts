import { Dates } from 'core';

export type Target = [window: string, content: string, title: string, params?: Record<string, unknown>];

/** The subject of a message. Besides `ref_id` it has the fields that the page of its kind needs. */
export interface Matter {
  ref_id?: number | string;
  [field: string]: any;
}

/** The titles of articles and notices, by the number of their section. */
export const sections = ['', '时尚资讯', '学习园地', '陈列指导', '公司公告', 'Ipad资讯', '货品学习'];

const hasEnded = (time: unknown) => {
  const end = Dates.getDate(time);
  return !!end && Date.now() >= end.getTime();
};

/** The pages that both push messages and the notices of the message centre open. */
export const matters = {
  material: ({ ref_id, record_id, group_id, group_name, is_set_top }: Matter): Target => [
    'task_info_details',
    'html/study/task_info_details',
    '知识详情',
    { info_id: ref_id, record_id, state: 0, learn_type: 1, group_id, group_name, is_set_top: is_set_top || 0 },
  ],
  test: ({ ref_id, send_id }: Matter): Target => [
    'study_online_answer',
    'html/study/online_answer',
    '线上答题',
    { schemeId: ref_id, recordState: '1', sendId: send_id },
  ],
  taskCard: ({ ref_id, beg_date, end_date }: Matter): Target => [
    'task_card_detail',
    'html/task/task_card_detail',
    '任务详情',
    { task_id: ref_id, state_code: 1, p_state: '', date: `${beg_date ?? ''}~${end_date ?? ''}` },
  ],
  questionnaire: ({ ref_id, end_date }: Matter): Target => [
    'activity_pk_info',
    'html/questionnaire/dy_details',
    '问卷调研详情',
    { question_id: ref_id, state: 2, item_state: hasEnded(end_date) ? 2 : 1 },
  ],
  forum: (): Target => ['forum_post_unread_nums', 'html/forum/unread_nums', '论坛消息'],
  questions: (): Target => ['massage_list', 'html/question_answer/massage_list', '我的消息'],
  feedback: (): Target => ['massage_list', 'html/green_channel/massage_list', '我的消息'],
};
