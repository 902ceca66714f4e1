import { $ } from 'core';
import { draw } from 'kit';
import { hideDeadEnds } from '../_sale';
import { isRefund, isResumed } from './_facts';

interface State {
  icon: string;
  title: string;
  text?: string;
  /** Whether the state is shown on the link's tab. */
  isOfLink?: boolean;
  /** The main button, which leads on. */
  button?: [title: string, tap: string];
  /** The second button, which cancels or leads elsewhere. It is hidden if this package doesn't hold the page `leadsTo`. */
  other?: [title: string, tap: string, leadsTo?: string];
}

/** After a restart there is no settlement to go back to. */
const backTo = (words: string) => (isResumed ? '返回' : words);
const cancel: State['other'] = ['取消支付', 'onCancelPay'];
const paying = { icon: 'spinner', title: isRefund ? '正在退款...' : '正在支付中...', text: isRefund ? '' : '请顾客在手机上确认' };

/** The states of a payment, with what the clerk reads and may do in each. */
const states = {
  asking: { icon: 'spinner', title: '正在查询付款状态' },
  ready: isRefund
    ? { icon: 'return', title: '还没有退款', button: ['退款', 'doOpenScall'] }
    : { icon: 'scan', title: '请顾客出示付款码', button: ['扫付款码', 'doOpenScall'] },
  // While the request is on its way there is nothing to cancel yet.
  sending: paying,
  paying: { ...paying, other: cancel },
  unknown: { icon: 'spinner', title: '正在确认付款结果', text: '暂时查不到，请先不要让顾客再次付款', other: cancel },
  uncancelled: { icon: 'spinner', title: '正在取消这笔付款', other: cancel },
  refused: {
    icon: 'danger',
    title: isRefund ? '退款失败' : '支付失败',
    button: [isRefund ? '重试' : '重新扫码', 'doOpenScall'],
    other: [backTo(isRefund ? '返回结算' : '换收款方式'), 'giveUp'],
  },
  outdated: { icon: 'danger', title: '暂时不能收款', button: [backTo('返回结算'), 'giveUp'] },
  link: {
    icon: 'qr',
    title: '请顾客扫码付款',
    isOfLink: true,
    button: ['顾客已付款', 'onLinkPaid'],
    other: ['取消支付', 'onLinkCancelled'],
  },
  noLink: { icon: 'danger', title: '没有生成付款二维码', isOfLink: true, button: ['重新生成', 'resetLink'] },
  submitting: { icon: 'spinner', title: '正在提交单据' },
  offline: { icon: 'spinner', title: '正在重新提交单据', text: '网络不通，恢复后会自动提交' },
  unsubmitted: { icon: 'danger', title: '零售单提交失败', button: ['重新提交', 'doOnPaySuccess'] },
  done: {
    icon: 'success',
    title: isRefund ? '退款成功' : '收款成功',
    button: ['继续收银', 'toShopCart'],
    other: ['查看订单', 'toViewOrderInfo', 'html/order/retail/detail'],
  },
} satisfies Record<string, State>;

export function showState(name: keyof typeof states, text?: string): void {
  const state: State = states[name];
  $('[data-type="scan"]').toggleClass('active', !state.isOfLink);
  $('[data-type="paylink"]').toggleClass('active', Boolean(state.isOfLink));
  const template = name === 'link' ? 'link' : 'state';
  draw('.state', template, { ...state, text: text ?? state.text }).attr('tap', name === 'ready' ? 'doOpenScall' : null);
  const buttons = [state.other, state.button].flatMap((button, isMain) =>
    button ? [{ title: button[0], tap: button[1], leadsTo: button[2], kind: isMain ? 'primary' : '' }] : [],
  );
  draw('.foot-bar', 'button', buttons, ({ tap }) => ({ tap })).toggleClass('dn', !buttons.length);
  hideDeadEnds();
}
