import type { JsonRecord } from '../../../device/contract';
import { VekApi } from 'core';

/** What a push message is about. The server adds what its page needs. */
export interface Reference extends JsonRecord {
  ref_type?: number | string;
  ref_id?: number | string;
}

type Target = [window: string, content: string, title: string, params?: JsonRecord];

const hasEnded = (time: unknown) => {
  const end = VekApi.getDate(time as string);
  return !!end && Date.now() >= end.getTime();
};

/** The page behind each kind of push message. */
export const targets: Record<number, (about: Reference) => Target> = {
  1: ({ ref_id }) => ['new_detail', 'html/article/index', '', { new_id: ref_id }],
  2: ({ ref_id, record_id, group_id, group_name, is_set_top }) => [
    'task_info_details',
    'html/study/task_info_details',
    '知识详情',
    {
      info_id: ref_id,
      record_id,
      state: 0,
      learn_type: 1,
      group_id,
      group_name,
      is_set_top: is_set_top || 0,
    },
  ],
  3: () => ['study_mission', 'html/study/task_list', '学习任务'],
  4: ({ ref_id }) => ['growth_path_info', 'html/growth_path/info', '成长路径', { my_path: 0, path_id: ref_id }],
  5: ({ ref_id, send_id }) => [
    'study_online_answer',
    'html/study/online_answer',
    '线上答题',
    {
      schemeId: ref_id,
      recordState: '1',
      sendId: send_id,
    },
  ],
  6: ({ ref_id, beg_date, end_date }) => [
    'task_card_detail',
    'html/task/task_card_detail',
    '任务详情',
    {
      task_id: ref_id,
      state_code: 1,
      p_state: '',
      date: `${beg_date ?? ''}~${end_date ?? ''}`,
    },
  ],
  7: ({ ref_id }) => ['forum_post_info', 'html/forum/info', '帖子详情', { post_type: '0', post_id: ref_id }],
  8: ({ ref_id }) => [
    'taskInfo',
    'html/task/info',
    '任务详情',
    {
      task_id: ref_id,
      footer_file: 'html/templates/foot_commit_btn',
    },
  ],
  9: ({ ref_id, end_date }) => [
    'activity_pk_info',
    'html/questionnaire/dy_details',
    '问卷调研详情',
    {
      question_id: ref_id,
      state: 2,
      item_state: hasEnded(end_date) ? 2 : 1,
    },
  ],
  101: () => ['forum_post_unread_nums', 'html/forum/unread_nums', '论坛消息'],
  102: () => ['massage_list', 'html/question_answer/massage_list', '我的消息'],
  103: () => ['massage_list', 'html/green_channel/massage_list', '我的消息'],
  104: ({ ref_id }) => [
    'check_depot_recheck_detail',
    'html/check_depot/recheck_detail',
    '整改任务详情',
    {
      report_id: ref_id,
      query_type: 0,
      check_type: 0,
    },
  ],
  105: ({ ref_id }) => [
    'check_depot_index',
    'html/check_depot/recheck_detail',
    '计划巡店整改审核',
    {
      report_id: ref_id,
      query_type: 2,
      check_type: 1,
    },
  ],
  106: ({ ref_id }) => [
    'inspect_question_info',
    'html/check_depot/inspect_question_info',
    '问题详情',
    {
      query_type: 0,
      question_type: 0,
      question_id: ref_id,
    },
  ],
  107: ({ ref_id, question_type }) => [
    'inspect_question_info',
    'html/check_depot/inspect_question_info',
    '问题详情',
    {
      query_type: 1,
      question_type: question_type || 0,
      question_id: ref_id,
    },
  ],
};
