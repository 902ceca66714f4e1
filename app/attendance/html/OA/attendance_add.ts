/*
 * Adds a missed clock with a reason that the user picks from rows or types in. The checked row
 * holds the choice until `onReSign` turns it into a remark, and `doReSign` saves that with the
 * clock and date from the page's parameters. After a successful save the page that opened this one
 * is told to refresh, and this window closes.
 */
import { $, definePage, getParameter, VekApiUI } from 'core';
import { save } from 'kit';
import { appService } from '../../_services';
import { depotId, userId } from '../../_user';

const { preWin, preFrame } = device.page.params;

/** The earlier way to add a missed clock: at once, without anybody's approval. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onReason(_record: unknown, row: HTMLElement) {
    $(row).addClass('checked').siblings().removeClass('checked');
  },

  async onReSign(): Promise<void> {
    const [row, box] = [$('.row.checked'), $('.ipt')];
    if (!row.length) return void VekApiUI.showToast('请选择补签原因', 1500);
    const remark = String(row.is('.other') ? box.val() : row.text()).trim();
    if (remark) return page.doReSign(remark);
    box.val('');
    VekApiUI.focusInput(box);
    void VekApiUI.showToast('请输入补签原因', 1500);
  },

  async doReSign(remark: string): Promise<void> {
    const [clock_type, date] = [getParameter('clock_type'), getParameter('date')];
    const params = { type: '补签', depot_id: depotId, user_id: userId, clock_type, date, remark };
    if (!(await save({ service: `${appService}.VQAddSignedService`, params, failed: '补签失败' }))) return;
    // This comes before the wait for the toast, because the page stays open until then.
    $('.btn').prop('disabled', true);
    void VekApiUI.callFunction(preWin, preFrame, 'reFresh');
    await VekApiUI.showToast('补签成功', 1500);
    device.windows.close();
  },
});
