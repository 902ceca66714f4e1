import { definePage, VekApiUI } from 'core';
import { askRate } from './_ask';
import { bill } from './_bill';
import { saveBill } from './_head';
import { allLines } from './_lines';

const menu = 'shop_cart_slide';
let isMenuOpen = false;
let rate = 1;

/** What is done to all lines at once. */
export const wholeBill = definePage({
  async onSetBillRateClick() {
    if (!allLines().length) return VekApiUI.showToast('请先添加商品');
    const chosen = await askRate('整单折扣', rate);
    if (chosen === undefined || !(await saveBill('MiraBillsBatchUpdateRetailsubTmp', { rate: chosen }))) return;
    rate = chosen;
    await bill.load(false);
  },

  /** A presale's footer has no room for it, so the header opens a menu. */
  async onRightBtnClick() {
    if (isMenuOpen) return device.windows.closeFrame(menu);
    isMenuOpen = true;
    const answer = await VekApiUI.showRightSlideMenu({ frameName: menu, menus: [{ MENU_TEXT: '整单作废' }] });
    isMenuOpen = false;
    if (answer) await wholeBill.deleteBill();
  },

  /** The header's way back leads out of the menu first. */
  onKeyBackCall() {
    if (isMenuOpen) device.windows.closeFrame(menu);
    return !isMenuOpen;
  },

  async deleteBill() {
    const isSure = await VekApiUI.confirmPop('确定要整单作废吗？');
    if (isSure && (await saveBill('CheckOutDelete', {}))) await bill.load();
  },
});
