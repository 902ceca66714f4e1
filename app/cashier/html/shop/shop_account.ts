import { $, Brel, definePage, getPaymentType, getPreSalePaymentType, VekApiUI } from 'core';
import { isPresale, mode } from '../../_mode';
import { billTitle, callCheckout, header, read, readHeader } from '../../_sale';
import { choosing } from '../../settlement/_choosing';
import { goods } from '../../settlement/_goods';
import '../../settlement/_handover';
import { showClerks } from '../../settlement/_later';
import { payinfo, readSplit } from '../../settlement/_split';

const getPayTypes = isPresale ? getPreSalePaymentType : getPaymentType;

/** What the bill comes to, and how it is paid. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.onPullToRefresh(page.refresh);
    // Who comes back from the payment wants to see what is due now.
    device.events.on('viewappear', page.refresh);
    void page.refresh();
  },

  /** Reads the bill anew. Other pages call it when they have taken a part of what is due. */
  async refresh() {
    VekApiUI.loader.show();
    void goods.drawGoods();
    const [unread, unsummed] = await Promise.all([readHeader(), page.readSums()]);
    const failure = unread || unsummed || (await page.readPayTypes());
    $('.failed').toggleClass('dn', !failure).children('span').text(failure);
    $('.bill').toggleClass('dn', Boolean(failure));
    if (failure) return;
    $('.bill-head').text(billTitle());
    choosing.drawParts();
    void showClerks();
    if (!isPresale) void Brel.setRightTopBillSaleDepotInfo(header);
  },

  /** Answers why it failed; "" when all went well. */
  async readSums(): Promise<string> {
    const { success, msg, data } = await callCheckout(mode.services.amounts);
    if (!success) return msg || '获取数据失败';
    const { xsums, nums, ssums, ysums, payed, zdsums } = data;
    Object.assign(payinfo, { XSUMS: xsums, NUMS: nums, SSUMS: ssums, YSUMS: ysums, PAYED: payed, ZDSUMS: zdsums });
    return '';
  },

  async readPayTypes(): Promise<string> {
    let failure = '';
    const rows = await getPayTypes((_, msg) => (failure = msg ?? ''), read('BILL_TYPE'));
    if (!rows) return failure || '只有店铺的账号可以收银';
    payinfo.bill_info = header;
    readSplit(rows);
    return rows.length ? '' : '店铺还没有设置收款方式';
  },
});
