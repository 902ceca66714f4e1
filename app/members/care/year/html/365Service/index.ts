import { $, Brel, definePage, getClerkID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, text } from 'kit';

const { params } = device.page;
const vip_id = String(params.vip_id ?? '');

const lists: List<ServerRecord>[] = [];

/** A member's 365 care: the steps that are still to be done, and those that are done. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (VekApi.appConfig().setStatusBarStyle !== false) device.screen.setStatusBar({ style: 'dark', color: 'rgba(0,0,0,0)' });
    // If the clerk comes from the list of members whose care is done, there is nothing to do here.
    $('.open').toggleClass('dn', String(params.wh_state) === '1');
    getClerkID((clerk_id) => {
      const query = { depot_id: VekApi.getLoginUser().DEPARTID, clerk_id, vip_id };
      lists.push(page.listTasks(query), page.listRecords(query));
    });
  },

  /** Asks for the first steps only; this page shows no more. */
  taskPaging: (): ServerRecord => ({ pageindex: 1, pagesize: 15 }),

  listTasks: (query: ServerRecord): List<ServerRecord> =>
    list({
      at: '#tasks',
      row: 'task',
      service: 'keloBrelService.service.vip.VipMaintenanceQueryService',
      query: { ...query, ...page.taskPaging() },
    }),

  listRecords: (query: ServerRecord): List<ServerRecord> =>
    list({
      at: '#records',
      row: 'record',
      service: 'keloBrelService.service.vip.VipMaintenanceQuery2Service',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({ ...query, pageindex, pagesize }),
      fields: (record) => ({ day: dayOf(text(record, 'WH_TIME')) }),
    }),

  async toCare(task: ServerRecord) {
    const done = await VekApiUI.ask({
      url: 'base',
      name: 'send365SmsWin',
      inWindow: true,
      eventName: 'sendEmsSava',
      params: {
        title: '会员关怀',
        content: 'html/365Service/sms',
        vip_id,
        vip_phone: params.vip_phone || text(task, 'vip_mobile'),
        task_id: text(task, 'task_id'),
        wh_id: text(task, 'wh_id'),
      },
    });
    if (done === undefined) return;
    for (const one of lists) one.reload();
    page.claimReward();
  },

  /** The reward may have been claimed before, so the answer isn't shown. */
  claimReward: (): void => void Brel.getGoldreward({ ref_id: vip_id, type: '1010', sub_type: '10100001' }, () => {}),

  onKeyBackCall(): boolean {
    VekApiUI.sendEvent('backSearch');
    return true;
  },
});
