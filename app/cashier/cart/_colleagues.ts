import { definePage, VekApiUI } from 'core';
import { money } from 'kit';
import { passes } from '../_checks';
import { readLines } from '../_sale';
import { allSaved } from '../_saving';
import { bill } from './_bill';
import { allLines, type Line, readLine, totals } from './_lines';

/** Lines, quantities and prices as one text, to compare what the customer pays for. */
const asText = (some: Pick<Line, 'id' | 'savedQuantity' | 'price'>[]) =>
  some
    .map(({ id, savedQuantity, price }) => [id, savedQuantity, price].join())
    .sort()
    .join('\n');

/** All clerks of a store share its open bill: others may have changed it since the cart has read it. */
export const colleagues = definePage({
  /**
   * If the goods on the bill have changed, shows them and asks the clerk whether to go on. False when she doesn't, or when the
   * goods can't be read.
   */
  async confirmGoods(sureText: string, reading = allSaved().then(() => readLines())): Promise<boolean> {
    VekApiUI.loader.show();
    const records = await reading;
    if (typeof records === 'string') {
      // A colleague may have sold the bill. Without a refresh the screen would go on showing it.
      void bill.refresh();
      return passes(records);
    }
    if (asText(records.map(readLine)) === asText(allLines())) return true;
    bill.showGoods(records);
    const { pieces, amount } = totals(allLines());
    const msg = `单上的商品有变化，现在共${pieces}件，${money(amount)}。\n可能是同事改的，请核对。`;
    return (await VekApiUI.confirmPop({ msg, sureText, cancelText: '返回' })) === true;
  },
});
