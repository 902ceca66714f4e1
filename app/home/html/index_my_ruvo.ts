import { basePage, changePage, VekApi, VekApiUI } from 'core';
import type { figures } from '../_figures';

const base = basePage<typeof figures>();

/** This edition also sells outside its stores. The sales of all channels together come from another service. */
changePage<typeof figures>({
  async askFigures() {
    const { roleId, hasAllChannels } = base.view;
    if (!hasAllChannels) return base.askFigures();
    const { USERID: userId, DEPARTID: depotId } = VekApi.getLoginUser();
    const result = await VekApi.microservice('mira-service-mobile/api/mobile/allchannelsperfor/home/quotasum', {
      roleId,
      depotId,
      userId,
      dateType: base.dateType(),
    });
    if (!result.success) void VekApiUI.showToast(result.msg);
    return result;
  },
});
