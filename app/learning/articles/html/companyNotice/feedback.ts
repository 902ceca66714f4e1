/*
 * Hands `startFeedback` the three services for a notice's feedback, with the page's `new_id` as
 * the subject, or '' if there is none.
 */
import { definePage, VekApiUI } from 'core';
import { startFeedback } from '../../_feedback';

const service = 'mira-service-mobile/api/mobile/info/app';

definePage({
  ready() {
    VekApiUI.initLayout();
    startFeedback({
      services: { post: `${service}/add/feedback`, list: `${service}/query/feedback`, remove: `${service}/delete/feedback` },
      subject: { new_id: device.page.params.new_id ?? '' },
      idName: 'feedback_id',
      filesName: 'attachEntityList',
    });
  },
});
