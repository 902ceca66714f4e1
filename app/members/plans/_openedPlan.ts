import { $, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { catchUp, failureBlock, oneAtATime, readFirst, recordOf, request, rowsOf } from 'kit';
import { change, plans } from './_plans';

/** What differs between return plans and touch plans. */
export interface PlanKind {
  /** The service that answers the details of one plan. */
  service: string;
  /** What clerks write in such a plan, by the labels on the screen. */
  written(plan: ServerRecord): Record<string, unknown>;
  /** The plan's values for the rows of the form. For rows with a chooser, `labels` has the fields whose text the row shows. */
  rows(plan: ServerRecord): ServerRecord;
  labels?: Record<string, string>;
  /** The label of the part that is a list and not a row of the form: goods, or linked plans. */
  list: string;
  showList(plan: ServerRecord): unknown;
}

interface Opening {
  kind: PlanKind;
  params: ServerRecord;
  /** Shown instead of the server's reason. */
  failure?: string;
  show(plan: ServerRecord): void;
}

let opening: Opening;
/** The plan as the server last answered it. */
let known: ServerRecord | undefined;

/** The server sends a plan in three ways: as a list of one, as a page of such a list, or alone in the place of a page's rows. */
async function read({ kind, params }: Opening): Promise<RequestResult<ServerRecord | undefined>> {
  const { data, ...result } = await request(`${plans}.${kind.service}`, params);
  return { ...result, data: rowsOf(data)[0] ?? recordOf(VekApi.getVal(data, 'data', '1')) };
}

/**
 * Fills the page with the plan that is to be read or changed. Pulling the page down doesn't load it again, because the clerk may
 * be typing.
 */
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

/** The plan as it is now; undefined when it can't be read, which is shown. */
async function readAgain(): Promise<ServerRecord | undefined> {
  const result = await readFirst(() => read(opening), opening.failure ?? '查询数据失败');
  return result && (result.data ?? void VekApiUI.showToast('没有找到该计划'));
}

/**
 * Like `catchUp` of the kit, but for the plan's list. If the server's list has changed, the form takes it, unless the clerk wants
 * to replace it with her own, `own`.
 */
async function catchUpList(before: ServerRecord, now: ServerRecord, own: ServerRecord): Promise<boolean> {
  const { kind } = opening;
  const [was, is, wanted] = [before, now, own].map((plan) => JSON.stringify(kind.written(plan)[kind.list]));
  if (was === is || wanted === is) return true;
  const question = { msg: `“${kind.list}”有变化，要换成您填的吗？`, sureText: '替换', cancelText: '保留', mustAnswer: true };
  const isOwn = wanted !== was;
  if (isOwn && (await VekApiUI.confirmPop(question))) return true;
  await kind.showList(now);
  return !isOwn;
}

/** Saves the opened plan with what `readForm` answers. If a row is missing, `readForm` says so and nothing is saved. */
export const savePlan = oneAtATime(
  async (readForm: () => ServerRecord | undefined, options: Omit<Parameters<typeof change>[0], 'params'>) => {
    const own = readForm();
    const now = own && (await readAgain());
    if (!now) return;
    const { rows, labels } = opening.kind;
    const before = known!;
    known = now;
    const isCurrent = await catchUp(rows(before), rows(now), { labels });
    const params = (await catchUpList(before, now, own)) && isCurrent && readForm();
    if (params) await change({ ...options, params });
  },
);

/**
 * Whether the page shows the plan as it is now. If the plan has changed, it is shown anew, so that the manager approves only what
 * she has read.
 */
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
