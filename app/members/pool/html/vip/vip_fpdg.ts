import { $, definePage, getClerkID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, save, text } from 'kit';
import { callPage } from '../../_members';

const { length, vip_id } = device.page.params;
const services = 'keloBrelService.service.vip';

/** Starts the pool anew. It then shows the members who are left, and none of the former ones stay chosen. */
const showPool = () => callPage('vip_distribution', 'doSearch');

/** Asks for the clerk who is to look after the members chosen from the pool. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#personNumber').text(length);
    if (!getClerkID()) return;
    list({
      service: `${services}.VipDistributionByDepterQueryService`,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, depot_id: VekApi.getLoginUser().DEPARTID }),
    });
  },

  async assign(clerk: ServerRecord) {
    const { USERNAME: create_name, DEPARTID: department_id } = VekApi.getLoginUser();
    const params = {
      clerk_id: text(clerk, 'clerk_id'),
      clerk_name: text(clerk, 'clerk_name'),
      vip_ids: vip_id,
      create_name,
      department_id,
    };
    const saved = await save({
      service: `${services}.VipCommonPoolByDepoterUpdateService`,
      params,
      done: '分配成功',
      failed: '分配失败',
      close: true,
      repeatable: true,
    });
    if (saved) showPool();
  },
});
