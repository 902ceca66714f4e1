// The questions of an answer record as numbered cells, grouped by kind. The page's style sheet imports `_review.css`.
import { $, createRows, definePage, onSlideIcoClick, type ServerRecord } from 'core';
import { draw, text } from 'kit';
import { byKind } from './_questions';
import templates from './_review.html';

$(document.body).append(templates);

/** Draws the cells. `isActive` decides which ones are marked. `names` says what a marked and an unmarked cell mean. */
export function drawCells(
  place: string,
  questions: ServerRecord[],
  isActive: (question: ServerRecord) => boolean,
  names: [active: string, other: string],
): void {
  definePage({ showPanels: (_: ServerRecord, head: HTMLElement) => onSlideIcoClick(head) });
  const groups = byKind(questions, (question) => text(question, 'QUESTIONS_TYPE'));
  $(place).empty();
  for (const group of groups) {
    const [card] = createRows($('#question-group').html(), [group]);
    draw($(card!).find('.cells'), 'question-cell', group.questions, (question, at) => ({
      number: at + 1,
      state: isActive(question) ? 'active' : '',
      label: `${at + 1}，${names[isActive(question) ? 0 : 1]}`,
    }));
    $(place).append(card!);
  }
}
