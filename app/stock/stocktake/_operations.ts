// What is done with a stock-take as a whole, from its row in the list and from its editor.
import { type RequestResult, VekApi, VekApiUI } from 'core';
import { number, readFirst, request, rowsOf, save, text } from 'kit';
import type { Params } from '../shared/changes';

/** Whether the user may do an operation, by its code. */
export type Rights = Record<string, boolean>;

/** The answers of the sheet of operations. */
export const act = { generate: 1, confirm: 2, view: 3, submit: 4, remove: 5, withdraw: 6, saveHead: 7 } as const;
type Act = (typeof act)[keyof typeof act];

const rightFor: Partial<Record<Act, string>> = {
  [act.generate]: 'B626',
  [act.confirm]: 'B6YH',
  [act.withdraw]: 'B6YH',
  [act.submit]: 'B624',
  [act.remove]: 'B611',
  [act.saveHead]: 'B559',
};

/** The operations for each state of a bill: being counted, with differences, and with confirmed differences. */
const offered: Act[][] = [
  [act.generate, act.remove, act.saveHead],
  [act.generate, act.confirm, act.view, act.remove, act.saveHead],
  [act.withdraw, act.view, act.submit, act.saveHead],
];

export function can(what: Act, state: number, rights: Rights): boolean {
  const right = rightFor[what];
  return Boolean(offered[state]?.includes(what)) && (!right || rights[right] === true);
}

/** One line of the sheet; `index` is what it answers. */
export interface Entry {
  title: string;
  index: Act;
  disabled: boolean;
}

export function entriesFor(state: number, rights: Rights, hasHead = false): Entry[] {
  if (!offered[state]) return [];
  const titles: [Act, string][] = [
    [act.generate, state === 0 ? '生成差异' : '重新生成差异'],
    [act.view, '查看差异'],
    state === 2 ? [act.withdraw, '取消确认'] : [act.confirm, '确认差异'],
    ...(hasHead ? [[act.saveHead, '保存'] as [Act, string]] : []),
    [act.submit, '提交'],
    [act.remove, '删除'],
  ];
  return titles.map(([index, title]) => ({ title, index, disabled: !can(index, state, rights) }));
}

/** Lets the clerk choose an operation from the sheet. */
export function chooseAct(p0670_id: string, btns: Entry[]): Promise<Act | undefined> {
  const name = `more_ops_${p0670_id}`;
  return VekApiUI.ask({ url: 'html/order/inventory/more-ops', name, eventName: `${name}_onMoreOps`, params: { btns } });
}

export const open = (name: string, title: string, page: string, params: Params): void =>
  void VekApiUI.openWindow('base', name, { title, content: `html/order/inventory/${page}`, ...params });

export const openDifferences = (p0670_id: string): void => open('select_diff', '查看差异', 'select_diff', { p0670_id });

const keysOf = (p0670_id: string) => ({ depot_id: VekApi.getLoginUser().DEPARTID, p0670_id });

export const stateService = 'keloBrelService.clothing.QueryStockCheckBillStateService';

/** The three changes of the differences, by the `type` that pages hand on: generate them, confirm them, take that back. */
const changes = [
  { service: 'B626', sent: {}, done: '生成差异成功', failed: '生成差异失败' },
  { service: 'B6YH', sent: { OP_TYPE: 1 }, done: '确认差异成功', failed: '确认差异失败' },
  { service: 'B6YH', sent: { OP_TYPE: 2 }, done: '取消确认差异成功', failed: '取消确认差异失败' },
];

export const typeOf: Partial<Record<Act, number>> = { [act.generate]: 0, [act.confirm]: 1, [act.withdraw]: 2 };

/** Changes the differences at once. `more` is sent too when the clerk has seen which bills are missing in the books. */
export function changeDifferences(p0670_id: string, type: number, more: Params = {}, close = false) {
  const { service, sent, done, failed } = changes[type]!;
  return save({ service, params: { ...keysOf(p0670_id), ...more, ...sent }, done, failed, close, repeatable: true });
}

/** Changes the differences. If bills are still missing in the books, the clerk first sees them in another window. */
export async function getDiff(p0670_id: string, type: number) {
  const waiting = await readFirst(() => request('B91B', keysOf(p0670_id)), '查询未入账的单据失败');
  if (!waiting) return undefined;
  if (number(waiting.data, 'CNT') <= 0) return changeDifferences(p0670_id, type);
  return void open('get_diff', '未入账的单据', 'get_diff', { p0670_id, type });
}

export const stockCheck = 'miraBillsBusinessService.Bill.CheckStock';

/** Checks a bill's stock. Problems with the stock are a success here: their rows are the answer. */
export async function checkStock(v1: Params): Promise<RequestResult> {
  const { data, ...result } = await request(stockCheck, { v1 });
  const problems = result.success ? [] : rowsOf(data);
  return { ...result, success: result.success || problems.length > 0, data: problems };
}

/** Submits the bill. If the stock doesn't allow that, the clerk sees where. */
export async function submitBill(p0670_id: string, check: Params) {
  if (!(await VekApiUI.confirmPop('您确定要提交吗?'))) return undefined;
  const checked = await readFirst(() => checkStock(check), '检查库存失败');
  if (!checked) return undefined;
  if (!checked.data.length) return save({ service: 'B624', params: keysOf(p0670_id), done: '提交成功', failed: '提交失败' });
  return void open('inventory_commit_tips', '提示信息', 'common_check_stock', { V_BILL_NO: p0670_id });
}

export const deleteBill = (p0670_id: string) =>
  save({
    service: 'B611',
    params: { ...keysOf(p0670_id), bill_remark: '' },
    confirm: '您确定要删除吗?',
    done: '删除成功',
    failed: '删除失败',
  });

/** What the user may do; nothing after a failure, which is shown. */
export async function getUserOperateRights(): Promise<Rights> {
  const v1 = { user_id: VekApi.getLoginUser().USERID, store_id: 'C1E10009' };
  const { success, data, msg } = await request('miraBillsPowerService.power.QueryPowerByUserStoreService', { v1 });
  if (!success) void VekApiUI.showToast(msg || '获取操作权限失败');
  const rows = success ? rowsOf(data) : [];
  return Object.fromEntries(rows.map((row) => [text(row, 'SERVER_ID'), number(row, 'STATE') === 1]));
}
