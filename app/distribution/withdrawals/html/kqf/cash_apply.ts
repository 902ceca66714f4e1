/*
 * Shows a card with the balance for each of four roles, and leads from an open one to the page of
 * its commissions. A role is open if the server lists it and it isn't frozen. The list loads again
 * when cash_result reports a withdrawal through onCashSuccess.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, oneOrMany, text, worded } from 'kit';
import { amountOf } from '../../../_amounts';
import { me } from '../../../_me';

const roles = ['FC', 'FD', 'FCP', 'SMB'];

const isOpen = (balance: ServerRecord) => text(balance, 'DRP_ROLE_CODE') !== '' && text(balance, 'ROLE_STATE') !== '2';

/** The amounts that the user can withdraw, by role. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const balances = list({
      service: worded('MiraBrelService.drp.withdraw.QueryMyBalanceService', '获取可提现金额信息失败'),
      query: me(),
      // Roles that the user doesn't have are listed too, with nothing to withdraw.
      rows: ({ data }) =>
        roles.map((role) => ({ role, ...oneOrMany(data).find((balance) => text(balance, 'DRP_ROLE_CODE') === role) })),
      // A missing role and a frozen one both look disabled, but only the frozen one has isFrozen
      // set.
      fields: (balance) => ({
        BALANCE: amountOf(balance, 'BALANCE') || '0',
        WITHDRAW_COUNT: text(balance, 'WITHDRAW_COUNT') || '0',
        isFrozen: text(balance, 'ROLE_STATE') === '2',
        look: isOpen(balance) ? '' : 'disabled',
      }),
    });
    VekApiUI.addEventCallback('onCashSuccess', balances.reload);
  },

  onCashClick(balance: ServerRecord) {
    // The disabled look doesn't stop a tap by itself, so the state is checked again here.
    if (!isOpen(balance)) return;
    const { role: drp_role_code } = balance;
    VekApiUI.openWindow('base', 'fc_sy', {
      title: `${drp_role_code}佣金提现`,
      content: 'html/kqf/fc_sy',
      drp_role_code,
      opType: '1',
    });
  },

  onRightBtnClick: () => VekApiUI.openWindow('base', 'apply_record', { title: '申请记录', content: 'html/kqf/apply_record' }),
});
