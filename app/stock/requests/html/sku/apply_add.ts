import { pendingPage } from '../../_pending';

export const page = pendingPage({ op_type: '1', failed: '查询补货申请尺码明细信息失败', resultWindow: 'skuAddInfoWin' });
