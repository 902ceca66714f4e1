import { $, definePage, Lang, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { isPresale } from '../_mode';
import { billTitle, depot_id, header, ofBill, read } from '../_sale';
import { askRemark } from './_ask';
import { save } from './_saving';

export const channelTerm = () => Lang.get('CHENG_JIAO_QU_DAO') ?? '成交渠道';

/** What stands above the lines. */
export const head = definePage({
  showHead() {
    $('.bill-main-infos').text(billTitle());
    $('.shop-remark').toggleClass('dn', !read('BILL_REMARK')).text(read('BILL_REMARK'));
    // A presale's footer has a button for it.
    $('.bill-head .card-head').toggleClass('dn', device.page.params.footer_name === 'presale_shop_cart_footer');
    head.checkBillSellYype();
    $('.bill-head').removeClass('dn');
  },

  async onSetBillRemarkClick() {
    const bill_remark = await askRemark('整单备注', read('BILL_REMARK'));
    if (bill_remark === undefined) return;
    VekApiUI.loader.show();
    if (!(await save('CheckOutUpdateMainRemark', { ...ofBill(), bill_remark })).success) return;
    header.BILL_REMARK = bill_remark;
    head.showHead();
  },

  /** How the customer of a presale was won. */
  checkBillSellYype() {
    $('.ch-5092').toggleClass('dn', !isPresale).find('.form-value').text(read('BILL_SELLTYPE_NAME'));
  },

  async chooseChannel() {
    VekApiUI.loader.show();
    const { obj } = await VekApi.invokeOld('BAAS', { depot_id });
    const answer = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: `请选择${channelTerm()}`,
      modalOpacity: 0.5,
      textData: rowsOf(obj),
      valueName: 'DICT_CODE',
      valueTextName: 'DICT_NAME',
      textDefault: read('BILL_SELLTYPE'),
    });
    const [code, name] = [text(answer?.value, 'DICT_CODE'), text(answer?.value, 'DICT_NAME')];
    if (!code || !name || !(await head.setBillSellType(code))) return;
    Object.assign(header, { BILL_SELLTYPE: code, BILL_SELLTYPE_NAME: name });
    head.checkBillSellYype();
  },

  /** False after a failure, which is shown. */
  async setBillSellType(bill_selltype: string): Promise<boolean> {
    VekApiUI.loader.show();
    return (await save('CheckOutUpdateSelltype', { ...ofBill(), bill_selltype }, '设置单据分类失败')).success;
  },
});
