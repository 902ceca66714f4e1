import { changePage, VekApi } from 'core';
import type { figures } from '../_figures';

const service = 'mira-service-mobile/api/mobile/allchannelsperfor/home/quotasum';

/** In this edition another service knows the sales over all channels. */
changePage<typeof figures>((base) => ({
  askFigures(role_id, dateType) {
    const { USERID: userId, DEPARTID: depotId } = VekApi.getLoginUser();
    const roleId = { 2: '0', 3: '1' }[role_id];
    return roleId ? VekApi.microservice(service, { roleId, depotId, userId, dateType }) : base.askFigures(role_id, dateType);
  },
}));
