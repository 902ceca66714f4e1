/*
 * Hands `startFeedback` the three services for feedback on a learning material. Here the subject
 * is `info_id`, and the names of the id and file fields differ from those for company notices.
 */
import { definePage, VekApiUI } from 'core';
import { startFeedback } from '../../_feedback';

const service = 'mira-service-mobile/api/mobile/store';

definePage({
  ready() {
    VekApiUI.initLayout();
    startFeedback({
      services: {
        post: `${service}/insert/material/feedback`,
        list: `${service}/query/material/feedback`,
        remove: `${service}/remove/feedback`,
      },
      subject: { info_id: device.page.params.info_id ?? '' },
      idName: 'feedbackId',
      filesName: 'ATTACH_LIST',
    });
  },
});
