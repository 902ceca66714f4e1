// The lines of a return or exchange, as the editor shows them.
import { $, createRows, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, money, number, text } from 'kit';
import { goodsOf, yuan } from '../_goods';

/** In an exchange goods can be given out that were not on the sold bill. */
const isExchange = number(device.page.params, 'op_type') > 0;

/** Remarks that could not be saved yet, by line. They stay in their fields. */
export const unsavedRemarks = new Map<string, string>();

export const idOf = (line: ServerRecord): string => text(line, 'serial_no');

/** What a line allows. Pieces that are taken back count below 0, down to `least`. */
export function rulesOf(line: ServerRecord): { isGivenOut: boolean; isOpen: boolean; least: number } {
  const [pieces, returned] = [number(line, 'SALE_NUMS'), number(line, 'TH_NUMS')];
  const isGivenOut = isExchange && pieces <= 0;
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
    COLOR_CLASS: quantity < 0 ? 'color-red' : quantity > 0 && isExchange ? 'color-green' : '',
  };
}

export const rowOf = (line: ServerRecord): JQuery => $(`.line[serial_no="${CSS.escape(idOf(line))}"]`);

function renew(part: HTMLElement, fresh: HTMLElement): void {
  part.className = fresh.className;
  if (!(part instanceof HTMLInputElement)) return void (part.textContent = fresh.textContent);
  part.setAttribute('val', fresh.getAttribute('val')!);
  if (part !== document.activeElement) part.value = (fresh as HTMLInputElement).value;
}

/** Shows a line as it is now. Its elements stay, because somebody may be tapping or typing there. */
export function showLine(line: ServerRecord): void {
  const row = rowOf(line);
  if (!row.length) return;
  const changing = '.style-sums, .stepper > *, .return-remark';
  const fresh = $(createRows(VekApiUI.getTemplateByID('line'), [line], lineFields)).find<HTMLElement>(changing);
  row.find<HTMLElement>(changing).each((at, part) => renew(part, fresh[at]));
  Object.assign(row.data('record'), line);
}

export function showLines(lines: ServerRecord[]): void {
  const shown = Array.from($('.line'), (row) => row.getAttribute('serial_no'));
  if (shown.join() === lines.map(idOf).join()) return lines.forEach(showLine);
  draw('.list', 'line', lines, lineFields);
  $('input.bind-not').prop('disabled', true);
}

/** Shows what the customer has to pay for these lines, or gets back. */
export function showBalance(lines: ServerRecord[]): void {
  const balance = Vek.getFloatValue(lines.reduce((sum, line) => sum + number(line, 'SUMS'), 0));
  $('.balance-name').text(!lines.length ? '' : balance > 0 ? '应补' : balance < 0 ? '应退' : '差额');
  $('.balance').text(lines.length ? money(Math.abs(balance)) : '');
}
