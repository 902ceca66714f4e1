import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, oneAtATime, oneOrMany, readFirst, record, request, save, text, worded } from 'kit';
import { amountOf } from '../../../_amounts';
import { me } from '../../../_me';

const { params, window: wName, frame: fName } = device.page;
const { drp_role_code } = params;

/** The bank account for the withdrawal. */
let account: ServerRecord | undefined;
let amount = '';
let balance: ReturnType<typeof record>;

const accountFields = (card: ServerRecord) =>
  text(card, 'ID') ? { name: text(card, 'TRADE_CHANNEL') } : { name: '请添加银行卡', look: 'disabled' };

/** Withdraws the whole balance of a role to a bank account. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onChooseBankCard', page.setAccount, wName, fName);
    record({ at: '.account', row: 'account', service: page.readAccount, fields: accountFields });
    balance = record({ service: page.readBalance, fields: page.showBalance });
  },

  /** Loads the accounts, and takes the first one unless the user has chosen another. */
  async readAccount() {
    const service = worded('MiraBrelService.drp.user.QueryDrpUserTradeInfosService', '获取交易账户列表失败');
    const result = await request(service, { ...me(), trade_type: 0 });
    if (result.success) account ??= oneOrMany(result.data)[0];
    return { ...result, data: account ?? { ID: '' } };
  },

  async readBalance() {
    const result = await request(worded('MiraBrelService.drp.withdraw.QueryMyBalanceService', '获取可提现金额失败'), me());
    const own = oneOrMany(result.data).find((one) => text(one, 'DRP_ROLE_CODE') === drp_role_code);
    return { ...result, data: own ?? { BALANCE: 0 } };
  },

  showBalance(own: ServerRecord) {
    amount = amountOf(own, 'BALANCE');
    const isFrozen = text(own, 'ROLE_STATE') === '2';
    $('[tap="cash_btn_click"]').prop('disabled', isFrozen);
    return { drp_role_code, amount, isFrozen };
  },

  onChooseBankCardClick: () =>
    VekApiUI.openWindow('base', 'bank_card', {
      title: '选择银行卡',
      content: 'html/kqf/bank_card',
      rightBtnIcon: 'icon-add',
      trade_id: text(account, 'ID'),
    }),

  setAccount({ trade_id, trade_channel, account_number }: ServerRecord) {
    account = { ID: trade_id, TRADE_CHANNEL: String(trade_channel).trim(), ACCOUNT_NUMBER: String(account_number).trim() };
    draw('.account', 'account', account, accountFields);
  },

  cash_btn_click: oneAtATime(async () => {
    if ($('.account').hasClass('loading')) return void VekApiUI.showToast('银行卡还没有加载完成');
    const [trade_channel, account_number] = [text(account, 'TRADE_CHANNEL'), text(account, 'ACCOUNT_NUMBER')];
    if (!trade_channel || !Vek.getFloatValue(account_number)) return void VekApiUI.showToast('请选择银行卡');
    const user = { ...me(), user_contact: VekApi.getLoginUser()._usercode };
    const withdraw = { ...user, drp_role_code, trade_channel, account_number };
    if (!(await page.agreeOnAmount())) return;
    const cash_number = amount;
    const saved = await save({
      service: 'MiraBrelService.drp.withdraw.BtachSaveWithdrawService',
      params: { withdraw: JSON.stringify(withdraw) },
      failed: '提现失败',
      // A repeated request does no harm: it only withdraws money that has come in since the first one.
      repeatable: true,
      unsure: () =>
        VekApiUI.alertPop({
          msg: '没有收到答复，提现可能已经提交。请先到“申请记录”中核对，再决定是否重新提现。',
          mustAnswer: true,
        }),
    });
    if (!saved) return;
    // The balance is read again, so that a second tap can't withdraw the same money.
    void balance.restart();
    VekApiUI.openWindow('base', 'cash_result', { title: '结果详情', content: 'html/kqf/cash_result', withdraw, cash_number });
  }),

  /** Asks the user to confirm the amount. A withdrawal takes the whole balance, so she is asked again when it has changed. */
  async agreeOnAmount(): Promise<boolean> {
    let question = '确定提现?';
    // The balance can be negative, because returns reduce it.
    while (Number(amount) > 0) {
      const seen = amount;
      if (!(await VekApiUI.confirmPop(question))) return false;
      const now = await readFirst(page.readBalance, '获取可提现金额失败');
      if (!now) return false;
      draw('.record', 'record', now.data, page.showBalance);
      if ($('[tap="cash_btn_click"]').prop('disabled')) return false;
      if (amount === seen) return true;
      question = `可提现金额已变为${amount}元，确定提现?`;
    }
    void VekApiUI.showToast('当前没有可提现金额');
    return false;
  },
});
