import { VekApi, VekApiUI } from 'core';
import { save, text } from 'kit';

/** Opens the bill by which the goods of a notice are shipped. The server creates the bill if there is none yet. */
export async function shipNotice(p0670_id: string, full_order_id: string): Promise<void> {
  const { DEPARTID: depot_id, USERTYPE: op_type } = VekApi.getLoginUser();
  const found = await save({
    service: 'BAAC',
    params: { p0670_id, depot_id, op_type },
    failed: '获取发货单信息失败',
    repeatable: true,
    unsure: () => VekApiUI.showToast('没有收到答复，请重试'),
  });
  if (!found) return;
  const id = text(found.data, 'V_BILL_NO');
  if (!id) return void VekApiUI.showToast('单据数据异常');
  VekApiUI.openWindow('base', `order_allocation_action_${id}`, {
    title: '调货',
    content: 'html/order/allocation/action',
    p0670_id: id,
    full_order_id,
  });
}
