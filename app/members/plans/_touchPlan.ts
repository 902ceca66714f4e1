/*
 * Draws, fills, checks and reads back the form of a touch plan: its head, its three stages in tabs
 * and the return plans linked to it. The field tables drive all of these steps, so a field's name
 * is at once its row, its key in the server's record and its parameter when saving. `showPlan` has
 * to run before `readPlan`, because it draws the rows and keeps the plan's stages in `known`, from
 * which saving takes their ids. Ticks of linked plans live only in the page as a class, and
 * `ticked` collects them from there.
 */
import { $, definePage, listIn, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, form, request, rowsOf, text } from 'kit';
import { textEditor } from '../shared/fieldRows';
import { member, plans } from './_plans';
import type { PlanKind } from './_openedPlan';
import { dayEditor, demandsOf, drawRows, isTooLate, longText, type PlanField } from './_rows';
import { staffEditor } from './_staff';
import markup from './_touchPlan.html';

$(document.body).append(markup);

/** Whether the clerk writes the plan, sums it up, or only reads it. */
export type Mode = 'edit' | 'summary' | 'read';

const chosen = { placeholder: '请选择' };
const head: PlanField[] = [
  { name: 'plan_date', label: '执行时间', editor: dayEditor, demand: '请选择执行时间', ...chosen },
  { name: 'plan_runclerk_id', label: '执行顾问', editor: staffEditor, demand: '请选择执行顾问', ...chosen },
  { name: 'plan_assistclerk_id', label: '协助顾问', editor: staffEditor, demand: '请选择协助顾问', ...chosen },
  { name: 'paln_supervisor_name', label: '监督人', editor: textEditor(), demand: '请输入监督人' },
  { name: 'plan_vip_needs', label: '顾客需求', editor: longText, demand: '请输入顾客需求' },
  { name: 'plan_purpose', label: '感动目的', editor: longText, demand: '请输入感动目的' },
  { name: 'plan_giftbutt', label: '礼品', editor: longText },
];

/**
 * All required rows of a stage share this message; which stage is meant shows from the tab that
 * `isIncomplete` opens.
 */
const demand = '信息填写不完整';
const stageFields: PlanField[] = [
  { name: 'run_date', label: '时间', editor: dayEditor, demand, ...chosen },
  { name: 'run_clerk_work', label: '执行顾问任务', editor: longText, demand },
  { name: 'assist_clerk_work', label: '协助顾问任务', editor: longText, demand },
  { name: 'supervisor_work', label: '监督人任务', editor: longText, demand },
  { name: 'run_remark', label: '备注', editor: longText },
];
const stages = ['1 感动前', '2 感动中', '3 感动后'];
/**
 * Keeps the rows of the stages apart, as all three use the same field names: `run_date` of the
 * first stage is the row `stage0.run_date`, that of the last `stage2.run_date`.
 */
const partOf = (stage: number) => `stage${stage}.`;

/** The stages as the server has them. Their ids are sent back to it. A stage that the server lacks leaves its place empty. */
let known: unknown[] = [];
const stagesOf = (plan?: ServerRecord): unknown[] => listIn(VekApi.getVal(plan, 'zlist', '1')) ?? [];
/**
 * Goes by the ending of the name, so `plan_date` and `run_date` are cut to the day while other
 * fields stay as they were sent. A new date field needs the same ending to be treated so.
 */
const textIn = (plan: ServerRecord | unknown, name: string) =>
  name.endsWith('_date') ? dayOf(text(plan, name)) : text(plan, name);

function showStages(canEdit: boolean): void {
  $('.stages').createVekTab({
    borderBottom: true,
    tabs: stages.map((name, stage) => ({ name, stage })),
    // The ids given here are the ones that the loop below draws into, so the tabs have to be
    // created first.
    onCreateTabContent: (pane, { stage }) => void $('<div class="form">').attr('id', `stage${stage}`).appendTo(pane),
  });
  for (const stage of stages.keys()) drawRows(`#stage${stage}`, stageFields, { part: partOf(stage), canEdit });
}

// ------------------------------------------------------------------------------------------------ Linked return plans

const idOf = (plan: ServerRecord) => text(plan, 'plan_id');

/**
 * A tick holds no id itself; the id comes from the record attached to its row.
 */
const ticked = () =>
  $('.linked .tick.checked')
    .toArray()
    .map((tick) => idOf($(tick).closest('.row').data('record')));

/**
 * `marked` decides the ticks separately from `found`, so a plan can be listed without being
 * ticked. A record that has only an id is listed with an empty date.
 */
function drawLinked(found: ServerRecord[], marked: string[], canEdit: boolean): void {
  draw('.linked', 'linked', found, (plan) => ({
    canEdit,
    ticked: marked.includes(idOf(plan)) ? 'checked' : '',
    plan_date: dayOf(text(plan, 'plan_date')),
  }));
}

/** Lists the return plans that can be linked: the open ones, and those that are already linked. */
async function offerLinks(linked: string[], marked = linked): Promise<void> {
  $('.linked').addClass('loading').empty();
  const { success, data } = await request(`${plans}.ReturnUnExecutePlanIdQueryService`, { vip_id: member.vip_id });
  const open = success ? rowsOf(data).filter(idOf) : [];
  // Linked plans that the server no longer counts as open are listed first, known by id alone.
  // With links 7 and 9 and open plans 9 and 12, the rows are 7, 9 and 12, with 7 and 9 ticked.
  // After a failed request `open` is empty, so all linked plans still appear.
  const others = linked.filter((id) => !open.some((plan) => idOf(plan) === id));
  drawLinked([...others.map((plan_id) => ({ plan_id })), ...open], marked, true);
  // A retry reads the ticks before the list is emptied, so the clerk's changes survive it.
  // `linked` is passed on whole, which keeps a plan listed even if she has just unticked it.
  if (!success)
    failureBlock('nodata failed', { msg: '查询关联返单计划失败' }, () => offerLinks(linked, ticked())).appendTo('.linked');
  else if (!open.length && !others.length) $('.linked').append('<div class="nodata">暂无数据</div>');
}

