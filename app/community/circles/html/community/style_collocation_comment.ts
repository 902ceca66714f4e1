import { definePage } from 'core';
import { ratingDialog } from '../../_rating';

export const page = definePage({
  ready() {
    ratingDialog({
      service: 'keloBrelService.service.comment.CollocationringCommentInsertService',
      key: 'collocation_id',
      post: device.page.params.collocation,
      asksPraise: true,
    });
  },
});
