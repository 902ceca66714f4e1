// A record in a store's history. A tap runs the page's function `openRecord` or `deleteRecord`. The page's style sheet imports
// `_history.css`.
import { $, type ServerRecord, VekApi } from 'core';
import { dayOf, text } from 'kit';
import { type InspectionHistoryRecord, isReport, reportFigures, stateTag } from '../shared/records';
import templates from './_history.html';

$(document.body).append(templates);

/**
 * An inspector can delete some of her own records: drafts, reports that leave the store nothing to do, and reports about which
 * the store has done nothing yet.
 */
function canDelete(record: InspectionHistoryRecord): boolean {
  if (text(record, 'USER_ID') !== String(VekApi.getLoginUser().USERID)) return false;
  const state = text(record, 'STATE_VALUE');
  return state === '待整改' ? text(record, 'rech_count') === '0' : state === '无需整改' || text(record, 'state') === '0';
}

export function historyFields(record: InspectionHistoryRecord): ServerRecord {
  const isQuestion = !isReport(record) && Boolean(text(record, 'QUESTION_ID'));
  const hasId = isReport(record) || isQuestion;
  return {
    hasLines: hasId,
    label: isReport(record) ? '巡店计划：' : isQuestion ? '巡店项目：' : text(record, 'ITEM_TYPE'),
    figures: isQuestion ? '' : reportFigures(record),
    question: isQuestion ? text(record, 'REMARK') : '',
    day: dayOf(text(record, 'CHECK_DATE')),
    state: stateTag(text(record, 'STATE_VALUE')),
    canDelete: hasId && canDelete(record),
  };
}
