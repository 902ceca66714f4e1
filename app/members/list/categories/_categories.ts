import { $, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { order, sortFilter } from '../../shared/order';
import { listed } from '../_listed';
import { memberList, type MemberList, refreshOnChange, showMembers } from '../_memberList';
import { toggleGroupMenu } from './_groupSms';
import { countedOn, findKind, keyOf, type Kind, kindsOfEdition, type View } from './_kinds';
import { drawCards, drawViews, expandCards } from './_strips';

/** What differs between the member tab and the archive. */
interface Scope extends Pick<MemberList, 'choosing' | 'fields'> {
  /** 0 for the members whom the user looks after, 1 for the archive. */
  menu_type: 0 | 1;
  /** The window that a card opens, and the page in that window. */
  window: string;
  content: string;
  /**
   * Asks for more parameters for the list and the counts. If that fails, neither is asked for, because the server would answer
   * other members.
   */
  getKeys?(): Promise<RequestResult<ServerRecord>>;
}

const services = 'keloBrelService.service.vip';

/** The view that is shown. The page lists members of all kinds or, in a window of its own, of one kind. */
let view = { type: String(device.page.params.filter_condition || 0), sub: '0' };
const kind = findKind(view.type);
let scope: Scope;
let counting: Promise<RequestResult> | undefined;
const loadSortFilter = sortFilter(() => memberList.refresh());

function ofUser() {
  const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
  return { depot_id, vip_extend_id, menu_type: scope.menu_type };
}

const getKeys = async (): Promise<RequestResult<ServerRecord>> =>
  (await scope.getKeys?.()) ?? { success: true, msg: '', data: {} };

async function askMembers(query: ServerRecord): Promise<RequestResult> {
  const keys = await getKeys();
  return keys.success ? VekApi.invoke(`${services}.VipNewHomePageQueryService`, { ...query, ...keys.data }) : keys;
}

/** Counting is hard work for the server, so the app asks for one number after the other. */
async function askCounts(): Promise<RequestResult> {
  const more = await getKeys();
  if (!more.success) return more;
  const keys = { ...ofUser(), ...more.data };
  const counts: Record<string, unknown> = {};
  for (const counted of kind?.views ?? kindsOfEdition().flatMap(countedOn)) {
    const asked = { ...keys, query_type: counted.type, query_type_sub: counted.sub };
    const result = await VekApi.invoke(`${services}.QueryVipHomePageNumsService`, asked, null, false);
    if (!result.success || result.unanswered) return { ...result, success: false };
    counts[keyOf(counted)] = result.data;
  }
  return { success: true, msg: '', data: counts };
}

/**
 * Neither a search nor a filter changes the numbers, so a count on its way serves the next list too. The views of one kind are
 * counted only once.
 */
async function count(): Promise<RequestResult> {
  const result = await (counting ??= askCounts());
  if (!kind || !result.success) counting = undefined;
  return result;
}

function query(paramName: string): ServerRecord {
  expandCards(false);
  return {
    paramName,
    ...ofUser(),
    ...order,
    query_type: view.type,
    timetype: 1,
    query_type_sub: view.sub || '0',
    ...listed._d_vip_filter,
  };
}

/** Starts a member list. Above the list are cards for the kinds of members, or the views of one kind. */
export function showCategories(given: Scope): void {
  scope = given;
  if (kind) drawViews(kind.views);
  else drawCards(kindsOfEdition());
  refreshOnChange();
  definePage({ onRightBtnClick: toggleGroupMenu });
  showMembers({
    ...scope,
    service: askMembers,
    pageSize: 10,
    paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
    query,
    count,
    loaded: ({ page }) => page === 1 && void loadSortFilter(),
  });
}

definePage({
  onFilterItemClick: ({ name, views: [first] }: Kind) =>
    VekApiUI.openWindow('base', scope.window, { title: name, content: scope.content, filter_condition: first!.type }),

  filterDetailItemClick(chosen: View, tab: HTMLElement) {
    view = chosen;
    $(tab).addClass('active').siblings().removeClass('active');
    memberList.refresh();
  },
});
