import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, save, text } from 'kit';

const services = 'MiraBrelService.drp.user';

/** The form for a bank account, with an `id` to change one. It saves nothing: it hands over to its opener what was typed. */
export const openAccountForm = (params: ServerRecord = {}): void =>
  VekApiUI.openWindow('base', 'insert_bank_card', {
    title: params.id ? '修改银行卡' : '添加银行卡',
    content: 'html/kqf/insert_bank_card',
    ...params,
  });

/** Saves what the form has handed over. What the server refuses is in the form again, to be mended. */
export async function saveAccount(account: ServerRecord, done: string, failed: string): Promise<boolean> {
  const { id, trade_channel, account_number, trade_type } = account;
  const user_id = VekApi.getLoginUser().USERID;
  const isIt = (one: ServerRecord) =>
    text(one, 'TRADE_CHANNEL') === trade_channel && text(one, 'ACCOUNT_NUMBER') === account_number;
  const saved = await save({
    service: `${services}.UpdateDrpUserTradeInfoService`,
    params: { ...account, user_id },
    done,
    failed(reason) {
      openAccountForm({ id, trade_channel, account_number });
      return reason || failed;
    },
    lookUp: {
      service: `${services}.QueryDrpUserTradeInfosService`,
      params: { user_id, trade_type },
      found: ({ data }) => rowsOf(data).some(isIt),
    },
  });
  return Boolean(saved);
}
