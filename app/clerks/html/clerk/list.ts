import { definePage, onShowVekSlideCon, type ServerRecord, VekApiUI } from 'core';
import { list, type List, save, text, worded } from 'kit';
import { me } from '../../_person';
import { hasLeft, isEnabled, operationPages, operationsOf } from '../../staff/_operationMenu';

const footer_file = 'html/clerk/clerk_save_footbtn';

let clerks: List<ServerRecord>;

/** The clerks of the user's store, with buttons for the manager. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onRefreshClerk', () => page.refresh(), device.page.window, device.page.frame);
    page.doPageInit();
  },

  doPageInit() {
    page.getClerks('0');
  },

  refresh: () => clerks.reload(),

  /** Lists the clerks on duty with "0", and those who have left with "1". */
  getClerks(clerk_leave: string) {
    clerks = list({
      service: worded('keloBrelService.service.user.PageQueryDepotClerkYJService', '获取导购数据失败'),
      query: { clerk_leave, department_id: me().DEPARTID, pageindex: 1, pagesize: 1000 },
      fields: (clerk) => ({
        stateText: hasLeft(clerk) ? '已离职' : isEnabled(clerk) ? '' : text(clerk, 'CLERK_STATE_NAME'),
        operations: operationsOf(clerk),
      }),
    });
  },

  toggleOperations: (_: unknown, icon: HTMLElement) => onShowVekSlideCon(icon, '.clerk'),

  isEditable: (): boolean => true,

  toClerkDetail(clerk: ServerRecord) {
    if (hasLeft(clerk)) return;
    VekApiUI.openWindow('base', 'clerkInfoWin', {
      title: '导购详情',
      content: 'html/clerk/info',
      clerk_id: text(clerk, 'CLERK_ID'),
      ...(page.isEditable() ? { footer_file, footer_class: 'clerk_update_footbtn' } : { edit_able: '0' }),
    });
  },

  onClerkOpClick(clerk: ServerRecord, tile: HTMLElement): unknown {
    const op = tile.getAttribute('op')!;
    const mobile = text(clerk, 'CLERK_MOBILE');
    switch (op) {
      case 'call':
        return VekApiUI.openPhone(mobile);
      case 'sms':
        return VekApiUI.toSendSms(mobile);
      case 'wechat':
        // The messenger opens its chats only to share something, so a blank is shared.
        return VekApiUI.doWxShare({ shareType: 'text', text: ' ', scene: 'session' });
      case 'clerk_permit':
        return page.clerkPermit(clerk);
      case 'clerk_info':
        return page.toClerkDetail(clerk);
      case 'clerk_sales':
        return VekApiUI.openWindow('base', 'clerk_sales_analysis', {
          title: '业绩分析',
          content: 'html/clerk/sales_analysis',
          clerk_id: text(clerk, 'CLERK_ID'),
        });
    }
    const [name, title, content] = operationPages[op];
    return VekApiUI.openWindow('base', name, { title, content, clerk });
  },

  async clerkPermit(clerk: ServerRecord) {
    const isDone = await save({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Update_ClerkState',
      params: { department_id: me().DEPARTID, clerk_id: text(clerk, 'CLERK_ID'), opr_name: me().USERNAME, stop: 1 },
      done: '启用成功',
      failed: '启用失败',
    });
    if (isDone) clerks.update(clerk, { CLERK_STATE: 1 });
  },

  onRightBtnClick() {
    VekApiUI.openWindow('base', 'clerkAddWin', {
      title: '添加导购',
      content: 'html/clerk/add',
      footer_file,
      footer_class: 'clerk_add_footbtn',
    });
  },
});
