/*
 * Shows one notice through `showArticle`, and reveals the button bar only when the notice has
 * loaded. Both buttons hand the page's `new_id` on to the window they open.
 */
import { $, definePage, VekApiUI } from 'core';
import { number, text } from 'kit';
import { showArticle } from '../../_article';

const { new_id = '', title } = device.page.params;

/** A company notice, with buttons for its quiz and for feedback. */
definePage({
  ready() {
    VekApiUI.initLayout();
    showArticle({
      showsShares: true,
      loaded(notice) {
        // Only an empty title is replaced by the notice's own; a missing one is undefined and
        // doesn't match.
        if (title === '') void VekApiUI.callFunction(device.page.window, '', 'changeTitle', text(notice, 'newTitle'));
        $('.foot-bar').removeClass('dn');
        $('.answer').toggleClass('dn', number(notice, 'questionCount') <= 0);
      },
    });
    VekApiUI.addEventCallback('task_fail', () => device.windows.close());
  },

  start: () =>
    VekApiUI.openWindow('base', `answer_question${Date.now()}`, {
      title: '开始答题',
      content: 'html/companyNotice/answer_question',
      new_id,
    }),

  feedback: () =>
    VekApiUI.openWindow('base', 'feedback', {
      title: '反馈',
      content: 'html/companyNotice/feedback',
      rightBtnText: '发表',
      new_id,
    }),

  // The notice list refreshes on this event, so its unread marks are loaded anew.
  onKeyBackCall: () => VekApiUI.sendEvent('read'),
});
