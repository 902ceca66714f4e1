import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { save } from 'kit';

/** The form for a bank account, with an `id` to change one. It saves nothing: it hands over to its opener what was typed. */
export const openAccountForm = (params: ServerRecord = {}): void =>
  VekApiUI.openWindow('base', 'insert_bank_card', {
    title: params.id ? '修改银行卡' : '添加银行卡',
    content: 'html/kqf/insert_bank_card',
    ...params,
  });

/**
 * Saves what the form has handed over. True when the list of accounts may have changed. What the server refuses is in the
 * form again, to be mended.
 */
export async function saveAccount(account: ServerRecord, done: string, failed: string): Promise<boolean> {
  let isUnknown = false;
  const saved = await save({
    service: 'MiraBrelService.drp.user.UpdateDrpUserTradeInfoService',
    params: { ...account, user_id: VekApi.getLoginUser().USERID },
    done,
    failed,
    unanswered: () => (isUnknown = true),
  });
  if (saved || isUnknown) return true;
  const { id, trade_channel, account_number } = account;
  openAccountForm({ id, trade_channel, account_number });
  return false;
}
