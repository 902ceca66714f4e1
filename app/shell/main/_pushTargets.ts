/*
 * Turns the type number of a tapped push message into the window to open. `jumpPage` calls the
 * entry with the message's data and spreads the tuple's last element into the window's parameters;
 * a number without an entry opens nothing.
 */
import { type Matter, matters, type Target } from '../../messages/shared/matters';

/** The subject of a push message. */
export interface Reference extends Matter {
  /**
   * May come as text: `jumpPage` converts '4' to 4, and a missing type gives NaN, which matches no
   * entry.
   */
  ref_type?: number | string;
}

/** The page for each type of push message. */
export const targets: Record<number, (about: Reference) => Target> = {
  1: ({ ref_id }) => ['new_detail', 'html/article/index', '', { new_id: ref_id }],
  2: matters.material,
  3: () => ['study_mission', 'html/study/task_list', '学习任务'],
  // Drops the message's `ref_id`, so a push with 12 still opens the page with just `my_path` 0.
  4: () => ['growth_path_info', 'html/growth_path/info', '成长路径', { my_path: 0 }],
  5: matters.test,
  6: matters.taskCard,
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
  9: matters.questionnaire,
  101: matters.forum,
  102: matters.questions,
  103: matters.feedback,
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
  // Same page as 104, told apart by `query_type` and `check_type`.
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
  // Unlike 106, takes `question_type` from the message; missing or empty becomes 0.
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
