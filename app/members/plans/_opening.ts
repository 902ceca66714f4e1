import { $, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { catchUp, failureBlock, readFirst, recordOf, request, rowsOf } from 'kit';
import { change, plans } from './_plans';

/** Return plans, or touch plans. */
export interface PlanKind {
  /** Tells all about one plan. */
  service: string;
  /** What people write in such a plan, by its names on the screen. */
  written(plan: ServerRecord): Record<string, unknown>;
  /** What the form's rows hold of it, with the fields that rows with a chooser show. */
  rows(plan: ServerRecord): ServerRecord;
  labels?: Record<string, string>;
  /** The name of what is no row of the form, but a list: goods, or linked plans. */
  list: string;
  showList(plan: ServerRecord): unknown;
}

interface Opening {
  kind: PlanKind;
  params: ServerRecord;
  /** Said in place of the server's reason. */
  failure?: string;
  show(plan: ServerRecord): void;
}

let opening: Opening;
/** The plan as the server last answered it. */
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

/** The plan as it is by now; undefined when it can't be read, which the person is told. */
async function readAgain(): Promise<ServerRecord | undefined> {
  const result = await readFirst(() => read(opening), opening.failure ?? '查询数据失败');
  return result && (result.data ?? void VekApiUI.showToast('没有找到该计划'));
}

/** As `catchUp` of the kit, for the list: what the form has of it, `own`, gives way or goes out as a whole. */
async function catchUpList(before: ServerRecord, now: ServerRecord, own: ServerRecord): Promise<boolean> {
  const { kind } = opening;
  const [was, is, wanted] = [before, now, own].map((plan) => JSON.stringify(kind.written(plan)[kind.list]));
  if (was === is || wanted === is) return true;
  const question = { msg: `“${kind.list}”有变化，要换成您填的吗？`, sureText: '替换', cancelText: '保留' };
  const isOwn = wanted !== was;
  if (isOwn && (await VekApiUI.confirmPop(question))) return true;
  await kind.showList(now);
  return !isOwn;
}

let isSaving = false;

/** Saves the plan that the page has opened, with what `readForm` finds: nothing when a row is missing, which it tells. */
export async function savePlan(
  readForm: () => ServerRecord | undefined,
  options: Omit<Parameters<typeof change>[0], 'params'>,
): Promise<void> {
  const own = !isSaving && readForm();
  if (!own) return;
  isSaving = true;
  const now = await readAgain();
  if (now) {
    const { rows, labels } = opening.kind;
    const before = known!;
    known = now;
    const isCurrent = await catchUp(rows(before), rows(now), { labels });
    const params = (await catchUpList(before, now, own)) && isCurrent && readForm();
    if (params) await change({ ...options, params });
  }
  isSaving = false;
}

/** Nobody approves what she hasn't read: a plan that has changed since it was opened is shown anew. */
export async function isAsRead(): Promise<boolean> {
  const now = await readAgain();
  if (!now) return false;
  const [before, written] = [known!, now].map(opening.kind.written);
  const changes = Object.keys(written!).filter((name) => JSON.stringify(written![name]) !== JSON.stringify(before![name]));
  if (!changes.length) return true;
  known = now;
  opening.show(now);
  void VekApiUI.showToast(`${changes.join('、')}有变化，请查看后再审批`);
  return false;
}
