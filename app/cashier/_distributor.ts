import { VekApi, VekApiUI } from 'core';
import { bill_id, depot_id } from './_sale';

/** If the user is a distributor, notes that he served the customer. `leave` is the button that goes on without the note. */
export async function saveDistributor(leave: string): Promise<void> {
  if (device.page.params.fc_user !== true) return;
  const record = { bill_id, user_id: VekApi.getLoginUser().USERID, department_id: depot_id };
  for (let isWanted: boolean | undefined = true; isWanted;) {
    VekApiUI.loader.show();
    const { data, msg, unanswered } = await VekApi.Pos.saveFcUserOrder(record);
    if (Number(data) > 0) return;
    const reason = unanswered ? '没有收到答复，用户FC订单关系可能没有保存' : `保存用户FC订单关系失败：${msg}`;
    isWanted = await VekApiUI.confirmPop({ msg: reason, cancelText: leave, sureText: '重试' });
  }
}
