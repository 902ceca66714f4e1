import { $, createRows, definePage, VekApiUI } from 'core';
import { isPresale, mode } from '../_mode';
import { add, isScanned, type Part, taken, yuan } from '../_payTypes';
import { change, depot_id, isReturn, read } from '../_sale';
import { fromMember } from './_later';
import { missing, money, ordinary, parts, payinfo, readSplit } from './_split';
import { summary } from './_summary';

/** These belong to the counter's terminal, or are taken off by the platform: the app can't take them. */
const fixed = [
  'PLATCONPON', 'MCHCONPON', 'PAYBYCARD', 'FUYOUCARD', 'FUYOUWXPAY', 'FUYOUALIPA', 'JDPAY', 'PUFACARD', 'MISICBCPAY',
];
const isFixed = ({ code }: Part) => isReturn() || fixed.includes(code);

const icons: Record<string, string> = { CASH: 'cash', WXPAY: 'wechat', SQBWXPAY: 'wechat', ALIPAY: 'qr', SQBALIPAY: 'qr' };

const isShown = ({ code, amount }: Part): boolean => {
  if (code in taken) return code in fromMember && Number(read('VIP_ID')) > 0;
  return amount !== 0 || !(isReturn() || code === 'PAYBYCARD');
};
const main = (): Part | undefined => parts.find(({ isMain }) => isMain);

/** The clerk divides the bill between the store's ways of paying. The server keeps the split and answers with all of it. */
export const choosing = definePage({
  drawParts() {
    const fields = (part: Part) => ({
      icon: icons[part.code] ?? 'card',
      state: part.amount ? 'checked' : isFixed(part) ? 'disabled' : '',
      sum: part.amount ? yuan(part.amount) : '',
      canEnter: choosing.canEnter(part),
    });
    $('.pay-types').empty().append(createRows(VekApiUI.getTemplateByID('part'), parts.filter(isShown), fields));
    summary.showSums();
  },

  /** A tap pays with this, and what paid until now gives way. A second tap changes the amount. */
  async onPayTypeSelected(part: Part) {
    if (isFixed(part)) return;
    if (part.code in taken) return fromMember[part.code]?.(part);
    if (part.amount) return choosing.enterAmount(part);
    const used = ordinary().filter((one) => one.amount && !isFixed(one));
    const former = used.length < 2 ? used[0] : used.find((one) => isScanned(one) && isScanned(part)) ?? used.find(({ isMain }) => isMain);
    const amount = add(former?.amount ?? 0, missing());
    if (!amount) return VekApiUI.showToast('已无可分配收款金额，请先调整其他方式的收款金额');
    // The main pay type takes by itself what the others leave.
    const isFree = !former || former.isMain || (await choosing.savePayType(former, 0));
    if (isFree && !part.isMain) await choosing.savePayType(part, amount);
  },

  /** Of the scanned ones only one can pay, so none may leave a rest to another. */
  canEnter: (part: Part): boolean =>
    part.amount > 0 && !part.isMain && !isFixed(part) && !(isScanned(part) && parts.some((one) => one.isMain && isScanned(one))),

  async enterAmount(part: Part) {
    if (!choosing.canEnter(part)) return;
    const answer = await VekApiUI.showInputDialog({
      textTitle: `${part.name}收款金额`, inputType: 'number', textDefault: part.amount, min: 0,
      max: add(part.amount, main()?.amount ?? 0, missing()), decimal: payinfo._5013_, decimal_type: payinfo._5012_, focus: true,
    });
    if (answer?.index === 1) await choosing.savePayType(part, Number(answer.value));
  },

  /** False after a failure, which is shown. */
  async savePayType({ code }: Part, amount: number): Promise<boolean> {
    VekApiUI.loader.show();
    const sums = money(amount);
    const fields = { pay_type: code, sums, terminal_type: 1, department_id: depot_id, ...(isPresale ? {} : { isAsync: false }) };
    const { success, data } = await change(mode.services.savePayType, fields, '更新收款方式失败');
    if (!success) return false;
    readSplit(Array.isArray(data) ? data : []);
    choosing.drawParts();
    return true;
  },
});
