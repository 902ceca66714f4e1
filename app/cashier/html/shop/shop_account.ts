import {
  $,
  Brel,
  definePage,
  getPaymentType,
  getPreSalePaymentType,
  getSystemParameter,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { latest, onDoubt } from 'kit';
import { isPresale, mode } from '../../_mode';
import { billTitle, callCheckout, depot_id, header, ofBill, read, readHeader } from '../../_sale';
import '../../settlement/_choosing';
import { clerks } from '../../settlement/_clerks';
import { goods } from '../../settlement/_goods';
import '../../settlement/_handover';
import { payinfo, split } from '../../settlement/_split';
import { tiles } from '../../settlement/_tiles';

const { params, window: own, frame } = device.page;
const getPayTypes = isPresale ? getPreSalePaymentType : getPaymentType;

/** Reads the bill, its amounts and then its pay types. Answers the pay types, or why something could not be read. */
const readLatest = latest(async (): Promise<ServerRecord[] | string> => {
  const [unread, unsummed] = await Promise.all([page.doGetBillInfo(), page.caclYsSums()]);
  return unread || unsummed || page.readPayTypes();
});

/** The page with the bill's amount and its payment. What reads something answers why that failed; "" when all went well. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.onPullToRefresh(page.refresh);
    onDoubt(page.refresh);
    VekApi.on('billChanged', page.refresh);
    VekApiUI.addEventCallback('setClerkPerent', (answer) => clerks.setClerkPerent(answer?.clerks ?? []), own, frame);
    if (!isPresale) void Brel.setRightTopBillSaleDepotInfo(params.bill_info);
    void page.refresh();
  },

  /** Reads the bill anew. Other pages call this when a part of the amount was paid there. */
  async refresh() {
    VekApiUI.loader.show();
    void goods.setSkuInfo();
    const rows = await readLatest();
    if (!rows) return;
    const failure = typeof rows === 'string' ? rows : '';
    $('body > .failed').toggleClass('dn', !failure).children('span').text(failure);
    $('.bill').toggleClass('dn', Boolean(failure));
    if (typeof rows === 'string') return;
    split.caclPosSums(rows);
    $('.bill-head').text(billTitle());
    tiles.getPayTypesHtml();
    await Promise.all([clerks.getClerkPerent(), page.placeClerks()]);
  },

  async doGetBillInfo(): Promise<string> {
    const failure = await readHeader();
    // The first header stays: the clerk has not seen what a colleague has changed in it since.
    if (!failure) payinfo.bill_info ??= header;
    return failure;
  },

  async caclYsSums(): Promise<string> {
    const { success, msg, data } = await callCheckout(mode.services.amounts, ofBill());
    if (!success || !Vek.isNumber(data?.ssums)) return (!success && msg) || '获取数据失败';
    const { xsums, nums, ssums, ysums, payed, zdsums } = data;
    Object.assign(
      payinfo,
      { XSUMS: xsums, NUMS: nums, SSUMS: ssums, YSUMS: ysums },
      isPresale && { PAYED: payed, ZDSUMS: zdsums },
    );
    return '';
  },

  async readPayTypes(): Promise<ServerRecord[] | string> {
    let failure = '';
    const rows = await getPayTypes((_, msg) => (failure = msg ?? ''), read('BILL_TYPE'));
    return rows || failure || '只有店铺的账号可以收银';
  },

  /** Shows the clerks beside the whole bill or beside its lines, depending on how the store credits a sale. */
  async placeClerks() {
    const onFailure = () => isPresale && VekApiUI.showToast('获取营业员业绩按SKU分配设置失败');
    const clerkSplit = await getSystemParameter('5066', depot_id, null, onFailure);
    if (clerkSplit === undefined) return;
    $('.goods').toggleClass('with-clerks', !isPresale && clerkSplit !== '0');
    $('.clerks').toggleClass('dn', isPresale ? clerkSplit === '1' : clerkSplit !== '0');
  },
});
