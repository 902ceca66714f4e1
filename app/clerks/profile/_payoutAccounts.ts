import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, save, text, worded } from 'kit';
import { openAccountForm, saveAccount } from '../../distribution/shared/payoutAccount';
import { me } from '../_person';

const services = 'MiraBrelService.drp.user';

let accounts: List<ServerRecord>;

function saveAnswers(event: string, done: string, failed: string): void {
  const saveCard = async (card: ServerRecord) => void ((await saveAccount(card, done, failed)) && accounts.reload());
  VekApiUI.addEventCallback(event, saveCard, device.page.window, device.page.frame);
}

/** The bank accounts to which a distributor's commissions are paid. */
export const payoutAccounts = definePage({
  showAccounts() {
    accounts = list({
      service: worded(`${services}.QueryDrpUserTradeInfosService`, '获取交易账户列表失败'),
      query: { user_id: me().USERID, trade_type: 0 },
      row: 'account',
      empty: '还没有银行卡',
    });
    saveAnswers('onInputBank', '添加成功', '添加失败');
    saveAnswers('onUpdateBank', '修改成功', '修改银行卡失败');
  },

  onInsertBankClick: () => openAccountForm(),
  onQueryBankClick: (account: ServerRecord) => openAccountForm({ id: text(account, 'ID') }),

  async onDelBankClick(account: ServerRecord) {
    const isDeleted = await save({
      service: `${services}.DeleteTradeInfoItemService`,
      params: { id: text(account, 'ID') },
      confirm: '确定删除?',
      done: '删除成功',
      failed: '删除银行卡失败',
    });
    if (isDeleted) accounts.reload();
  },
});
