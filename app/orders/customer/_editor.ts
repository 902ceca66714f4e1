import { $, definePage, getPosBillID, getStyleOrClothingByCode, openScanner, type ServerRecord, VekApiUI } from 'core';
import { covered, number, save, text } from 'kit';
import { send, sendPiece, track, whenSaved } from '../../stock/shared/changes';
import { linesLoader } from '../_loading';
import { ownStore } from '../_user';
import { checkout, openCashier, putIntoBill } from './_cashier';
import markup from './_editor.html';
import { idOf, rowOf, rulesOf, showBalance, showLine, showLines, unsavedRemarks } from './_lines';

/** The differences between a return and an exchange. */
interface Kind {
  /** The messages about a quantity that is refused. The least possible quantity follows `tooLow`. */
  tooHigh: string;
  tooLow: string;
  addFailed: string;
  /** Whether goods that are added are taken back, "1", or given out, "0". */
  direction(): string;
}

const { params } = device.page;
const [p0670_id, old_id, bill_id] = ['p0670_id', 'oldbill_id', 'bill_id'].map((name) => text(params, name));
const sold = { depot_id: ownStore(), p0670_id };
/** The server's codes for what changes in a line. */
const changes = { quantity: '1', remark: '4' };

let kind: Kind;
let isCreated = false;

/** How many changes the server hasn't answered yet. */
let underWay = 0;
/** Whether a quantity could not be saved, and the lines haven't been read since. The bill might then get another quantity. */
let mayDiffer = false;

const loadLines = linesLoader({
  at: '.list',
  service: 'B69Q',
  params: { ...sold, bill_id, old_id },
  // These lines may lack a change that is still under way. They are read anew after the last change.
  show: (lines) => underWay || showLines(lines),
  missing: '暂无数据，点击重新获取',
  loaded(lines) {
    if (underWay) return;
    mayDiffer = false;
    $('.foot-bar .btn').prop('disabled', !lines.length);
    showBalance(lines);
  },
});

/**
 * Runs a change, and then reads the lines anew. The bill is made of what the server has, so the lines have to show that, also
 * after a refusal or a lost answer.
 */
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

/** Changes a line's quantity. False when the line doesn't allow the new one. */
function changeQuantity(line: ServerRecord, quantity: number): boolean {
  const { isGivenOut, least } = rulesOf(line);
  const fault = quantity > 0 && !isGivenOut ? kind.tooHigh : quantity < least ? `${kind.tooLow}${least}` : '';
  if (fault) void VekApiUI.showToast(fault);
  else {
    showLine({ ...line, NUMS: quantity });
    // The server works out the new amounts. The former ones are hidden meanwhile, so that nobody tells them to the customer.
    rowOf(line).find('.style-sums').add('.balance').text('…');
    void changeLine(line, changes.quantity, quantity).then((isDone) => (mayDiffer ||= !isDone));
  }
  return !fault;
}

/** Saves a remark. If the server refuses it twice, the saved one comes back: otherwise the bill could never be made. */
async function changeRemark(line: ServerRecord, remark: string): Promise<void> {
  let givesWay = unsavedRemarks.get(idOf(line)) === remark;
  unsavedRemarks.set(idOf(line), remark);
  const isDone = await changeLine(line, changes.remark, remark, () => (givesWay = false));
  if ((isDone || givesWay) && unsavedRemarks.get(idOf(line)) === remark) unsavedRemarks.delete(idOf(line));
}

/** Tells why the lines are refused, or what to do if a colleague has settled the cashier's bill for which they were begun. */
async function tellRefusal(reason: string): Promise<void> {
  const open = await covered(getPosBillID(null, true, null, () => {}));
  if (!open || open === bill_id) return void VekApiUI.showToast(reason || '生成退换货单失败');
  await VekApiUI.alertPop({ msg: '收银台的单据已由同事结账，请重新办理。', sureText: '返回' });
  device.windows.close();
}

function leaveField(field: HTMLInputElement): void {
  const line: ServerRecord | undefined = $(field).closest('.line').data('record');
  const [typed, saved, isRemark] = [field.value.trim(), field.getAttribute('val')!, field.matches('.return-remark')];
  // The clerk may go back to the saved remark while another one is on its way, or after it was refused. It is then sent again.
  if (!line || (typed === saved && !(isRemark && unsavedRemarks.has(idOf(line))))) return;
  if (isRemark) void track(changeRemark(line, typed));
  // The bill is made of the saved quantity, so the field must not show another one.
  else if (!/^-?\d+$/.test(typed) || !changeQuantity(line, Number(typed))) field.value = saved;
}

/** Forgets the last code, so that the same goods can be entered again. */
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
    // The box may hold the next code by now, which must stay.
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
    // Changes that are still on their way may fail, so the bill waits for them. It is only made once.
    if (isCreated || !(await whenSaved(async () => true))) return;
    if (mayDiffer) return loadLines();
    // A remark that isn't saved still stands in its field, as if the bill would get it. So it is sent once more.
    for (const [serial_no, remark] of unsavedRemarks)
      if (rowOf({ serial_no }).length) void track(changeRemark({ serial_no }, remark));
    function failed(reason: string): string {
      void tellRefusal(reason);
      return '';
    }
    if (!(await whenSaved(() => putIntoBill(v1, failed)))) return;
    isCreated = true;
    VekApiUI.answer(undefined);
    openCashier({ closeWin: device.page.window });
  },
});

/**
 * Adds the lines of a return or exchange to a page that has the field `sku`. Each change of a line is sent to the server at once.
 */
export function startEditor(given: Kind): void {
  kind = given;
  $(document.body).append(markup);
  VekApiUI.initLayout({ bindInput: false });
  VekApiUI.onHeaderRefresh(() => loadLines());
  $('.list')
    .on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    // The number is selected, so that what is typed replaces the 0.
    .on('click', '.return-num', ({ currentTarget }) => (currentTarget as HTMLInputElement).select())
    .on('focusout', 'input', ({ currentTarget }) => leaveField(currentTarget));
  $<HTMLInputElement>('#sku').on('blur', ({ currentTarget: field }) => {
    if (field.value.trim() !== field.getAttribute('val')) void editor.onScanner(field.value.trim());
  });
  void loadLines();
}
