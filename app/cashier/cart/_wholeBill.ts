import { definePage, VekApiUI } from 'core';
import { isPresale } from '../_mode';
import { ofBill } from '../_sale';
import { bill, isShown } from './_bill';
import { colleagues } from './_colleagues';
import { askRate } from './_inputDialogs';
import { allLines } from './_lines';
import { save } from '../_saving';

const menu = 'shop_cart_slide';
let isMenuOpen = false;
let lastRate = 1;

/** What is done to all lines at once. */
export const wholeBill = definePage({
  async onSetBillRateClick() {
    if (!allLines().length) return VekApiUI.showToast('请先添加商品');
    const rate = await askRate('整单折扣', lastRate);
    if (rate === undefined) return;
    if (!(await colleagues.confirmGoods('继续打折'))) return;
    VekApiUI.loader.show();
    if (!(await save('MiraBillsBatchUpdateRetailsubTmp', { ...ofBill(), rate })).success) return;
    lastRate = rate;
    await bill.doRefresh();
  },

  /** A presale's footer has no room for this action, so the button in the header opens a menu. */
  async onRightBtnClick() {
    if (!isPresale) return;
    if (isMenuOpen) return device.windows.closeFrame(menu);
    isMenuOpen = true;
    const answer = await VekApiUI.showRightSlideMenu({
      frameName: menu,
      eventName: `${menu}_op`,
      menus: [{ MENU_TEXT: '整单作废' }],
    });
    isMenuOpen = false;
    if (answer) await wholeBill.deleteBill();
  },

  /** The back key closes an open menu first. */
  onKeyBackCall() {
    if (isMenuOpen) device.windows.closeFrame(menu);
    return !isMenuOpen;
  },

  async deleteBill() {
    // The header's menu can be opened even when the bill could not be read.
    if (!(await isShown())) return void VekApiUI.showToast('没有读到单据，请重试');
    if (!(await VekApiUI.confirmPop(isPresale ? '确定要整单作废么' : '确定要整单作废吗？'))) return;
    if (!(await colleagues.confirmGoods('继续作废'))) return;
    VekApiUI.loader.show();
    if ((await save('CheckOutDelete', ofBill(), '整单作废失败')).success) await bill.refresh();
  },
});
