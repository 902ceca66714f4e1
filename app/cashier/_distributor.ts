import { VekApi, VekApiUI } from 'core';
import { bill_id, depot_id } from './_sale';

/**
 * If the user is a distributor, notes that he served the customer. `leave` is the button that goes on without the note. False
 * when he has left the question.
 */
export async function saveDistributor(leave: string): Promise<boolean> {
  if (device.page.params.fc_user !== true) return true;
  const record = { bill_id, user_id: VekApi.getLoginUser().USERID, department_id: depot_id };
  for (;;) {
    VekApiUI.loader.show();
    const { data, msg, unanswered } = await VekApi.Pos.saveFcUserOrder(record);
    if (Number(data) > 0) return true;
    const reason = unanswered ? '没有收到答复，用户FC订单关系可能没有保存' : `保存用户FC订单关系失败：${msg}`;
    const isRepeated = await VekApiUI.confirmPop({ msg: reason, cancelText: leave, sureText: '重试' });
    if (!isRepeated) return isRepeated === false;
  }
}
