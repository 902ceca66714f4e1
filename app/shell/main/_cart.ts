import { $, definePage, getPosBillID, getStorageSetting, setStorageSetting, VekApi, VekApiUI } from 'core';
import { latest, number } from 'kit';

const paymentMilliseconds = 20 * 60 * 1000;
const numberOf = (value: unknown) => VekApi.getFloatValue(value);
const showPosNum = (num: number) => void $('#r-pos .num').text(num > 0 ? num : '');

/** Shows a failure only while the main window is in front. In the cashier's windows it would look as if the sale had failed. */
const tellHere = (failure: string) => void (device.windows.names().at(-1) === device.page.window && VekApiUI.showToast(failure));

/** The number of pieces in the cart, as the server knows it. Undefined when it can't be read. */
const askPosNum = latest(async (): Promise<number | undefined> => {
  const bill_id = await getPosBillID(null, true, '0', tellHere);
  if (!bill_id) return undefined;
  // Without the loading overlay, so that the user can go on using the tabs.
  const { status, msg, obj } = await VekApi.invokeOld('B475', { bill_id, depot_id: VekApi.getLoginUser().DEPARTID });
  if (String(status) !== '1') {
    tellHere(msg || '获取收银货品列表失败');
    return undefined;
  }
  const lines = VekApi.getJson(obj);
  return Array.isArray(lines) ? numberOf(lines.reduce((total, line) => total + number(line, 'BILLSUB_NUMS'), 0)) : undefined;
});

/** The cashier's part of the main window: the button with the number of pieces in the cart, and interrupted payments. */
export const cart = definePage({
  /** Called by the home page, which knows whether the user may sell. */
  hidePos(isHidden?: boolean) {
    const canSell = isHidden === false;
    setStorageSetting('canSell', canSell);
    cart.showControls();
    if (canSell) void cart.setPosNum();
  },

  /** Shows the buttons as they were last, until the home page calls `hidePos`. */
  showControls() {
    $('#r-pos').toggleClass('dn', getStorageSetting('canSell') !== true);
    $('#r-add').toggleClass('dn', ['', '0'].includes(String(VekApi.getLoginUser().DEPARTID ?? '')));
  },

  toShopcart() {
    VekApiUI.openWindow('base', 'shop_cart', {
      title: '收银',
      content: 'html/shop/shop_cart_frame',
      footer_name: 'shop_cart_footer',
    });
  },

  onPosNums(change?: { num?: number; addNum?: number }) {
    if (!VekApi.isNullOrEmpty(change?.num)) {
      VekApi.storage('posNums', change!.num);
      void cart.setPosNum();
    } else if (!VekApi.isNullOrEmpty(change?.addNum)) {
      void cart.setPosNum(change!.addNum);
    }
  },

  /** Shows the number of pieces in the cart: at once the number that this phone knows, then that of the server. */
  async setPosNum(added?: number) {
    showPosNum(numberOf(VekApi.storage('posNums')) + numberOf(added));
    const sum = await askPosNum();
    if (sum === undefined) return;
    VekApi.storage('posNums', sum);
    showPosNum(sum);
  },

  /**
   * Continues an interrupted payment if it belongs to this user and this store. The payment of another user stays until
   * she logs in.
   */
  resumePayment() {
    const payment = VekApi.getJson(VekApi.storage('_pay_info_'));
    if (!payment.bill_id || device.windows.names().includes('paycode')) return;
    const age = Date.now() - numberOf(payment.timestamp);
    if (age <= 0 || age > paymentMilliseconds) {
      for (const key of ['_pay_info_', 'link_info']) VekApi.storage(key, '');
      return;
    }
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    // A distributor can sell for any store that she has chosen in the cart.
    const isOwnStore = String(payment.department_id) === String(DEPARTID) || payment.fc_user === true;
    if (String(payment.user_id) !== String(USERID) || !isOwnStore) return;
    VekApiUI.openWindow('base', 'paycode', { title: '付款', content: 'html/shop/shop_paycode', ...payment });
  },
});
