import { $, definePage, VekApiUI } from 'core';
import { failureBlock, form, recordOf, request } from 'kit';

const { params, window: wName, frame: fName } = device.page;
const { id = '', preWin, preFrame } = params;

/** The text of a field, with the blanks that the user has typed. */
const typed = (name: string) => String(form.field(name).val() ?? '');

/** The form for a bank account. It saves nothing: it passes the typed data to the page that has opened it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onChooseBank', (name) => form.fill('trade_channel', String(name).trim()), wName, fName);
    // If the account could not be saved, the form is opened again with the typed data.
    if (id && !params.account_number) void page.load();
    else page.show(params);
  },

  show(account: object) {
    form.fillFrom(account);
    $('.own').removeClass('dn');
  },

  async load(): Promise<void> {
    const place = $('.record').empty().addClass('loading');
    const { success, unanswered, msg, data } = await request('MiraBrelService.drp.user.QueryDrpUserTradeInfoItemService', { id });
    place.removeClass('loading');
    const failure = msg || '查询银行卡失败';
    if (success) return page.show(recordOf(data) ?? {});
    if (unanswered) return void failureBlock('nodata failed', { msg: failure }, page.load).appendTo(place);
    void VekApiUI.showToast(failure);
    device.windows.close();
  },

  onChooseBankClick: () => VekApiUI.openWindow('base', 'choose_bank', { title: '选择银行', content: 'html/kqf/choose_bank' }),

  bank_btn_click() {
    const account = { id, trade_channel: typed('trade_channel'), account_number: typed('account_number'), trade_type: '0' };
    if (!account.trade_channel || !account.account_number) return void VekApiUI.showToast('银行信息不能为空');
    VekApiUI.sendEvent(id ? 'onUpdateBank' : 'onInputBank', account, preWin, preFrame);
    device.windows.close();
  },
});
