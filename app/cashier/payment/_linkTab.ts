import { $, Dates, definePage, getQrcodeImg, getServerQrImg, getSystemParameter, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { isPresale } from '../_mode';
import { isSqbPay } from '../_payTypes';
import { bill_id, depot_id } from '../_sale';
import { collecting } from './_collecting';
import { amount, forgetPayment, pay_type } from './_facts';
import {
  cancelLink,
  checkLink,
  closeLink,
  createPayLinkCode,
  findOutdated,
  handOut,
  isLinkOut,
  link,
  type Link,
  lockBill,
} from './_link';
import { alone } from './_steps';
import { isPaid, show, wait } from './_submission';

/** The picture of the QR code that is shown. */
let picture = '';

const tell = (message: string | undefined) => void (message && VekApiUI.showToast(message));

/** Runs a step, while the clerk waits for its end. */
const step = (act: () => Promise<unknown>) =>
  alone(async () => {
    if (isPaid) return;
    VekApiUI.loader.show();
    await act();
  });

/** The two ways in which a customer pays by phone: he shows his code, or he scans the clerk's. */
export const linkTab = definePage({
  /** In some editions the scan has a tab even when there is no other. */
  hasLoneTab: (): boolean => false,

  async offerTabs() {
    if (amount <= 0) return;
    $('.ways').removeClass('dn').attr('tabs', Number(linkTab.hasLoneTab()));
    // An order whose money is collected once more has no bill that a link could name.
    if (!bill_id || !(['WXPAY', 'ALIPAY'].includes(pay_type) || isSqbPay(pay_type))) return;
    if (link || (await linkTab.checkCanPayLink()) === '1') $('.ways').attr('tabs', 2);
  },

  /** Whether the store offers links. Asks until the server answers: one lost request must not take the link from this sale. */
  async checkCanPayLink(): Promise<string | undefined> {
    const setting = await getSystemParameter('5152', depot_id, null, () => {});
    if (setting !== undefined || isPaid) return setting;
    await wait(5000);
    return linkTab.checkCanPayLink();
  },

  async onEscanTabClick(_record: unknown, tab: HTMLElement) {
    if (!tab.matches('.active')) await step(tab.dataset.type === 'paylink' ? linkTab.openLinkTab : linkTab.openScanTab);
  },

  async openLinkTab() {
    const failure = await collecting.cancelPayment();
    if (failure !== '') return tell(failure);
    await linkTab.showOutcome((isPresale && (await lockBill())) || (await createPayLinkCode()));
  },

  /** Goes back to the scan once the link is closed. Until then the link stays in sight: the customer must not pay both ways. */
  async openScanTab() {
    const failure = await closeLink();
    if (failure === '') show('ready');
    tell(failure);
  },

  resetLink: () => step(async () => linkTab.showOutcome(await createPayLinkCode())),

  async showOutcome(failure: string | undefined) {
    if (failure === '') return void linkTab.showLink(link!);
    if (isLinkOut) return tell(failure);
    const outdated = failure && (await findOutdated());
    if (outdated) show('outdated', outdated);
    else show('noLink', failure);
  },

  resumeLink() {
    // The clerk may have closed the link while the server was asked how the payment stands.
    if (!link) return show('ready');
    handOut(link);
    void linkTab.showLink(link);
  },

  async showLink({ paylink, expire, seconds }: Link) {
    if (isPaid) return;
    const until = Dates.format(new Date(expire), 'yyyy/MM/dd HH:mm:ss');
    show('link', `温馨提示：${until}（${Math.floor(seconds / 60)}分钟)之前扫码并支付。`);
    await linkTab.setPayQrcode(paylink, $('.state .qr'));
  },

  async setPayQrcode(paylink: string, image: JQuery) {
    picture = '';
    picture = isPresale ? ((await getQrcodeImg(`paylinkcode_${Date.now()}`, paylink))?.imgPath ?? '') : getServerQrImg(paylink);
    const showLack = () => void image.addClass('dn').next().removeClass('dn');
    if (picture) image.on('error', showLack).attr('src', device.files.address(picture));
    else showLack();
  },

  onLinkPaid: oneAtATime(async () => {
    VekApiUI.loader.show();
    const { success, isUnpaid, msg } = await checkLink();
    const outdated = isUnpaid && (await findOutdated());
    if (outdated) show('outdated', outdated);
    else if (isUnpaid) tell('订单未支付，请发送支付二维码给顾客！');
    else if (!success) tell(msg === 'ORDERPAYING' ? '顾客正在付款，请稍候' : msg);
  }),

  async onLinkCancelled() {
    if (!(await VekApiUI.confirmPop('取消支付，将导致顾客无法付款，确定要取消支付吗？'))) return;
    await step(async () => {
      const failure = await cancelLink();
      if (failure !== '') return tell(failure);
      forgetPayment();
      device.windows.close();
    });
  },

  async shareLink() {
    if (!picture) return;
    const image = { shareType: 'image', contentUrl: picture, thumb: picture } as const;
    const result = await VekApiUI.doWxShare(isPresale ? image : { ...image, hideCopy: true });
    if (result) tell(result.success ? '分享成功' : `分享失败:${result.code}`);
  },
});
