import { definePage, VekApi, VekApiUI } from 'core';
import { collocationCircle } from '../../_collocation';
import { feed } from '../../_posts';

const { USERID: user_id } = VekApi.getLoginUser();

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    feed(collocationCircle, {
      tabs: ['最新', '最好', '我的'],
      service: 'keloBrelService.service.comment.CollocationringQueryService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, tab: type }) => ({ pageindex, pagesize, user_id, type }),
    });
  },
});
