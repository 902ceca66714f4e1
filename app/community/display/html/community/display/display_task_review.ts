import { definePage } from 'core';
import { showReviewTasks } from '../../../_reviewTasks';

/** The display tasks that head office approves. */
export const page = definePage({
  ready: () => showReviewTasks({ service: 'displayTaskPass', waiting: '待审批', title: '陈列任务审批', state: 3, reviewType: 1 }),
});
