/*
 * Draws the paged list of a member's plans and opens the pages reached from it, handing on the
 * plan's id and state as page parameters, which `_plans` reads there as it loads.
 */
import { Dates, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { showMember } from './_member';
import { lookOf, member, plans } from './_plans';

/** The member's plans of one kind. */
export function listPlans(service: string, fields?: (plan: ServerRecord) => ServerRecord): List<ServerRecord> {
  VekApiUI.initLayout();
  showMember();
  return list({
    at: '.plans',
    service: `${plans}.${service}`,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize }) => ({ vip_id: member.vip_id, pageindex, pagesize }),
    fields(plan) {
      const date = Dates.getDate(text(plan, 'plan_date'));
      // The caller's `fields` come last, so they win over the date and the look. A plan in state
      // 已审批 gets type `2` and mark `√`.
      return {
        monthAndDay: date ? Dates.format(date, 'MM月dd') : '',
        year: date ? Dates.format(date, 'yyyy') : '',
        ...lookOf(text(plan, 'msg')),
        ...fields?.(plan),
      };
    },
  });
}

/** Opens a page about one of the member's plans, or about a new one. */
export function openPage(window: string, title: string, content: string, plan?: ServerRecord): void {
  // Without a plan this is undefined and its spread adds nothing, so a new plan's page gets
  // neither `plan_id` nor `msg`.
  const known = plan && { plan_id: text(plan, 'plan_id'), msg: text(plan, 'msg') };
  VekApiUI.openWindow('base', window, { title, content, ...member, ...known });
}
