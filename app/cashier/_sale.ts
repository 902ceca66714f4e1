import { type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { rowsOf, save, text } from 'kit';
import { isPresale } from './_mode';

const { params } = device.page;

/** The store that the page works for. It only changes in a distributor's cart. */
export let depot_id = String(params.department_id || params.depot_id || VekApi.getLoginUser().DEPARTID || '');
/** The bill that the page works on. Most pages are opened for one bill; the cart goes on to the next after each sale. */
export let bill_id = String(params.bill_id ?? '');
// Core reads the page's bill and store from here.
VekApi.data('bill_id', bill_id);
VekApi.data('department_id', depot_id);

/** The bill's header as it was read last. */
export let header: ServerRecord = {};
export const read = (field: string): string => text(header, field);

export function setBill(id: string, record: ServerRecord): void {
  bill_id = id;
  header = record;
}

/** Switches to another store, and forgets the former store's bill, here and in core. */
export function setStore(id: string): void {
  depot_id = id;
  setBill('', {});
  VekApi.data('bill_id', '');
  VekApi.data('department_id', id);
}

/** The parameters by which most services, but not all, are told the bill. */
export const ofBill = () => ({ bill_id, depot_id });

export const callCheckout = (name: string, v1: object): Promise<RequestResult> =>
  VekApi.invokeV3Java(`miraBillsCheckoutService.${name}`, { v1 });

export async function callByCode(code: string, fields: object): Promise<RequestResult> {
  let unanswered: RequestResult['unanswered'];
  const { status, msg, obj } = await VekApi.invokeOld(code, fields, (_, result) => {
    unanswered = result.unanswered;
  });
  return { success: String(status) === '1', status, msg, data: VekApi.getJson(obj), unanswered };
}

/** What an old service answers; undefined after a failure, which is shown. */
export async function readByCode(code: string, fields: object, failure: string): Promise<any> {
  VekApiUI.loader.show();
  const { status, msg, data } = await callByCode(code, fields);
  return Number(status) > 0 ? (data ?? {}) : void VekApiUI.showToast(msg || failure);
}

/**
 * Sends a change of the bill. Sending the same change twice does no harm. A failure is shown, and the pages that give their
 * reading to `onDoubt` read the bill anew.
 */
export async function change(name: string, fields: object, failed = '保存失败'): Promise<RequestResult> {
  let result!: RequestResult;
  const service = async (sent: ServerRecord) => (result = await callCheckout(sent.name, sent.fields));
  return (await save({ service, params: { name, fields }, failed, repeatable: true, quiet: true })) ?? result;
}

/**
 * The bill's header, or why it could not be read. A header without the bill's type is useless: the type tells whether the store
 * takes money or gives it back.
 */
export async function askHeader(id = bill_id): Promise<ServerRecord | string> {
  const { success, msg, data } = await callByCode('B484', { depot_id, bill_id: id });
  if (success && text(data, 'BILL_TYPE')) return data;
  return (!success && msg) || '获取零售单信息失败';
}

/** Answers why the header could not be read; "" when all went well. */
export async function readHeader(): Promise<string> {
  const found = await askHeader();
  if (typeof found === 'string') return found;
  header = found;
  return '';
}

/** The bill's lines, or why they could not be read. */
export async function readLines(id = bill_id): Promise<ServerRecord[] | string> {
  const { success, msg, data } = await callByCode('B475', { depot_id, bill_id: id });
  if (!success) return msg || '获取收银货品列表失败';
  return rowsOf(data);
}

/** Whether the bill is a return: goods come back, and the money goes back the way it was paid. */
export const isReturn = (): boolean => ['1', '3'].includes(read('BILL_TYPE'));
/** Whether the bill is a return or an exchange. */
export const takesBack = (): boolean => isReturn() || ['10', '20'].includes(read('BILL_TYPE'));

export const billTime = (): string => `${read('BILL_SETDATE')} ${read('BILL_SETTIME')}`;
/** The bill's number, and its time to the minute. A presale shows neither. */
export const billTitle = (): string => (isPresale ? '' : `PS${bill_id}　${billTime().slice(0, 16)}`);

/** Whether this phone has begun a payment for the bill. The payment page stores the payments that it begins. */
export const isBegunHere = (id: string): boolean => text(Vek.getJson(VekApi.storage('_pay_info_')), 'bill_id') === id;

/** Hides the buttons that lead to a page which this package doesn't hold. The markup names the page in `leads-to`. */
export function hideDeadEnds(): void {
  for (const button of document.querySelectorAll('[leads-to]:not([leads-to=""])')) {
    const page = VekApiUI.getChannelFile(`widget://${button.getAttribute('leads-to')}.html`);
    button.classList.toggle('dn', !VekApiUI.isFileExit(page));
  }
}
