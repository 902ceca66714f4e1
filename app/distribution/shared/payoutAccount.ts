import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { save } from 'kit';

/** The form for a bank account, with an `id` to change one. It saves nothing: it hands over to its opener what was typed. */
export const openAccountForm = (params: ServerRecord = {}): void =>
  VekApiUI.openWindow('base', 'insert_bank_card', {
    title: params.id ? '修改银行卡' : '添加银行卡',
    content: 'html/kqf/insert_bank_card',
    ...params,
  });

/** Saves what the form has handed over. Unless the server has taken it, the form opens again with what was typed. */
export async function saveAccount(account: ServerRecord, done: string, failed: string): Promise<boolean> {
  const { id, trade_channel, account_number } = account;
  const saved = await save({
    service: 'MiraBrelService.drp.user.UpdateDrpUserTradeInfoService',
    params: { ...account, user_id: VekApi.getLoginUser().USERID },
    done,
    failed,
  });
  if (!saved) openAccountForm({ id, trade_channel, account_number });
  return Boolean(saved);
}
