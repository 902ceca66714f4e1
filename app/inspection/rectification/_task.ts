// The task that a report leaves to its store, as the store and its auditor see it. Pages import `_task.css`.
import { $, html, type ServerRecord, VekApi } from 'core';
import { dayOf, number, text } from 'kit';
import { storeName } from '../shared/stores';
import templates from './_task.html';

$(document.body).append(templates);

export type RectifyTask = ServerRecord;

export const inspectionService = 'MiraBrelService.checkDepot';

const { params } = device.page;
/** The user of the page: "0" is the store, "1" the auditor. With "3" an item can only be looked at. */
export const check_type = text(params, 'check_type');
export const isStore = check_type === '0';

export const { USERID: user_id, DEPARTID: ownStore = '' } = VekApi.getLoginUser();
/** The store that the page is about. */
export const depot_id = text(params, 'depot_id') || ownStore;

/** The states of a task, by its `RESULT`. */
export const TaskState = { withStore: '0', withAuditor: '2', done: '1' };
const looks: Record<string, string> = { [TaskState.withAuditor]: 'waiting', [TaskState.done]: 'success' };

export const taskService = `${inspectionService}.${isStore ? 'PageQueryRectifyTaskListService' : 'PageQueryRectifyCheckListService'}`;
/** The parameters that say who asks. An auditor's request names him too. */
export const asker = (storeId: string): ServerRecord => ({ depot_id: storeId, ...(!isStore && { user_id }) });

/** Says that there is nothing yet. A tap on these words asks again, because something may have come meanwhile. */
export const nothingYet = (words: string, again: () => unknown): JQuery =>
  $('<div class="nodata">')
    .text(`${words}，点击重新获取`)
    .on('click', () => void again());

function scoresOf(task: RectifyTask) {
  const [score, full, review] = ['SCORE', 'TOTAL_SCORE', 'REVIEW_SCORES'].map((name) => number(task, name));
  const reviewed = review ? `${review}/${full}` : '-';
  return html`<b class="figure">${score}</b>/${text(task, 'TOTAL_SCORE')}，复核得分${reviewed}，得分率${text(task, 'SCORE_RATE')}%`;
}

/** The fields for the template `task`. */
export function taskFields(task: RectifyTask): ServerRecord {
  const [count, passed, rejections] = ['TOTAL_RECTIFY_NUM', 'RECTIFIED_NUM', 'REJECT_NUM'].map((name) => number(task, name));
  return {
    heading: isStore ? `巡店计划：${text(task, 'TITLE')}` : storeName(task),
    plan: isStore ? '' : text(task, 'TITLE'),
    state: html`${rejections > 0 && html`<i class="tag">驳回${rejections}次</i>`}<i class="tag ${looks[text(task, 'RESULT')] ?? 'danger'}">${text(task, 'RESULT_DESCRIBE')}</i>`,
    progress: `待整改共${count}项${passed > 0 ? `，已审核通过${passed}项` : ''}`,
    finishDay: dayOf(text(task, 'RECH_FINISH_DATE')),
    day: dayOf(text(task, 'REPORT_DATE')),
    scores: scoresOf(task),
  };
}
