import { definePage, VekApiUI } from 'core';
import { askNumber } from './_ask';
import { bill } from './_bill';
import { saveBill } from './_head';
import { allLines } from './_lines';

let rate = 1;

/** What is done to all lines at once. */
export const wholeBill = definePage({
  async onSetBillRateClick() {
    if (!allLines().length) return VekApiUI.showToast('请先添加商品');
    const chosen = await askNumber('整单折扣', rate, { max: 1, decimal: 6, decimal_type: '1' });
    if (chosen === undefined || !(await saveBill('MiraBillsBatchUpdateRetailsubTmp', { rate: chosen }))) return;
    rate = chosen;
    await bill.load();
  },

  async deleteBill() {
    const isSure = await VekApiUI.confirmPop('确定要整单作废吗？');
    if (isSure && (await saveBill('CheckOutDelete', {}))) await bill.load();
  },
});
