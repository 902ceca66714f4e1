import { $, definePage, getStyleOrClothingByCode, openScanner, type ServerRecord, Vek, VekApiUI } from 'core';
import { money, number, save, text } from 'kit';
import { goodsOf, yuan } from '../_goods';
import { linesLoader } from '../_loading';
import { ownStore } from '../_user';
import { checkout, openCashier, putIntoBill } from './_cashier';
import markup from './_editor.html';

/** In what a return and an exchange differ. */
interface Kind {
  /** Goods that were not on the sold bill can be given out. */
  givesOut: boolean;
  /** Why a quantity is refused; the least one follows the second. */
  tooHigh: string;
  tooLow: string;
  addFailed: string;
  /** Whether goods that are added are taken back, "1", or given out, "0". */
  direction(): string;
}

const { params } = device.page;
const [p0670_id, old_id, bill_id] = ['p0670_id', 'oldbill_id', 'bill_id'].map((name) => text(params, name));
const sold = { depot_id: ownStore(), p0670_id };
const changes = { quantity: '1', remark: '4' };

let kind: Kind;
let isCreated = false;

const isChanging = (): boolean => $('.list').prop('inert');

function rulesOf(line: ServerRecord) {
  const [pieces, returned] = [number(line, 'SALE_NUMS'), number(line, 'TH_NUMS')];
  const isGivenOut = kind.givesOut && pieces <= 0;
  return { isGivenOut, isOpen: isGivenOut || returned < pieces, least: pieces > 0 ? returned - pieces : 0 };
}

function lineFields(line: ServerRecord): ServerRecord {
  const { isGivenOut, isOpen, least } = rulesOf(line);
  const quantity = number(line, 'NUMS');
  return {
    goods: goodsOf(line),
    sum: yuan(line, 'SUMS'),
    quantity,
    remark: text(line, 'billsub_remark', 'remark'),
    returned: Number(number(line, 'SALE_NUMS') > 0),
    label: isGivenOut ? '换出数量' : '退回数量',
    limit: isGivenOut ? '' : `售出${number(line, 'SALE_NUMS')} · 已退${number(line, 'TH_NUMS')}`,
    lessLook: isOpen && quantity > least ? '' : 'disabled',
    moreLook: isOpen && (isGivenOut || quantity < 0) ? '' : 'disabled',
    CAN_INPUT: isOpen ? 'bind-ipt' : 'disabled bind-not',
    MIN_NUMS: least,
    COLOR_CLASS: quantity < 0 ? 'color-red' : quantity > 0 && kind.givesOut ? 'color-green' : '',
  };
}

function showBalance(lines: ServerRecord[]): void {
  const balance = Vek.getFloatValue(lines.reduce((sum, line) => sum + number(line, 'SUMS'), 0));
  $('.balance-name').text(!lines.length ? '' : balance > 0 ? '应补' : balance < 0 ? '应退' : '差额');
  $('.balance').text(lines.length ? money(Math.abs(balance)) : '');
}

const loadLines = linesLoader({
  at: '.list',
  service: 'B69Q',
  params: { ...sold, bill_id, old_id },
  fields: lineFields,
  missing: '暂无数据，点击重新获取',
  loaded(lines) {
    $('input.bind-not').prop('disabled', true);
    $('.foot-bar .btn').prop('disabled', !lines.length);
    showBalance(lines);
  },
});

interface Change {
  service: string;
  params: ServerRecord;
  failed: string;
  confirm?: string;
  repeatable?: boolean;
}

/**
 * True when the server has taken the change. The lines then show what it has made of it, and what it has after a refusal or
 * silence: the bill is made of that. Until then no field takes input, which the new lines would wipe out.
 */
async function changeLines({ failed, ...change }: Change): Promise<boolean> {
  if (isChanging()) return false;
  $('.list').prop('inert', true);
  let isOld = false;
  const refuse = (reason: string) => {
    isOld = true;
    return reason || failed;
  };
  const isDone = Boolean(await save({ ...change, failed: refuse, unanswered: () => (isOld = true) }));
  if (isDone || isOld) await loadLines();
  $('.list').prop('inert', false);
  return isDone;
}

