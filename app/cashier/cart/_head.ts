import { $, definePage, Lang, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { isPresale } from '../_mode';
import { askRemark } from './_ask';
import { header, storeId } from './_facts';
import { inTurn } from './_saving';

/** Saves a field of the bill itself. False after a failure, which is shown. */
export async function saveBill(method: string, fields: object, failure?: string): Promise<boolean> {
  VekApiUI.loader.show();
  const v1 = { depot_id: storeId(), bill_id: header.id, ...fields };
  const { success, msg } = await inTurn(() => VekApi.invokeV3Java(`miraBillsCheckoutService.${method}`, { v1 }));
  if (!success) void VekApiUI.showToast(failure || msg || '保存失败');
  return success;
}

export const channelTerm = () => Lang.get('CHENG_JIAO_QU_DAO') ?? '成交渠道';

/** What stands above the lines. */
export const head = definePage({
  showHead() {
    $('.bill-id').text(`PS${header.id}`);
    $('.bill-date').text(header.setAt.slice(5, 16));
    $('.shop-remark').toggleClass('dn', !header.remark).text(header.remark);
    $('.ch-5092').toggleClass('dn', !isPresale).find('.form-value').text(header.channelName);
    $('.bill-head').removeClass('dn');
  },

  async onSetBillRemarkClick() {
    const bill_remark = await askRemark('整单备注', header.remark);
    if (bill_remark === undefined || !(await saveBill('CheckOutUpdateMainRemark', { bill_remark }))) return;
    header.remark = bill_remark;
    head.showHead();
  },

  /** How the customer of a presale was won. */
  async chooseChannel() {
    VekApiUI.loader.show();
    const { obj } = await VekApi.invokeOld('BAAS', { depot_id: storeId() });
    const answer = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: `请选择${channelTerm()}`, modalOpacity: 0.5, textData: Array.isArray(obj) ? obj : [],
      valueName: 'DICT_CODE', valueTextName: 'DICT_NAME', textDefault: header.channel,
    });
    const [channel, channelName] = ['DICT_CODE', 'DICT_NAME'].map((name) => String(Vek.getVal(answer?.value, name, '1') ?? ''));
    if (!channel || !channelName) return;
    if (!(await saveBill('CheckOutUpdateSelltype', { bill_selltype: channel }, '设置单据分类失败'))) return;
    Object.assign(header, { channel, channelName });
    head.showHead();
  },
});
