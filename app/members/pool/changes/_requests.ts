import { $, byRole, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, latest, list, type List, onPull, recordOf, request, text } from 'kit';
import { phoneOf } from '../../_facts';
import markup from './_requests.html';
import { describeState, topic } from './_states';

$(document.body).prepend(markup);

/** A store's manager sees the requests of all its staff, everybody else only his own. */
const inOwnScope = (service: string) => (params: ServerRecord) =>
  byRole((isManager) => request(`${topic}.${service}`, { ...params, if_self: isManager ? '0' : '1' }));

const countRequests = latest(inOwnScope('QueryVipModifyApplyCountService'));

let rows: List<ServerRecord> | undefined;

/** The requests to change a member's data: a clerk sees them in one list, the approver in another. */
export const requests = definePage({
  /** `tabs` has the names of the tabs with the states that each of them shows. */
  async showRequests(tabs: Record<string, string>) {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('refresh', () => requests.refresh());
    onPull(() => requests.refresh());
    const { USERID: user_id, DEPARTID: department_id } = VekApi.getLoginUser();
    rows = list({
      service: inOwnScope('PageQueryVipModifyApplyService'),
      tabs,
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize, tab: state, search }) => ({
        user_id,
        department_id,
        state,
        search,
        pageindex,
        pageSize,
      }),
      fields: (row) => ({
        ...describeState(text(row, 'STATE')),
        phone: phoneOf(row),
        wechat: text(row, 'VIP_WECHAT') || '未绑定',
        day: dayOf(text(row, 'CREATE_DATE')),
      }),
    });
    await requests.getdSpNums();
  },

  /** Puts the number of requests that wait into the name of their tab. */
  async getdSpNums() {
    const result = await countRequests({ department_id: VekApi.getLoginUser().DEPARTID });
    if (!result) return;
    const count = result.success ? text(recordOf(result.data), 'UN_AUDIT_COUNT') : '';
    $('.vektab[val="0"] .vektabname').text(`待审批(${count})`);
  },

  doSearch(key?: unknown) {
    const box = $('.input-con .ipt');
    box
      .val(
        String(key ?? box.val())
          .trim()
          .toUpperCase(),
      )
      .trigger('input');
    rows?.reload();
  },

  /** The pages that add or decide a request call this too. */
  refresh() {
    if (!rows) return;
    requests.doSearch('');
    void requests.getdSpNums();
  },
});

export const openRequest = (request: ServerRecord, content: string, more: ServerRecord): void =>
  VekApiUI.openWindow('base', 'vip_modify_detail', { title: '申请详情', content, id: text(request, 'APPLY_ID', 'ID'), ...more });
