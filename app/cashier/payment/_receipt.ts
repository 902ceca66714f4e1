import { $, definePage, getQrcodeImg, VekApi, VekApiUI } from 'core';
import { oneAtATime, request, text } from 'kit';
import { payinfo, payments } from './_facts';

const ofBill = { bill_id: payinfo.BILL_ID };

function fail(message: string): undefined {
  void VekApiUI.showToast(message);
  $('.invoice-retry').removeClass('dn');
}

/** After the sale the customer scans a code, with which he issues his own electronic invoice. */
const receipt = definePage({
  offerInvoice: oneAtATime(async () => {
    $('.invoice-retry').addClass('dn');
    const address = (await receipt.getReceiptOrder()) && (await receipt.getReceiptQrUrl());
    if (address) await receipt.setCode(address);
  }),

  /** Hands the sale to the invoice system. False when the store doesn't use that. */
  async getReceiptOrder(): Promise<boolean | undefined> {
    const { success, msg, data } = await request(`${payments}Wosai__ReceiptOder`, ofBill);
    return success ? text(data, 'enable') !== '0' : fail(`同步电子发票订单信息失败【${msg}】`);
  },

  async getReceiptQrUrl(): Promise<string | undefined> {
    const { msg, data } = await request(`${payments}Wosai__ReceiptQrUrl`, ofBill);
    return text(data, 'QrUrl') || fail(`生成电子发票开票二维码失败【${msg}】`);
  },

  async setCode(address: string) {
    const picture = await getQrcodeImg(`order_receipt_code_${Date.now()}`, address);
    $('.invoice').toggleClass('dn', !picture);
    $('.invoice img').attr('src', picture ? device.files.address(picture.imgPath) : null);
  },
});

VekApi.on('doOnPaySuccess', receipt.offerInvoice);
