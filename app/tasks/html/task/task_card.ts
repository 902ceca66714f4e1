/*
 * Lists the small tasks in pages of 15 and hands a tapped card's texts and states to the detail
 * window.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { dayOf, list, text } from 'kit';
import { cardService, stateClasses } from '../../_cards';
import { hear } from '../../_scope';

/**
 * The start must come first: 2024-05-01 and 2024-05-07 give "2024-05-01~2024-05-07", and the
 * detail page takes the part after "~" as the card's last day.
 */
const periodOf = (card: ServerRecord): string => ['BEG_DATE', 'END_DATE'].map((name) => dayOf(text(card, name))).join('~');

/** The small tasks that everybody answers with a report. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const cards = list({
      service: cardService('page/task'),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize }),
      fields: (card) => ({ period: periodOf(card), stateClass: stateClasses[text(card, 'FINISH_STATE')] }),
    });
    // The report page sends this event once an answer is saved, so the card's new state appears
    // here.
    hear('onRefresh', cards.reload);
  },

  openCard: (card: ServerRecord) =>
    VekApiUI.openWindow('base', 'task_card_detail', {
      title: '任务详情',
      content: 'html/task/task_card_detail',
      task_id: text(card, 'TASK_ID'),
      title_name: text(card, 'TASK_TITLE'),
      date: periodOf(card),
      state_code: text(card, 'FINISH_STATE'),
      state: text(card, 'FINISH_STATE_NAME'),
      p_state: text(card, 'DATE_STATE'),
    }),
});
