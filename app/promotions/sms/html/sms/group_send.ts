import { $, definePage, getClerkID, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, draw, list, type List, oneAtATime, oneOrMany, request, rowsOf, save, text } from 'kit';
import { factsLine } from '../../../../members/shared/memberRow';
import { isAdded, mobileApi, receiverFields } from '../../_receivers';

const menuFrame = 'group_send_slide';

/** The id of the message whose members are marked as added in the list. */
let send_msg_id = '';
let filter_condition = 0;
let isMenuOpen = false;
/** What the clerk has written so far on the page that comes next. */
let { texts } = device.page.params;
let members: List<ServerRecord> | undefined;

const idOf = (member: ServerRecord) => text(member, 'vip_id');

/** The ids of the ticked members, including those that the present search or condition doesn't show. */
const ticked = new Set<string>();
const ticks = () => $('#vips .tick:not(.disabled)');

function tick(marks: JQuery, isOn: boolean): void {
  marks.toggleClass('checked', isOn);
  for (const row of marks.closest('.row')) ticked[isOn ? 'add' : 'delete'](idOf($.data(row, 'record')));
}

/** The id of the message that waits to be sent; empty after a failure. */
async function getSendMsgId(): Promise<string> {
  const { USERID: user_id, USERNAME: user_name } = VekApi.getLoginUser();
  const { success, data } = await request(`${mobileApi}/Mobile_Output_SendMsgId`, { user_id, user_name });
  return success ? text(oneOrMany(data)[0], 'MSG_ID') : '';
}

