import { $, definePage, getPosBillID, getStorageSetting, setStorageSetting, VekApi, VekApiUI } from 'core';
import { number } from 'kit';

const paymentLasts = 20 * 60 * 1000;
const numberOf = (value: unknown) => VekApi.getFloatValue(value);
const showPosNum = (num: number) => void $('#r-pos .num').text(num > 0 ? num : '');

/** Who is selling meanwhile would take it for a failure of the sale. */
const tellHere = (failure: string) => void (device.windows.names().at(-1) === device.page.window && VekApiUI.showToast(failure));

/** Counts the questions for the cart's lines: an answer that was overtaken by a later question is out of date. */
let asked = 0;

/** The main window's way to the cashier. */
export const cart = definePage({
  /** The home page tells whether the user may sell. */
  hidePos(isHidden?: boolean) {
    const canSell = isHidden === false;
    setStorageSetting('canSell', canSell);
    cart.showControls();
    if (canSell) void cart.setPosNum();
  },

  /** Until the home page has spoken, the header looks as it did last. */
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

  /** The number of pieces in the cart: at once as far as it is known here, then as the server counts them. */
  async setPosNum(added?: number) {
    showPosNum(numberOf(VekApi.storage('posNums')) + numberOf(added));
    const turn = ++asked;
    const bill_id = await getPosBillID(null, true, '0', tellHere);
    if (!bill_id) return;
    // Without the overlay, which would keep her from the tabs.
    const { status, msg, obj } = await VekApi.invokeOld('B475', { bill_id, depot_id: VekApi.getLoginUser().DEPARTID });
    if (String(status) !== '1') return tellHere(msg || '获取收银货品列表失败');
    const lines = VekApi.getJson(obj);
    if (turn !== asked || !Array.isArray(lines)) return;
    const sum = numberOf(lines.reduce((total, line) => total + number(line, 'BILLSUB_NUMS'), 0));
    VekApi.storage('posNums', sum);
    showPosNum(sum);
  },

  /** Goes on with a payment that was broken off, if it is this user's and this store's. Another's waits for its owner. */
  resumePayment() {
    const payment = VekApi.getJson(VekApi.storage('_pay_info_'));
    if (!payment.bill_id || device.windows.names().includes('paycode')) return;
    const age = Date.now() - numberOf(payment.timestamp);
    if (age <= 0 || age > paymentLasts) {
      for (const key of ['_pay_info_', 'link_info']) VekApi.storage(key, '');
      return;
    }
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    // A distributor sells for whichever store he has chosen in the cart.
    const isOwnStore = String(payment.department_id) === String(DEPARTID) || payment.fc_user === true;
    if (String(payment.user_id) !== String(USERID) || !isOwnStore) return;
    VekApiUI.openWindow('base', 'paycode', { title: '付款', content: 'html/shop/shop_paycode', ...payment });
  },
});