function change(line: ServerRecord, op_type: string, value: string | number): Promise<boolean> {
  const v1 = { ...sold, old_id, op_type, value, serial_no: text(line, 'serial_no') };
  const service = `${checkout}.UpdateReturnsubTmp`;
  return changeLines({ service, params: { v1 }, failed: '更新明细数据失败', repeatable: true });
}

async function changeQuantity(line: ServerRecord, quantity: number): Promise<boolean> {
  const { isGivenOut, least } = rulesOf(line);
  const fault = quantity > 0 && !isGivenOut ? kind.tooHigh : quantity < least ? `${kind.tooLow}${least}` : '';
  if (!fault) return change(line, changes.quantity, quantity);
  void VekApiUI.showToast(fault);
  return false;
}

/** A remark that the server doesn't have stays in its field, also when the lines were drawn anew. */
async function changeRemark(line: ServerRecord, remark: string): Promise<void> {
  if (await change(line, changes.remark, remark)) return;
  $(`.line[serial_no="${CSS.escape(text(line, 'serial_no'))}"] .return-remark`).val(remark);
}

async function leaveField(field: HTMLInputElement): Promise<void> {
  const line: ServerRecord | undefined = $(field).closest('.line').data('record');
  const [typed, saved] = [field.value.trim(), field.getAttribute('val')!];
  if (!line || typed === saved) return;
  if (field.matches('.return-remark')) return changeRemark(line, typed);
  // The bill is made of what the server has, so the field must not show anything else.
  if (!/^-?\d+$/.test(typed) || !(await changeQuantity(line, Number(typed)))) field.value = saved;
}

const step = (by: number) => (line: ServerRecord, button: HTMLElement) =>
  void (button.matches('.disabled') || changeQuantity(line, number(line, 'NUMS') + by));

export const editor = definePage({
  scan: () => void openScanner((code) => editor.onScanner(code)),

  async onScanner(code: unknown) {
    if (typeof code !== 'string' || !code) return;
    const meaning = await getStyleOrClothingByCode(code);
    if (!meaning) return;
    const { id, type } = meaning;
    if (!id || type !== 0) return void VekApiUI.showToast('请扫描正确的商品条码');
    $('#sku').val(id).attr('val', id);
    const goods = { op_type: kind.direction(), code: id, clothing_id: id, nums: 0, type: params.op_type };
    await changeLines({ service: 'B69T', params: { ...sold, old_id, bill_id, ...goods }, failed: kind.addFailed });
  },

  stepDown: step(-1),
  stepUp: step(1),

  async onDeleteItem(line: ServerRecord) {
    const wanted = { ...sold, serial_no: text(line, 'serial_no') };
    const texts = { confirm: '确定删除该商品？', failed: '删除明细数据失败' };
    await changeLines({ service: 'BC8B', params: wanted, ...texts, repeatable: true });
  },

  async onOrderCreate() {
    const v1 = { ...sold, bill_id, op_type: params.op_type, retail_type: 0 };
    if (isCreated || isChanging() || !(await putIntoBill(v1, '生成退换货单失败'))) return;
    isCreated = true;
    VekApiUI.answer(undefined);
    setTimeout(() => device.windows.close(), 1000);
    openCashier({ closeWin: device.page.window });
  },
});

/** Adds the lines of a return or exchange to a page that has the field `sku`. They live on the server: each change goes there at once. */
export function startEditor(given: Kind): void {
  kind = given;
  $(document.body).append(markup);
  VekApiUI.initLayout({ bindInput: false });
  VekApiUI.onHeaderRefresh(loadLines);
  $('.list')
    .on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', 'input', ({ currentTarget }) => void leaveField(currentTarget));
  $<HTMLInputElement>('#sku').on('blur', ({ currentTarget: field }) => {
    if (field.value.trim() !== field.getAttribute('val')) void editor.onScanner(field.value.trim());
  });
  void loadLines();
}
