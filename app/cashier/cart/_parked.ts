import { definePage, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { askToPark } from '../_parkingPopUp';
import { depot_id } from '../_sale';
import { isShown } from './_bill';
import { colleagues } from './_colleagues';
import { allLines } from './_lines';

/** Bills that wait for the store's counter. An event tells the cart when a bill was parked or fetched back. */
export const parked = definePage({
  keepOrder: oneAtATime(async () => {
    if (!(await isShown())) return;
    if (!allLines().length) return void VekApiUI.showToast('请先添加商品');
    if (!(await colleagues.confirmGoods('继续挂单'))) return;
    await askToPark();
  }),

  getKeepOrder: oneAtATime(async () => {
    if (!(await isShown())) return;
    if (allLines().length) return void VekApiUI.showToast('购物车为空才能取单');
    VekApiUI.openWindow('base', 'keep_order_list', {
      title: '取单',
      content: 'html/shop/keep_order_list',
      department_id: depot_id,
    });
  }),
});
