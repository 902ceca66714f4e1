/*
 * Lists a clerk's members and shows for each whether a style colour is in the member's collection.
 * The search text and the chosen condition narrow the list, and both take effect through doSearch.
 * A tap on a member's button saves the opposite of the present state and then changes that row.
 */
import { Dates, definePage, getClerkID, getParameter, onVekOpClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, type List, onPull, save, text } from 'kit';
import { takeSearchText } from '../../../shared/searchBox';
import { closePanel, loadOptions, type Option } from '../../_searchBar';

const services = 'keloBrelService.service_collection';

/**
 * Stays undefined when there is no clerk ID; searching then does nothing.
 */
let members: List<ServerRecord> | undefined;
/** The code of the condition by which members are listed; empty for all of the clerk's. */
let condition = '';

/**
 * IS_COLLECT decides if it is "1" or "0", and only otherwise does the message count. So a row that
 * doCollect has set to "0" is no longer collected, even if its msg still says 已收藏.
 */
function isCollected(member: ServerRecord): boolean {
  const state = text(member, 'IS_COLLECT');
  return state === '1' || (state !== '0' && text(member, 'msg') === '已收藏');
}

/**
 * A notice that is a text comes first, then the birthday: 5 March becomes 生日03月05日. A birthday
 * that can't be read as a date is shown as it came, and an empty one is replaced by a fixed text.
 */
function noticeOf(member: ServerRecord): string {
  const notice = Vek.getVal(member, 'VIP_NOTICES', true);
  if (notice && typeof notice === 'string') return notice;
  const birthday = text(member, 'birthday');
  const date = Dates.getDate(birthday);
  return date ? `生日${Dates.format(date, 'MM月dd日')}` : birthday || '无生日日期';
}

function fieldsOf(member: ServerRecord): ServerRecord {
  const last = text(member, 'lastdayMsg');
  return {
    ...(isCollected(member) ? { collect: '1', action: '已收藏', look: '' } : { collect: '0', action: '收藏', look: 'soft' }),
    VIP_LAST_INFO: !last || last === '暂无时间信息' ? '未消费' : last,
    notice: noticeOf(member),
  };
}

/** A clerk puts a style colour into the collections of her members, or takes it out. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => page.doSearch());
    const vip_extend_id = getClerkID();
    if (!vip_extend_id) return;
    members = list({
      service: `${services}.CollectionMyClothingQueryService`,
      pageSize: 10,
      // Reads the condition at each request, so a reload is enough to apply a new one.
      query: ({ page: pageindex, size: pagesize, search }) => ({
        pageindex,
        pagesize,
        Iscollection: condition,
        vip_name: search,
        vip_extend_id,
        stycolver_id: getParameter('stycolver_id'),
      }),
      fields: fieldsOf,
    });
  },

  doSearch() {
    takeSearchText();
    members?.reload();
  },

  onLoadVipQueryFilterList(isOpen: string) {
    if (isOpen !== '1') return;
    void loadOptions('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', {}, (rows) =>
      rows.map((row, at) => ({ val: text(row, 'ITEM_ID'), name: text(row, 'ITEM_VALUE'), isChosen: at === 0 })),
    );
  },

  chooseOption({ val }: Option, chip: HTMLElement) {
    onVekOpClick(chip);
    closePanel();
    // Has to be set before the search, whose query sends it.
    condition = val;
    page.doSearch();
  },

  async doCollect(member: ServerRecord) {
    // The third value is the state that the row gets once the save has succeeded: a collected
    // member goes to "0", any other to "1".
    const [action, service, IS_COLLECT] = isCollected(member)
      ? ['取消收藏', 'CollectionMyClothingDelService', '0']
      : ['收藏', 'CollectionClothingInsertService', '1'];
    const isDone = await save({
      service: `${services}.${service}`,
      params: {
        vip_id: text(member, 'vip_id'),
        user_id: VekApi.getLoginUser().USERID,
        stycolver_id: getParameter('stycolver_id'),
        style_id: getParameter('style_id'),
      },
      done: `${action}成功`,
      failed: `${action}失败`,
      repeatable: true,
    });
    // After a failed save the row keeps its state, so the next tap tries the same action again.
    if (isDone) members?.update(member, { IS_COLLECT });
  },
});
