import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, oneAtATime, oneOrMany, readFirst, record, request, save, text, worded } from 'kit';
import { amountOf } from '../../../_amounts';
import { me } from '../../../_me';

const { params, window: wName, frame: fName } = device.page;
const { drp_role_code } = params;

/** Where the money goes. */
let account: ServerRecord | undefined;
let amount = '';
let balance: ReturnType<typeof record>;

const accountFields = (card: ServerRecord) =>
  text(card, 'ID') ? { name: text(card, 'TRADE_CHANNEL') } : { name: '请添加银行卡', look: 'disabled' };

/** Sends the whole balance of a role to a bank account. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onChooseBankCard', page.setAccount, wName, fName);
    record({ at: '.account', row: 'account', service: page.readAccount, fields: accountFields });
    balance = record({ service: page.readBalance, fields: page.showBalance });
  },

  /** The first one, unless the person has chosen. */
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
      // A second one finds nothing left but what has come since.
      repeatable: true,
      unsure: () =>
        VekApiUI.alertPop({
          msg: '没有收到答复，提现可能已经提交。请先到“申请记录”中核对，再决定是否重新提现。',
          mustAnswer: true,
        }),
    });
    if (!saved) return;
    // A second tap must not find the money here.
    void balance.restart();
    VekApiUI.openWindow('base', 'cash_result', { title: '结果详情', content: 'html/kqf/cash_result', withdraw, cash_number });
  }),

  /** All that there is goes at once, and more may have come since she saw the amount: she agrees to what will go. */
  async agreeOnAmount(): Promise<boolean> {
    let question = '确定提现?';
    // Returns may have taken away more than was earned.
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
