/*
 * Sets up the shared pending page for replenishment, `op_type` 1.
 */
import { pendingPage } from '../../_pending';

export const page = pendingPage({
  op_type: '1',
  failed: { save: '保存补货申请失败', detail: '查询补货申请尺码明细信息失败' },
  resultWindow: 'skuAddInfoWin',
});
