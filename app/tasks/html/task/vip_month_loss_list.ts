import { definePage, VekApi, VekApiUI } from 'core';
import { text, today } from 'kit';
import { careQuery, showFiltered } from '../../members/_filtered';
import { isOfUsersStore, stateLine } from '../../members/_operations';

const { params } = device.page;

/** The clerk's own members in a task of this month: those with a birthday ("2"), or those who have stayed away ("3"). */
export const page = definePage({
  ready() {
    const task_type = text(params, 'task_type');
    if (!['2', '3'].includes(task_type)) return VekApiUI.initLayout();
    const { USERID: clerk_ids, DEPARTID: depot_ids } = VekApi.getLoginUser();
    showFiltered({
      service: 'MiraBrelService.Task.QueryPeriodTaskVipListService',
      query: (asked) => ({
        ...careQuery(asked),
        pageIndex: asked.pageIndex,
        pageSize: asked.pageSize,
        task_type,
        date: today(),
        query_type: '',
        order_column: asked.order.by,
        order_type: asked.order.raise,
        clerk_ids,
        depot_ids,
      }),
      fields: (member) => ({ more: stateLine(member), hasOptions: isOfUsersStore(member) || text(member, 'isShow') === '1' }),
      isShareable: () => true,
      // Only the server knows which task this is. Everything that is done here counts for that task.
      loaded: ({ data }) => void (params.task_id = text(data, 'task_id')),
    });
  },
});
