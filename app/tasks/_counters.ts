import { html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { number } from 'kit';
import type { TaskExecutionQuery } from './_scope';

/** The figures that show how far a task is. Those with a `kind` lead to the members whom they count. */
const counters = [
  { field: 'wh_num', name: '维护总量', unit: '人', kind: '-1' },
  { field: 'unwh_num', name: '待维护会员', unit: '人', kind: '1' },
  { field: 'iswh_num', name: '已维护会员', unit: '人', kind: '2' },
  { field: 'rebuy_num', name: '回购会员', unit: '人', kind: '3' },
  { field: 'rebuy_bill', name: '回购单据', unit: '单', kind: '' },
];

/** A tap on a figure runs the page's `openCounter`. */
export const drawCounters = (counts: ServerRecord, activeKind?: string): Markup =>
  html`<div class="figures counters">${counters.map(
    ({ field, name, unit, kind }) =>
      html`<div class="counter ${kind && kind === activeKind ? 'active' : ''}" tap="openCounter" role="button" title="${name}" query_type="${kind}"><div class="figure-name">${name}</div><div class="figure">${number(counts, field)}<span class="unit">${unit}</span></div></div>`,
  )}</div>`;

export const openRebuyBills = (query: TaskExecutionQuery): void =>
  VekApiUI.openWindow('base', 'taskRebuyOrder', { title: '回购单据', content: 'html/task/rebuy_order', ...query });
