import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text, worded } from 'kit';
import { me } from '../../../_me';
import { openAccountForm, saveAccount } from '../../../shared/payoutAccount';

const { params, window: wName, frame: fName } = device.page;
const { trade_id, preWin, preFrame } = params;

let accounts: List<ServerRecord>;

/** Lets the user choose the bank account for a withdrawal. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    accounts = list({
      service: worded('MiraBrelService.drp.user.QueryDrpUserTradeInfosService', '获取交易账户列表失败'),
      query: { ...me(), trade_type: 0 },
      fields: (account) => ({ look: text(account, 'ID') === String(trade_id) ? 'checked' : '' }),
      empty: '还没有银行卡',
      loaded({ total }) {
        if (!total) $('.nodata').append('<button type="button" class="btn soft" tap="onRightBtnClick">添加银行卡</button>');
      },
    });
    VekApiUI.addEventCallback('onInputBank', page.addAccount, wName, fName);
  },

  onTypeOpClick(account: ServerRecord, row: HTMLElement) {
    $('.list .vek-op').removeClass('checked');
    $(row).find('.vek-op').addClass('checked');
    const [id, trade_channel, account_number] = ['ID', 'TRADE_CHANNEL', 'ACCOUNT_NUMBER'].map((name) => text(account, name));
    VekApiUI.sendEvent('onChooseBankCard', { trade_id: id, trade_channel, account_number }, preWin, preFrame);
    device.windows.close();
  },

  onRightBtnClick: () => openAccountForm(),

  async addAccount(account: ServerRecord) {
    if (await saveAccount(account, '添加成功', '添加失败')) accounts.refresh();
  },
});
