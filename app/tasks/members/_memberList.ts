import { $, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, FilterParts, list, type List, oneAtATime, onNewDay, onPull, request, text } from 'kit';
import { describeMember } from '../../members/shared/memberRow';
import { selection } from '../../members/shared/selection';
import { hear, queryOfPage } from '../_scope';
import { taskNotices } from './_facts';
import screen from './_screen.html';
import { spreadMembers } from './_sharing';

const { params } = device.page;

/** What the user has chosen for the list, with the page of rows that is asked for. */
export interface Asked {
  pageIndex: number;
  pageSize: number;
  /** The chosen sort head: its code, and "1" for falling. */
  order: { by: string; raise: string };
  tab: string;
  /** The text of the search, and what the side filter adds. */
  filter: ServerRecord;
}

/** What differs between the lists of a task's members. */
export interface TaskMembers {
  service: Parameters<typeof request>[0];
  pageSize: number;
  tabs?: Record<string, string>;
  query(asked: Asked): ServerRecord;
  /** Whether these members may be given to other clerks, several at once. */
  isShareable(): boolean;
  /** What a row shows besides the fields that every member's row has. */
  fields(member: ServerRecord): ServerRecord;
  /** If all members are chosen, the rows that load later are chosen too. */
  choosesOn?: boolean;
  loaded?(result: RequestResult): void;
}

$(document.body).append(screen);

let own: TaskMembers;
let members: List<ServerRecord> | undefined;
/** What the list was last asked for. */
let asked: Asked;
/** The answer of the side filter. */
let sideFilter: ServerRecord = {};

/** Asks for all members who are to be given away, without the search and the filter. */
const askAll = () => request(own.service, own.query({ ...asked, pageIndex: 1, pageSize: 1, filter: { check_name: '' } }));

/** Starts the page's list. */
export function showTaskMembers(given: TaskMembers): void {
  own = given;
  VekApiUI.initLayout();
  onPull(() => memberList.refresh());
  onNewDay((before) => (sideFilter = FilterParts.movedOn(sideFilter, before)));
  selection.setRules({ isOfLoadedRows: true, fillsUp: true, action: (count) => `修改专属导购（${count}人）` });
  members = list({
    service: own.service,
    pageSize: own.pageSize,
    tabs: own.tabs,
    row: 'member',
    query({ page: pageIndex, size: pageSize, search, sort, tab }) {
      // Ticked members stay ticked while the list only reads its rows anew.
      if (pageIndex === 1 && !members?.records().length) {
        selection.setChoosing(false);
        $('.total').text('');
      }
      asked = { pageIndex, pageSize, order: sort, tab, filter: { check_name: search.trim(), ...sideFilter } };
      return own.query(asked);
    },
    fields: (member) => ({
      ...describeMember(member),
      VIP_NOTICES: taskNotices(member),
      last: dayOf(text(member, 'vip_lastbuy_date')),
      VIP_CHECKED: own.choosesOn && $('.foot-bar .tick').hasClass('checked') ? 'checked' : selection.tickOf(member),
      isChoosable: true,
      ...own.fields(member),
    }),
    loaded({ total, result }) {
      const shown = members!.records().length;
      if (shown) $('.total').text(`${total} 位会员，已显示 ${shown} 位`);
      $('.sharing').toggleClass('dn', !own.isShareable());
      selection.onRowsDrawn(total);
      own.loaded?.(result);
    },
  });
}

/** Opens the side filter at `url`. The filter's answer takes the place of the former one. */
export async function chooseFilter(url: string, options: ServerRecord): Promise<void> {
  const answer = await VekApiUI.ask({
    url,
    name: 'vipSearchFilter',
    eventName: 'onvipSearchFilterChoosed',
    params: { ...options, filters: sideFilter },
  });
  if (!VekApi.isObject(answer)) return;
  setSideFilter(answer);
  memberList.refresh();
}

export function setSideFilter(filter: ServerRecord): void {
  sideFilter = filter;
  $('[tap="toChooseFilter"]').toggleClass('text-accent', Object.values(filter).some(Boolean));
}

/** What all lists of a task's members do. A page replaces the functions that it needs otherwise. */
export const memberList = definePage({
  refresh: (): void => members?.reload(),

  doSearch(key?: string) {
    const box = $('.input-con .ipt');
    box.val((typeof key === 'string' ? key : String(box.val())).trim());
    memberList.refresh();
  },

  openMember(member: ServerRecord, row: HTMLElement) {
    if (selection.isChoosing()) selection.tick(row);
    else memberList.toVipDetail(row, text(member, 'vip_id'), member);
  },

  toVipDetail(row: HTMLElement, vip_id: string, vip_info: ServerRecord) {
    if (!vip_id) return;
    hear(`onVipWh_${vip_id}`, () => memberList.refresh());
    VekApiUI.openWindow('base', 'vipDetailWin', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id,
      concern: row.getAttribute('concern') ?? '',
      vip_info,
      task_id: params.task_id,
      ...memberList.taskOfDetail(),
    });
  },

  /** Whether a contact that is made on the member's page counts for the task. */
  taskOfDetail: (): ServerRecord => ({ task_canwh: params.task_canwh }),

  /** The ticked members who can be given to another clerk. */
  getChosen: (): ServerRecord[] => selection.getTicked(),

  giveChosen() {
    const ids = memberList.getChosen().map((member) => text(member, 'vip_id'));
    if (!ids.length) return void VekApiUI.showToast('请先选择会员');
    memberList.onVipOpClick('exclerk', { vip_id: ids.join() });
  },

  /** Runs this operation for a member, or for several whose ids are joined by ",". */
  onVipOpClick(_name: string, _member: ServerRecord): void {},

  storesOfTask: (): { depot_ids: string; depot_id?: string } => ({
    depot_id: queryOfPage().depot_ids,
    depot_ids: queryOfPage().depot_ids,
  }),

  spread: oneAtATime(async () => {
    const query = { task_id: text(params, 'task_id'), ...memberList.storesOfTask() };
    if (await spreadMembers({ members: askAll, nobodyLeft: memberList.refresh, query })) await memberList.onSpread();
  }),

  onSpread: async (): Promise<void> => memberList.refresh(),
});
