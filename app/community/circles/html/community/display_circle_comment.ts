import { definePage } from 'core';
import { ratingDialog } from '../../_rating';

export const page = definePage({
  ready() {
    ratingDialog({
      service: 'keloBrelService.service.comment.DisPlayCommentInsertService',
      key: 'display_id',
      post: device.page.params.display,
    });
  },
});
