/*
 * Lists the feedback that awaits an answer and opens the reply editor for the chosen one. Each
 * record is mapped to the fields that `pendingList` is given, with its text decoded from the
 * percent form.
 */
import { definePage, type ServerRecord, userInfo, Vek, VekApiUI } from 'core';
import { text } from 'kit';
import { mediaIn } from '../../../shared/attachments';
import { pendingList } from '../../../shared/pending';
import { decode, openReply } from '../../_feedback';

/** The feedback that no administrator has answered yet. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    pendingList({
      service: 'mira-service-mobile/api/mobile/feedback/app/query/admin/feedback',
      query: ({ page: pageIndex, size: pageSize }) => ({ user_id: userInfo!.USERID, pageIndex, pageSize }),
      read: (feedback) => ({
        author: {
          id: text(feedback, 'FEEDBACK_USER_ID'),
          name: text(feedback, 'USER_NAME'),
          photo: text(feedback, 'USER_IMG'),
          sex: text(feedback, 'USER_SEX'),
        },
        at: text(feedback, 'FEEDBACK_DATE'),
        text: decode(text(feedback, 'FEEDBACK_CONTENT')),
        media: mediaIn(Vek.getVal(feedback, 'ATTACHLIST', '1')),
      }),
      label: '回复',
      answer: page.reply,
    });
  },

  // Type 8 with the feedback's own id begins a new conversation. No role is passed on, so the
  // editor addresses the author by name.
  reply: (feedback: ServerRecord) =>
    openReply({ type: 8, ref_id: text(feedback, 'FEEDBACK_ID') }, { feedback_username: text(feedback, 'USER_NAME') }),
});
