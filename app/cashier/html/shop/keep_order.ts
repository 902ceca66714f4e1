import { $, definePage, getBillInfo, getSystemParameter, VekApi, VekApiUI } from 'core';
import { oneAtATime, PopUp, recordOf, request, save, text } from 'kit';
import { passes } from '../../_checks';
import { isPresale } from '../../_mode';
import { bill_id, depot_id, ofBill } from '../../_sale';

const typed = (selector: string) => String($(selector).val()).trim();

/** Ends when the member's mobile, if there is one, stands in its field. */
let memberRead: Promise<void>;

async function fillMobile(): Promise<void> {
  const vip_id = text(await getBillInfo(bill_id, null, depot_id), 'VIP_ID');
  if (!vip_id || vip_id === '0') return;
  const { success, msg, data } = await request('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id });
  if (!success) return void VekApiUI.showToast(msg || '查询会员基本信息失败');
  const mobile = text(recordOf(data), 'vip_mobile');
  if (!mobile) return;
  $('#phone').val(mobile).prop('readOnly', true);
  $('.phone')
    .addClass('disabled')
    .on('click', () => (void VekApiUI.showToast('取单手机号为会员手机号,不能修改'), false));
}

/** Where each line has its clerk, the counter finds a bill by the customer's mobile. */
async function hasMobile(): Promise<boolean> {
  const clerkSplit = await getSystemParameter('5066', depot_id, null, () => {});
  if (clerkSplit === undefined) return passes('获取营业员业绩按SKU分配设置失败');
  return passes(clerkSplit === '1' && !typed('#phone') ? '请输入手机号' : '');
}

/** Parks the bill for the store's counter. */
definePage({
  ready() {
    PopUp.open();
    if (isPresale) {
      $('.vek-comfirm-title').text('转收银台');
      $('#remark').val('EPOS转到POS收银台单据');
    }
    memberRead = fillMobile();
  },

  onCancel: PopUp.close,

  doKeepOrder: oneAtATime(async () => {
    const remark = typed('#remark');
    if (!remark) {
      $('#remark').val('').trigger('focus');
      return passes('挂单备注不能为空');
    }
    await memberRead;
    VekApiUI.loader.show();
    if (!(await hasMobile()) || (isPresale && !(await VekApi.Pos.cancelPos(bill_id, null, depot_id)))) return;
    const isParked = await save({
      service: 'miraBillsCheckoutService.CheckOutUpdateKeep',
      params: { v1: { ...ofBill(), remark, bill_keep_sign: typed('#phone') } },
      ...(isPresale ? { done: '转收银台成功', failed: '转收银台失败' } : { failed: '挂单失败' }),
    });
    if (!isParked) return;
    VekApiUI.sendEvent('onKeepOrder');
    PopUp.close();
  }),
});
