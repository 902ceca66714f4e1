import { definePage, VekApi, VekApiUI } from 'core';
import { displayCircle } from '../../_display';
import { feed } from '../../_posts';

const { DEPARTID: department_id = '', USERID: user_id } = VekApi.getLoginUser();

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    feed(displayCircle, {
      tabs: ['最新', '最热', '我的'],
      service: 'keloBrelService.service.comment.DisplayQueryService',
      pageSize: 15,
      query: ({ page: number, size: pagesize, tab: type }) => ({ pageindex: number - 1, pagesize, department_id, user_id, type }),
    });
  },
});
