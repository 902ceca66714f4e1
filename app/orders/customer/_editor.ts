import {
  $,
  createRows,
  definePage,
  getPosBillID,
  getStyleOrClothingByCode,
  openScanner,
  type ServerRecord,
  Vek,
  VekApiUI,
} from 'core';
import { covered, draw, money, number, save, text } from 'kit';
import { send, sendPiece, track, whenSaved } from '../../stock/shared/changes';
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

/** How many changes the server hasn't answered yet. */
let underWay = 0;
/** A quantity could not be saved, and the lines haven't been read since: the bill might get another than they show. */
let mayDiffer = false;
/** Remarks that the server doesn't have, by line: they stay in their fields. */
const unsavedRemarks = new Map<string, string>();

const idOf = (line: ServerRecord) => text(line, 'serial_no');

function rulesOf(line: ServerRecord) {
  const [pieces, returned] = [number(line, 'SALE_NUMS'), number(line, 'TH_NUMS')];
  const isGivenOut = kind.givesOut && pieces <= 0;
  return { isGivenOut, isOpen: isGivenOut || returned < pieces, least: pieces > 0 ? returned - pieces : 0 };
}

function lineFields(line: ServerRecord): ServerRecord {
  const { isGivenOut, isOpen, least } = rulesOf(line);
  const quantity = number(line, 'NUMS');
  const savedRemark = text(line, 'billsub_remark', 'remark');
  return {
    goods: goodsOf(line),
    sum: yuan(line, 'SUMS'),
    quantity,
    savedRemark,
    remark: unsavedRemarks.get(idOf(line)) ?? savedRemark,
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

function renew(part: HTMLElement, fresh: HTMLElement): void {
  part.className = fresh.className;
  if (!(part instanceof HTMLInputElement)) return void (part.textContent = fresh.textContent);
  part.setAttribute('val', fresh.getAttribute('val')!);
  if (part !== document.activeElement) part.value = (fresh as HTMLInputElement).value;
}

const rowOf = (line: ServerRecord) => $(`.line[serial_no="${CSS.escape(idOf(line))}"]`);

/** Shows a line as it is now. Its elements stay: a finger may be on one, and somebody may be typing. */
function showLine(line: ServerRecord): void {
  const row = rowOf(line);
  if (!row.length) return;
  const changing = '.style-sums, .stepper > *, .return-remark';
  const fresh = $(createRows(VekApiUI.getTemplateByID('line'), [line], lineFields)).find<HTMLElement>(changing);
  row.find<HTMLElement>(changing).each((at, part) => renew(part, fresh[at]));
  Object.assign(row.data('record'), line);
}

function showLines(lines: ServerRecord[]): void {
  const shown = Array.from($('.line'), (row) => row.getAttribute('serial_no'));
  if (shown.join() === lines.map(idOf).join()) return lines.forEach(showLine);
  draw('.list', 'line', lines, lineFields);
  $('input.bind-not').prop('disabled', true);
}

const loadLines = linesLoader({
  at: '.list',
  service: 'B69Q',
  params: { ...sold, bill_id, old_id },
  // What the person has changed meanwhile is not in these lines: those that follow it have all.
  show: (lines) => underWay || showLines(lines),
  missing: '暂无数据，点击重新获取',
  loaded(lines) {
    if (underWay) return;
    mayDiffer = false;
    $('.foot-bar .btn').prop('disabled', !lines.length);
    showBalance(lines);
  },
});

/** The lines show what the server has made of a change, and what it has after a refusal or silence: the bill is made of that. */
async function follow<T>(change: Promise<T>): Promise<T> {
  underWay++;
  const isDone = await change;
  underWay--;
  if (!underWay) void loadLines({ isQuiet: true });
  return isDone;
}

function changeLine(line: ServerRecord, op_type: string, value: string | number, unanswered?: () => void): Promise<boolean> {
  const v1 = { ...sold, old_id, op_type, value, serial_no: idOf(line) };
  const change = { service: `${checkout}.UpdateReturnsubTmp`, params: { v1 }, failed: '更新明细数据失败' };
  return follow(send({ ...change, readAnew: unanswered }));
}

/** False when the line doesn't allow it. */
function changeQuantity(line: ServerRecord, quantity: number): boolean {
  const { isGivenOut, least } = rulesOf(line);
  const fault = quantity > 0 && !isGivenOut ? kind.tooHigh : quantity < least ? `${kind.tooLow}${least}` : '';
  if (fault) void VekApiUI.showToast(fault);
  else {
    showLine({ ...line, NUMS: quantity });
    // The server reckons them. Nobody should tell the customer the former ones meanwhile.
    rowOf(line).find('.style-sums').add('.balance').text('…');
    void changeLine(line, changes.quantity, quantity).then((isDone) => (mayDiffer ||= !isDone));
  }
  return !fault;
}

/** A remark that the server refuses twice gives way to the saved one, or the bill could never be made. */
async function changeRemark(line: ServerRecord, remark: string): Promise<void> {
  let givesWay = unsavedRemarks.get(idOf(line)) === remark;
  unsavedRemarks.set(idOf(line), remark);
  const isDone = await changeLine(line, changes.remark, remark, () => (givesWay = false));
  if ((isDone || givesWay) && unsavedRemarks.get(idOf(line)) === remark) unsavedRemarks.delete(idOf(line));
}

/** The lines belong to the cashier's bill for which they were begun, and a colleague may have settled that. */
async function checkBill(): Promise<void> {
  const open = await getPosBillID(null, true, null, () => {});
  if (open && open !== bill_id) void VekApiUI.alertPop('收银台的单据已由同事结账，请返回后重新办理。');
}

function leaveField(field: HTMLInputElement): void {
  const line: ServerRecord | undefined = $(field).closest('.line').data('record');
  const [typed, saved, isRemark] = [field.value.trim(), field.getAttribute('val')!, field.matches('.return-remark')];
  // The saved remark may be typed again after another that is on its way, or was refused.
  if (!line || (typed === saved && !(isRemark && unsavedRemarks.has(idOf(line))))) return;
  if (isRemark) void track(changeRemark(line, typed));
  // The bill is made of what the server has, so the field must not show anything else.
  else if (!/^-?\d+$/.test(typed) || !changeQuantity(line, Number(typed))) field.value = saved;
}

/** The same goods may be wanted again. */
const forgetCode = () => void $('#sku').attr('val', '');

const step = (by: number) => (line: ServerRecord, button: HTMLElement) =>
  void (button.matches('.disabled') || changeQuantity(line, number(line, 'NUMS') + by));

export const editor = definePage({
  scan: () => void openScanner((code) => editor.onScanner(code)),

  async onScanner(code: unknown) {
    if (typeof code !== 'string' || !code) return;
    const box = $<HTMLInputElement>('#sku').attr('val', code);
    const typed = box.val();
    const meaning = await getStyleOrClothingByCode(code);
    if (!meaning) return forgetCode();
    const { id, type } = meaning;
    if (!id || type !== 0) {
      forgetCode();
      return void VekApiUI.showToast('请扫描正确的商品条码');
    }
    // The next code may stand there by now, or be on its way.
    if (box.val() === typed && box.attr('val') === code) box.val(id).attr('val', id);
    const goods = { op_type: kind.direction(), code: id, clothing_id: id, nums: 0, type: params.op_type };
    const adding = { service: 'B69T', params: { ...sold, old_id, bill_id, ...goods }, failed: kind.addFailed };
    if (!(await follow(covered(sendPiece(adding))))) forgetCode();
  },

  stepDown: step(-1),
  stepUp: step(1),

  async onDeleteItem(line: ServerRecord) {
    const params = { ...sold, serial_no: idOf(line) };
    const texts = { confirm: '确定删除该商品？', failed: '删除明细数据失败' };
    if (await follow(whenSaved(() => save({ service: 'BC8B', params, ...texts, repeatable: true })))) forgetCode();
  },

  async onOrderCreate() {
    const v1 = { ...sold, bill_id, op_type: params.op_type, retail_type: 0 };
    // What is on its way may still fail, and is not sent twice.
    if (isCreated || !(await whenSaved(async () => true))) return;
    if (mayDiffer) return loadLines();
    // A remark that the server doesn't have still stands in its field, as if the bill would get it.
    for (const [serial_no, remark] of unsavedRemarks)
      if (rowOf({ serial_no }).length) void track(changeRemark({ serial_no }, remark));
    if (!(await whenSaved(async () => (await putIntoBill(v1, '生成退换货单失败')) || checkBill()))) return;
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
  VekApiUI.onHeaderRefresh(() => loadLines());
  $('.list')
    .on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    // What is typed takes the place of the 0, and doesn't stand behind it.
    .on('click', '.return-num', ({ currentTarget }) => (currentTarget as HTMLInputElement).select())
    .on('focusout', 'input', ({ currentTarget }) => leaveField(currentTarget));
  $<HTMLInputElement>('#sku').on('blur', ({ currentTarget: field }) => {
    if (field.value.trim() !== field.getAttribute('val')) void editor.onScanner(field.value.trim());
  });
  void loadLines();
}
