import { $, definePage, VekApiUI } from 'core';
import { save } from 'kit';
import { me } from '../../_person';
import { services, showStoreChange } from '../../applications/_storeChange';

/** Lets the new store agree to a clerk's move, or refuse it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showStoreChange(false, () => $('.decision').removeClass('dn'));
  },

  async onConfirm(_: unknown, button: HTMLElement) {
    const autState = Number(button.getAttribute('val'));
    const autRemark = $('[name="remark"]').val() || undefined;
    await save({
      service: `${services}/save/log`,
      params: { autState, aplId: device.page.params.applyId, autRemark, autUserId: me().USERID },
      confirm: autState === 1 ? '您将同意该用户的调店申请，确定吗？' : '您将拒绝该用户的调店申请，确定吗？',
      failed: '提交失败',
      close: true,
    });
  },
});
