import { $, definePage } from 'core';
import { attributes } from '../_attributes';
import { isPresale } from '../_mode';
import { bill_id, billTitle, header, ofBill, read } from '../_sale';
import { save } from '../_saving';
import { floors } from './_floors';
import { askRemark } from './_inputDialogs';
import { settings } from './_settings';

/** What stands above the lines. */
export const head = definePage({
  showHead() {
    $('.bill-main-infos').text(billTitle());
    $('.shop-remark').toggleClass('dn', !read('BILL_REMARK')).text(read('BILL_REMARK'));
    // A presale's footer has its own button for the remark.
    $('.bill-head .card-head').toggleClass('dn', device.page.params.footer_name === 'presale_shop_cart_footer');
    // In a sale the checkout asks for these attributes.
    $('.attributes').toggleClass('dn', !isPresale);
    if (isPresale) void attributes.checkRateReturn();
    head.showDemands();
    $('.bill-head').removeClass('dn');
  },

  /** Shows what the store wants to know of a bill. */
  showDemands() {
    floors.showFloor();
    if (isPresale) attributes.showAttributes(settings.needsShift === '1', settings.needsChannel === '1');
  },

  async onSetBillRemarkClick() {
    const remark = await askRemark('整单备注', { id: bill_id, remark: read('BILL_REMARK') }, (bill_remark) =>
      save('CheckOutUpdateMainRemark', { ...ofBill(), bill_remark }),
    );
    if (remark === undefined) return;
    header.BILL_REMARK = remark;
    head.showHead();
  },
});
