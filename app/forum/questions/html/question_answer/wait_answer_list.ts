/*
 * Lists the questions that wait for the signed-in user's answer, by giving `pendingList` a paged
 * query, a function that turns each record into what is shown, and the actions for answering and
 * opening.
 */
import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { mediaIn } from '../../../shared/attachments';
import { pendingList } from '../../../shared/pending';
import { answerQuestion, openQuestion, personIn } from '../../_entries';

const { USERID: user_id } = VekApi.getLoginUser();

/** The questions that still wait for the moderator's answer. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    pendingList({
      service: 'MiraBrelService.question.PageQueryModeratorToAnswerService',
      query: ({ page: pageindex, size: pageSize }) => ({ user_id, pageindex, pageSize }),
      read: (question) => ({
        author: personIn(question, 'question_user'),
        at: text(question, 'create_date'),
        text: text(question, 'question_content'),
        media: mediaIn(Vek.getVal(question, 'attachEntities', '1')),
      }),
      label: '回答',
      // Answering needs just the question's id, whereas `open` hands over the whole record.
      answer: (question) => answerQuestion(text(question, 'question_id')),
      open: (question) => openQuestion(question),
    });
  },
});
