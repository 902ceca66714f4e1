import { definePage } from 'core';
import { showReviewTasks } from '../../../_reviewTasks';

/** The display tasks that the regional auditor reviews. */
export const page = definePage({
  ready: () =>
    showReviewTasks({ service: 'displayTaskCheck', waiting: '待审核', title: '陈列任务审核', state: 2, reviewType: 0 }),
});
