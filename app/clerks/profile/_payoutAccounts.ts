import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, save, text, worded } from 'kit';
import { me } from '../_person';

const services = 'MiraBrelService.drp.user';

let accounts: List<ServerRecord>;

async function change(options: Parameters<typeof save>[0]): Promise<void> {
  const reload = () => accounts.reload();
  if (await save({ ...options, unanswered: reload })) reload();
}

/** The page for a bank card only hands over what was typed. */
function saveAnswers(event: string, done: string, failed: string): void {
  const service = `${services}.UpdateDrpUserTradeInfoService`;
  const saveCard = (card: ServerRecord) => void change({ service, params: { ...card, user_id: me().USERID }, done, failed });
  VekApiUI.addEventCallback(event, saveCard, device.page.window, device.page.frame);
}

const openCard = (params: object) =>
  VekApiUI.openWindow('base', 'insert_bank_card', { content: 'html/kqf/insert_bank_card', ...params });

/** The bank accounts to which a distributor's commission is paid. */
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

  onInsertBankClick: () => openCard({ title: '添加银行卡' }),
  onQueryBankClick: (account: ServerRecord) => openCard({ title: '修改银行卡', id: text(account, 'ID') }),

  onDelBankClick: (account: ServerRecord) =>
    change({
      service: `${services}.DeleteTradeInfoItemService`,
      params: { id: text(account, 'ID') },
      confirm: '确定删除?',
      done: '删除成功',
      failed: '删除银行卡失败',
    }),
});
