import { Brel, definePage, type ServerRecord, userInfo, VekApiUI } from 'core';
import { text } from 'kit';
import { withoutClerk } from '../../_scope';
import { careQuery, showFiltered } from '../../members/_filtered';
import { isOfUsersStore, stateLine } from '../../members/_operations';

const { params } = device.page;

/**
 * The lists by their `query_type`: all members of the task, those to look after, those looked after, those who bought again, and
 * those without a clerk.
 */
const kinds = ['-1', '1', '2', '3', withoutClerk];

/** A clerk can do something for his own members, and for those of his store whom nobody looks after. */
export function isOwn(member: ServerRecord): boolean {
  const clerk = text(member, 'vip_extend_id');
  return clerk ? clerk === userInfo?.USERID : isOfUsersStore(member);
}

/** The members of a task, for the company, the store or the clerk that the opener has chosen. */
export const page = definePage({
  ready() {
    if (!kinds.includes(String(params.query_type))) return VekApiUI.initLayout();
    showFiltered({
      service: (query) => Brel.task.getTaskVipList(query),
      query: (asked) => ({
        ...careQuery(asked),
        pageIndex: asked.pageIndex,
        pageSize: asked.pageSize,
        query_type: params.query_type,
        order_column: asked.order.by,
        order_type: asked.order.raise,
      }),
      fields: (member) => ({ more: stateLine(member), hasOptions: isOwn(member) || text(member, 'isShow') === '1' }),
      isShareable: () => String(params.query_type) === withoutClerk,
    });
  },
});
