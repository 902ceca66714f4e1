import type { ScanView } from '../../../../device/contract';
import { $, definePage, getQrcodeImg, type RequestResult, type ServerRecord, VekApiUI, withVerdict } from 'core';
import { covered, draw, recordOf, text, whileAlive } from 'kit';
import { issuedBills } from './issuedBills';
import { noResult } from './opener';
import markup from './screen.html';

/** With "prepaycode" the customer scans the shop's QR code, with "authpay" the clerk scans the customer's. */
type Mode = 'prepaycode' | 'authpay';

interface PayCodeScreen {
  /** The fields that the page's template "order" shows. */
  order: ServerRecord;
  /**
   * The modes in the order of their tabs. The page always begins with the scanner, so that no bill for a QR code is made unasked.
   */
  modes: Mode[];
  /** The time between two queries about a QR code. */
  pauseMilliseconds: number;
  /** Makes a QR code. The answer has its `code_url` and `bill_id`. */
  getPrePayCode(): Promise<RequestResult>;
  /** Called when the customer gets to see the QR code. From now on she can pay its bill, even after the page has closed. */
  handOut?(bill_id: string): void;
  /** The answer has a `transaction_id` once the bill is paid. */
  checkPay(bill_id: string): Promise<RequestResult>;
  doPay(auth_code: string): Promise<RequestResult>;
}

const names: Record<Mode, string> = { prepaycode: '二维码收款', authpay: '扫码收款' };
const wechat = { kind: '3', name: '微信' };
const alipay = { kind: '4', name: '支付宝' };
const channels: Record<string, typeof wechat> = { WXPAY: wechat, SQBWXPAY: wechat, ALIPAY: alipay, SQBALIPAY: alipay };

/**
 * Makes the page take one mobile payment, for an opener that waits with `collectByCode`. The page brings the template
 * "order" and imports the style sheet beside this file.
 */
export function payCodeScreen(payment: PayCodeScreen): void {
  const { pay_type, hHeight = 0 } = device.page.params;
  const bills = issuedBills(payment.checkPay, payment.pauseMilliseconds, onPaid);
  let mode: Mode | undefined;
  let scanner: ScanView | undefined;
  let isPaid = false;
  /** The step that has not ended yet. */
  let current: Promise<unknown> | undefined;
  /** Whether a QR code is being made. Nobody can pay it yet. */
  let isMaking = false;

  function onPaid(reply: ServerRecord): void {
    if (isPaid) return;
    isPaid = true;
    bills.stopPolling();
    hideScaner();
    VekApiUI.answer(reply);
  }

  /**
   * Runs one step at a time. Money may move in any step, so before a step has ended, no other begins and the clerk can't leave
   * the page.
   */
  async function alone<T>(step: () => Promise<T>): Promise<T | undefined> {
    if (current || isPaid) return undefined;
    const work = step();
    current = work;
    try {
      return await work;
    } finally {
      current = undefined;
      VekApiUI.loader.hide(0);
    }
  }

  /** Asks again, because the customer may have paid a QR code since the last query. */
  async function isStillUnpaid(): Promise<boolean> {
    if (bills.isEmpty()) return true;
    const isKnown = await covered(whileAlive(bills.checkAll()).finally(VekApiUI.loader.giveWay));
    if (isKnown || isPaid) return !isPaid;
    const msg = '无法查询二维码是否已付款，请先与顾客核对。';
    const isUnpaid = await VekApiUI.confirmPop({ msg, sureText: '顾客未付款', cancelText: '继续等待' });
    if (isPaid) return false;
    // In the scan mode the page doesn't ask about bills by itself, so the wait would have no end.
    if (!isUnpaid) bills.startPolling();
    return isUnpaid === true;
  }

  async function getPrePayCode(): Promise<void> {
    // The overlay must end before the first poll, which would keep it over the QR code.
    isMaking = true;
    const { data, msg } = await covered(payment.getPrePayCode());
    isMaking = false;
    const [address = '', bill_id = ''] = ['code_url', 'bill_id'].map((name) => text(recordOf(data), name));
    const image = $('.prepaycode img').addClass('dn');
    if (!address) return void VekApiUI.showToast(`获取收款二维码失败【${msg}】`);
    if (bill_id) payment.handOut?.(bill_id);
    bills.add(bill_id);
    bills.startPolling();
    const picture = await getQrcodeImg('repay_code', address);
    if (picture) image.attr('src', device.files.address(picture.imgPath)).removeClass('dn');
  }

  function hideScaner(): void {
    scanner?.close();
    scanner = undefined;
  }

  function doOpenScall(): void {
    hideScaner();
    const { x, y, width: w, height: h } = $('.authpay .code-frame')[0]!.getBoundingClientRect();
    scanner = device.scanner.watch({ rect: { x, y: y + hHeight, w, h } }, async ({ code }) => {
      // The customer may already hold her code in front of the scanner. It is then read before the step that opens the scanner
      // has ended.
      await current;
      await alone(() => doPay(code));
    });
  }

  async function doPay(code: string): Promise<void> {
    hideScaner();
    if (!(await isStillUnpaid())) return;
    VekApiUI.loader.show('正在收款...');
    const { success, unanswered, data, msg } = withVerdict(await payment.doPay(code));
    VekApiUI.loader.hide(0);
    if (success) return onPaid(recordOf(data) ?? {});
    await VekApiUI.alertPop(
      unanswered === true ? { msg: noResult, mustAnswer: true } : { title: '支付失败', showHead: true, msg: msg || '请重试' },
    );
  }

  async function enter(wanted: Mode): Promise<void> {
    hideScaner();
    if (wanted === 'authpay' && mode === 'prepaycode' && !(await isStillUnpaid())) return;
    mode = wanted;
    $('.pay [type]').removeClass('active').filter(`[type="${mode}"]`).addClass('active');
    if (mode === 'authpay') {
      bills.stopPolling();
      doOpenScall();
    } else if (bills.isEmpty()) await getPrePayCode();
    else bills.startPolling();
  }

  definePage({
    ready() {
      $(document.body).prepend(markup);
      VekApiUI.initLayout();
      draw('.order', 'order', payment.order);
      draw(
        '.vektabs',
        'mode',
        payment.modes.map((type) => ({ type, name: names[type] })),
      );
      $('.pay-area').attr('kind', channels[pay_type]?.kind ?? pay_type);
      $('.channel').text(channels[pay_type]?.name ?? '');
      void alone(() => enter('authpay'));
    },

    chooseMode: ({ type }: { type: Mode }) => alone(() => enter(type)),
    rescan: () => alone(() => enter('authpay')),
    // If the customer has paid the old code, she must not get a new one, which she would pay too.
    renewCode: () => alone(async () => (await isStillUnpaid()) && getPrePayCode()),

    async onKeyBackCall(): Promise<boolean> {
      if (isPaid) return true;
      if (isMaking) return isStillUnpaid();
      if (current) void VekApiUI.showToast('正在等待支付结果，请稍候');
      const isUnpaid = await alone(() => {
        hideScaner();
        bills.stopPolling();
        return isStillUnpaid();
      });
      return isUnpaid === true;
    },
  });
}