/** Lets the clerk choose the members who get an SMS. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    members = list({
      service: page.getVips,
      pageSize: 10,
      row: 'member',
      // The service counts its pages from 0.
      query: ({ page: number, size: pagesize, search }) => ({ pageindex: number - 1, pagesize, key_word: search.trim() }),
      fields: (member) => ({
        ...receiverFields(member),
        ...(ticked.has(idOf(member)) && !isAdded(member) && { VIP_CHECKED: 'checked' }),
        more: factsLine(isAdded(member) && '已加入待发短信'),
        isChoosable: true,
      }),
      loaded({ rows }) {
        for (const member of rows) if (isAdded(member)) ticked.delete(idOf(member));
        page.showCount();
      },
    });
    VekApiUI.addEventCallback('smsWritten', (written: ServerRecord) => void (texts = written));
    VekApiUI.addEventCallback('smsSent', () => {
      texts = {};
      members!.reload();
    });
  },

  async getVips({ pageindex, pagesize, key_word }: ServerRecord): Promise<RequestResult> {
    const clerk_id = getClerkID();
    if (!clerk_id) return { success: false, msg: '获取导购编号失败', data: '' };
    if (pageindex === 0) {
      // The rows of the former search are gone, so the numbers change.
      page.showCount();
      send_msg_id = await getSendMsgId();
    }
    const params = { pageindex, pagesize, msg_id: send_msg_id, cond: filter_condition, key_word, clerk_id };
    return request(`${mobileApi}/Mobile_Output_SendMsgVipList`, params);
  },

  // ------------------------------------------------------------------------------------------------------- Conditions

  /** Fills the panel when it is first opened. After a failure the next opening tries again. */
  async onLoadVipQueryFilterList(isOpen: string) {
    if (isOpen !== '1' || $('#vipQueryFilter').children().length) return;
    const { success, msg, data } = await request(`${mobileApi}/Mobile_Output_VipQueryCond`);
    if (!success) return void VekApiUI.showToast(msg || '加载筛选列表失败');
    draw('#vipQueryFilter', 'condition', rowsOf(data), (condition, at) => ({
      name: text(condition, 'ITEM_VALUE'),
      state: at ? '' : 'checked',
    }));
  },

  onTypeOpClick(condition: ServerRecord, option: HTMLElement) {
    $(option).addClass('checked').siblings().removeClass('checked');
    $('.slide-ico').trigger('click');
    const id = text(condition, 'ITEM_ID');
    if (!Vek.isNumber(id)) return;
    filter_condition = Number(id);
    members?.reload();
  },

  // --------------------------------------------------------------------------------------------------------- Choosing

  openMember(member: ServerRecord, row: HTMLElement) {
    tick($(row).children('.tick:not(.disabled)'), !ticked.has(idOf(member)));
    page.showCount();
  },

  /** Ticks or unticks all members in the list. */
  selectAll() {
    tick(ticks(), $('#allBtn').attr('state') !== '1');
    page.showCount();
  },

  /** Offers to untick the members that the list doesn't show: the clerk couldn't do that by tapping their rows. */
  async dropUnseen() {
    const shown = new Set(members!.records().map(idOf));
    const unseen = [...ticked].filter((id) => !shown.has(id));
    const msg = `已勾选的会员中有 ${unseen.length} 位不在当前列表。要去掉他们吗？`;
    if (!(await VekApiUI.confirmPop({ msg, sureText: '去掉' }))) return;
    for (const id of unseen) ticked.delete(id);
    page.showCount();
  },

  showCount() {
    const shown = ticks();
    const isAll = shown.length > 0 && shown.not('.checked').length === 0;
    $('#allBtn')
      .attr('state', isAll ? '1' : '0')
      .toggleClass('checked', isAll)
      .text(isAll ? '取消' : '全选');
    const unseen = ticked.size - shown.filter('.checked').length;
    $('.unseen').toggleClass('dn', !unseen).text(`另有 ${unseen} 位`);
    $('#nextBtn').text(ticked.size ? `下一步（${ticked.size}）` : '下一步');
  },

  // -------------------------------------------------------------------------------------------------------- Next step

  onNext: oneAtATime((): Promise<void> => page.goOn([...ticked])),

  async goOn(chosen: string[]): Promise<void> {
    const msg_id = await covered(getSendMsgId());
    if (!msg_id) return void VekApiUI.showToast('获取待发短信编号失败');
    VekApiUI.sendEvent('reFreshVipNums', msg_id);
    if (chosen.length && !(await page.add(msg_id, chosen))) return;
    // The former message was sent from another page or phone: the members that were added to it don't get the new one.
    if (msg_id !== send_msg_id) members?.reload();
    VekApiUI.sendEvent('reFreshVipNums');
    VekApiUI.openWindow('base', 'sms_template', {
      title: '发送短信',
      content: 'html/sms/templates',
      rightBtnIcon: 'icon-f311',
      msg_id,
      texts,
    });
  },

  async add(msg_id: string, chosen: string[]): Promise<boolean> {
    VekApiUI.loader.show('将会员加入待发列表...');
    const added = await save({
      service: `${mobileApi}/Mobile_Input_SendMsgVipList`,
      params: { msg_id, vip_id_list: chosen.join() },
      failed: '将会员加入待发列表失败',
    });
    if (!added) return false;
    for (const id of chosen) ticked.delete(id);
    for (const member of members!.records()) if (chosen.includes(idOf(member))) members!.update(member, { ISSELECTED: '1' });
    page.showCount();
    await VekApiUI.showToast('加入待发列表成功');
    return true;
  },

  /** The header's button opens or closes a menu. */
  async onRightBtnClick() {
    if (isMenuOpen) return device.windows.closeFrame(menuFrame);
    isMenuOpen = true;
    const menus = [
      { MENU_ICO: 'icon-order', MENU_TEXT: '短信群发记录' },
      { MENU_ICO: 'icon-sms', MENU_TEXT: '短信模板' },
    ];
    const choice = await VekApiUI.showRightSlideMenu({ frameName: menuFrame, eventName: 'group_send_op', menus });
    isMenuOpen = false;
    const item = String(choice?.data.index);
    if (item === '0') VekApiUI.openWindow('base', 'send_record', { title: '短信群发记录', content: 'html/sms/send_record' });
    if (item === '1') await page.goOn([]);
  },
});
