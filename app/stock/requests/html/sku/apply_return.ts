/*
 * Sets up the shared pending page for returns, `op_type` 2.
 */
import { pendingPage } from '../../_pending';

export const page = pendingPage({
  op_type: '2',
  failed: { save: '保存退货申请失败', detail: '查询退货申请尺码明细信息失败' },
  resultWindow: 'skuReturnInfoWin',
});