/** The linked plans. The server sends their ids as a list or as one text. */
export const linkedTo = (plan?: ServerRecord): string[] =>
  [VekApi.getVal(plan, 'return_plan_id', '1') ?? []]
    .flat()
    .flatMap((ids) => String(ids).split(','))
    .filter(Boolean);

// ----------------------------------------------------------------------------------------------------- The whole plan

export const touchPlan: PlanKind = {
  service: 'TouchPlanDetailQueryService',
  // The plan's content under the labels the clerk sees. The linked ids are sorted, so the order in
  // which the server sends them makes no difference.
  written: (plan) => ({
    ...Object.fromEntries(head.map(({ name, label }) => [label, textIn(plan, name)])),
    分阶段安排: stagesOf(plan).map((stage) => stageFields.map(({ name }) => textIn(stage, name))),
    关联返单计划: linkedTo(plan).sort(),
  }),
  // Flattens the stages into the row names of the form: `run_remark` of the second stage becomes
  // `stage1.run_remark`. These keys must match what `showStages` draws, or `fillFrom` finds no row
  // for them.
  rows: (plan) => ({
    ...plan,
    plan_date: textIn(plan, 'plan_date'),
    summary: text(plan, 'summary_remark'),
    ...Object.fromEntries(
      stagesOf(plan).flatMap((one, stage) => stageFields.map(({ name }) => [partOf(stage) + name, textIn(one, name)])),
    ),
  }),
  labels: { plan_runclerk_id: 'plan_runclerk_name', plan_assistclerk_id: 'plan_assistclerk_name' },
  list: '关联返单计划',
  showList: (plan) => offerLinks(linkedTo(plan)),
};

/** Shows a plan in this mode, or the empty form of a new plan. */
export function showPlan(mode: Mode, plan?: ServerRecord): void {
  // The frame comes first, as the head, the tabs and the linked plans are placed inside it, and
  // the values are filled in once the rows exist. In edit mode the linked plans load without being
  // awaited; until they are there nothing is ticked, and `readPlan` then refuses to save.
  const canEdit = mode === 'edit';
  draw('.plan', 'plan', { canSumUp: mode === 'summary', summary: mode === 'read' && text(plan, 'summary_remark') });
  drawRows('.head', head, { canEdit });
  known = stagesOf(plan);
  showStages(canEdit);
  if (plan) form.fillFrom(touchPlan.rows(plan), touchPlan.labels);
  const linked = linkedTo(plan);
  if (canEdit) return void offerLinks(linked);
  drawLinked(
    linked.map((plan_id) => ({ plan_id })),
    linked,
    false,
  );
  if (!linked.length) $('.linked').append('<div class="nodata">暂无数据</div>');
}

/**
 * Stops at the first fault, so the clerk gets one message at a time: stages in their order, then
 * the head, then chosen days that have passed. If only the second stage lacks a task, the loop
 * skips the first, opens the second tab and reports there.
 */
function isIncomplete(): boolean {
  for (const stage of stages.keys()) {
    const demands = demandsOf(stageFields, partOf(stage));
    if (Object.keys(demands).every((name) => form.value(name))) continue;
    // Opens the tab where something is missing.
    $('.stages .vektab').eq(stage).trigger('click');
    return form.isMissing(demands);
  }
  return form.isMissing(demandsOf(head)) || isTooLate();
}

/** The parameters that save the plan; undefined when something is missing, which is shown. */
export function readPlan(plan_id?: string): ServerRecord | undefined {
  if (isIncomplete()) return undefined;
  const linked = ticked();
  if (!linked.length) return void VekApiUI.showToast('请勾选返单计划');
  const { DEPARTID: plan_department_id, USERNAME: create_name } = VekApi.getLoginUser();
  // The position in the list is the stage's number, from 0 to 2, and also finds its id in `known`.
  // Ids are sent only for a plan that exists already.
  const data = stages.map((_, run_stage) => ({
    ...Object.fromEntries(stageFields.map(({ name }) => [name, form.value(partOf(run_stage) + name)])),
    create_name,
    run_stage,
    ...(plan_id && { p1047_id: text(known[run_stage], 'p1047_id') }),
  }));
  // The stages travel as one JSON text. Each linked id is followed by a comma, so 7 and 9 are sent
  // as `7,9,`; `linkedTo` drops the empty piece after the last comma when it reads such a text.
  return {
    ...(plan_id && { plan_id }),
    vip_id: member.vip_id,
    ...Object.fromEntries(head.map(({ name }) => [name, form.value(name)])),
    create_name,
    data: JSON.stringify(data),
    plan_department_id,
    return_plan_id: linked.map((id) => `${id},`).join(''),
  };
}

/** What the rows of linked plans do. */
export const actions = definePage({
  // `ticked` looks for this very class, so the toggle is all that links or unlinks a plan until it
  // is saved.
  tick: (_: unknown, box: HTMLElement) => void $(box).toggleClass('checked'),

  openReturnPlan: (plan: ServerRecord) =>
    VekApiUI.openWindow('base', 'plandetail', {
      title: '返单计划详情',
      content: 'html/vip/plandetail',
      ...member,
      plan_id: idOf(plan),
    }),
});
