import { $, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { failureBlock, type LookUp, readFirst, recordOf, request, rowsOf, text } from 'kit';
import { change, plans } from './_plans';

/** Return plans, or touch plans. */
export interface PlanKind {
  /** Tells all about one plan. */
  service: string;
  /** What people write in such a plan, by its names on the screen. */
  written(plan: ServerRecord): Record<string, unknown>;
}

interface Opening {
  kind: PlanKind;
  params: ServerRecord;
  /** Said in place of the server's reason. */
  failure?: string;
  show(plan: ServerRecord): void;
}

let opening: Opening;
/** The plan as the page has read it. */
let known: ServerRecord | undefined;

/** The server sends a plan as a list of one, as a page of such a list, or alone in the place of a page's rows. */
async function read({ kind, params }: Opening): Promise<RequestResult<ServerRecord | undefined>> {
  const { data, ...result } = await request(`${plans}.${kind.service}`, params);
  return { ...result, data: rowsOf(data)[0] ?? recordOf(VekApi.getVal(data, 'data', '1')) };
}

/** Fills the page with the plan that is to be read or changed. Pulling the page down leaves alone what is being typed. */
export async function openPlan(asked: Opening): Promise<void> {
  opening = asked;
  const place = $('.plan').empty().addClass('loading');
  const { success, data, msg } = await read(asked);
  place.removeClass('loading');
  known = data;
  if (success && data) return asked.show(data);
  if (success) $('<div class="nodata">暂无数据</div>').appendTo(place);
  else failureBlock('nodata failed', { msg: asked.failure || msg }, () => openPlan(asked)).appendTo(place);
}

// ------------------------------------------------------------------------------------------ What a colleague has changed

/** Names of what differs from the plan as it was before: as the page has read it. */
function changesIn(plan: ServerRecord, former = known!): string[] {
  const [before, now] = [former, plan].map(opening.kind.written);
  return Object.keys(now!).filter((name) => JSON.stringify(now![name]) !== JSON.stringify(before![name]));
}

/** Who saved a plan last stands for it. */
const authorOf = (plan: ServerRecord): string => text(plan, 'create_name') || '同事';
const isOwn = (plan: ServerRecord): boolean => authorOf(plan) === VekApi.getLoginUser().USERNAME;

/** The plan as it is by now; undefined when it can't be read, which the person is told. */
async function readAgain(): Promise<ServerRecord | undefined> {
  const result = await readFirst(() => read(opening), opening.failure ?? '查询数据失败');
  return result && (result.data ?? void VekApiUI.showToast('没有找到该计划'));
}

/** A save went out without an answer: what has changed since may be one's own. */
let isUnsure = false;

/** Asks before a save puts back what a colleague has changed since the plan was opened. */
async function mayReplace(now: ServerRecord): Promise<boolean> {
  const changes = changesIn(now);
  if (!changes.length || (isUnsure && isOwn(now))) return true;
  const msg = `${authorOf(now)}刚修改过这份计划（${changes.join('、')}），保存会覆盖这些修改。返回后重新打开，可以先查看。`;
  return (await VekApiUI.confirmPop({ msg, sureText: '仍要保存' })) === true;
}

/** Whether a save has arrived whose answer was lost: the plan is no longer whose, or what, it was right before. */
const savedSince = (before: ServerRecord): LookUp => ({
  service: () => read(opening),
  found: ({ data }) => Boolean(data) && isOwn(data) && (!isOwn(before) || changesIn(data, before).length > 0),
});

let isSaving = false;

/** Saves the plan that the page has opened. */
export async function savePlan(options: Parameters<typeof change>[0]): Promise<void> {
  if (isSaving) return;
  isSaving = true;
  const now = await readAgain();
  const unanswered = () => void (isUnsure = true);
  if (now && (await mayReplace(now))) await change({ lookUp: savedSince(now), unanswered, ...options });
  isSaving = false;
}

/** Nobody approves what she hasn't read: a plan that has changed since it was opened is shown anew. */
export async function isAsRead(): Promise<boolean> {
  const now = await readAgain();
  if (!now) return false;
  const changes = changesIn(now);
  if (!changes.length) return true;
  known = now;
  opening.show(now);
  void VekApiUI.showToast(`${authorOf(now)}刚修改过${changes.join('、')}，请查看后再审批`);
  return false;
}
