import { definePage, VekApiUI } from 'core';
import { isPresale, mode } from '../_mode';
import { add, isScanned, ordinaryOf, type Part, sumOf } from '../_payTypes';
import { bill_id, change, depot_id } from '../_sale';
import { mainPart, nothingLeft, parts, payinfo, rounded, split } from './_split';
import { isFixed, markTapped, tiles } from './_tiles';

const choices = () => ordinaryOf(parts).filter((part) => !isFixed(part));
/** What the customer gets back, below 0. The pay type that the clerk taps takes all of it. */
const refund = () => Math.min(0, sumOf(choices()));

/**
 * The pay types that can't pay beside this one and are set to 0: all of them in a refund, otherwise the scanned ones beside another
 * scanned one. The main one gives way by itself.
 */
const rivalsOf = (part: Part) =>
  (refund() ? choices() : isScanned(part) ? parts.filter(isScanned) : []).filter(
    (other) => other.amount && other !== part && other !== mainPart(),
  );

/** The most that a pay type may take: its own amount, that of the main pay type, and what no pay type covers yet. */
function mostFor(part: Part): number {
  const spare = mainPart()?.amount ?? 0;
  if (isScanned(part)) return add(spare, sumOf(parts.filter(isScanned)));
  const uncovered = add(Number(payinfo.SSUMS), -sumOf(parts));
  return add(uncovered, part.amount, part === mainPart() ? 0 : spare);
}

/** The clerk divides the bill between the store's ways of paying. The server keeps the split and answers with all of it. */
export const choosing = definePage({
  async onPayTypeSelected(part: Part) {
    if (isFixed(part)) return;
    markTapped(part);
    const amount = await choosing.askAmount(part);
    if (amount === undefined) return;
    const rivals = rivalsOf(part);
    if (!rivals.length && amount === part.amount) return tiles.getPayTypesHtml();
    for (const rival of rivals) if (!(await choosing.savePayType(rival.code, 0))) return;
    await choosing.savePayType(part.code, amount);
  },

  /** The amount that the clerk enters for a pay type. Undefined when nothing is to change. */
  async askAmount(part: Part): Promise<number | undefined> {
    if (refund()) return refund();
    const main = mainPart();
    const scanned = sumOf(parts.filter(isScanned));
    // If this pay type took only a part, the main one would take the rest. Two scanned ones can't pay, so this one takes all
    // without a question. Who taps it again wants to leave something to another pay type.
    if (isScanned(part) && main && isScanned(main) && (part === main || part.amount !== scanned))
      return scanned || void VekApiUI.showToast(nothingLeft);
    // The bound is rounded like an entry. Otherwise a store that rounds 99.6 up could not enter the 100 that pay the bill.
    const max = rounded(mostFor(part));
    if (max < 0 || !(max || part.amount)) return void VekApiUI.showToast(nothingLeft);
    const answer = await VekApiUI.showInputDialog({
      textTitle: `${part.name}收款金额`,
      inputType: 'number',
      textDefault: part.amount && part.amount <= max ? part.amount : max,
      min: 0,
      max,
      decimal: payinfo._5013_,
      decimal_type: payinfo._5012_,
      focus: true,
    });
    return answer?.index === 1 ? Number(answer.value) : undefined;
  },

  /** False after a failure, which is shown. */
  async savePayType(pay_type: string, amount: number): Promise<boolean> {
    VekApiUI.loader.show();
    const fields = {
      bill_id,
      pay_type,
      sums: rounded(amount),
      terminal_type: 1,
      department_id: depot_id,
      ...(isPresale ? {} : { isAsync: false }),
    };
    const { success, data } = await change(mode.services.savePayType, fields, '更新收款方式失败');
    if (!success) return false;
    split.caclPosSums(Array.isArray(data) ? data : []);
    tiles.getPayTypesHtml();
    return true;
  },
});
