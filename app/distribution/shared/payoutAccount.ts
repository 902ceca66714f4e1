import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { save } from 'kit';

/**
 * Opens the form for a bank account, with an `id` to change an account. The form passes the typed data to the page that has
 * opened it.
 */
export const openAccountForm = (params: ServerRecord = {}): void =>
  VekApiUI.openWindow('base', 'insert_bank_card', {
    title: params.id ? '修改银行卡' : '添加银行卡',
    content: 'html/kqf/insert_bank_card',
    ...params,
  });

/** Saves the data of the form. If that fails or gets no answer, the form opens again with the typed data. */
export async function saveAccount(account: ServerRecord, done: string, failed: string): Promise<boolean> {
  const { id, trade_channel, account_number } = account;
  const retype = (words: string) => {
    openAccountForm({ id, trade_channel, account_number });
    void VekApiUI.showToast(words);
  };
  const saved = await save({
    service: 'MiraBrelService.drp.user.UpdateDrpUserTradeInfoService',
    params: { ...account, user_id: VekApi.getLoginUser().USERID },
    done,
    failed(reason) {
      retype(reason || failed);
      return '';
    },
    unsure: retype,
  });
  return Boolean(saved);
}
