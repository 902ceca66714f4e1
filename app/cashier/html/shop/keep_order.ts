import { $, definePage, getBillInfo, getSystemParameter, VekApiUI } from 'core';
import { isSending, oneAtATime, PopUp, recordOf, request, save, text, worded } from 'kit';
import { passes } from '../../_checks';
import { isPresale } from '../../_mode';
import { bill_id, callCheckout, depot_id, ofBill } from '../../_sale';

const typed = (selector: string) => String($(selector).val()).trim();

/** Resolves when the mobile number of the bill's member, if there is one, stands in its field. */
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

/**
 * Where each line has its own clerk, the counter finds a parked bill by the customer's mobile number, so it must not be missing.
 */
async function hasMobile(): Promise<boolean> {
  const clerkSplit = await getSystemParameter('5066', depot_id, null, () => {});
  if (clerkSplit === undefined) return passes('获取营业员业绩按SKU分配设置失败');
  return passes(clerkSplit === '1' && !typed('#phone') ? '请输入手机号' : '');
}

const release = worded('miraBillsCheckoutService.CheckOutCancel', '取消收银失败');

/** Whether the request that parks the bill is on its way. */
let isParking = false;

/** The event leads back to the cart, which shows whether the bill was parked. */
function leave(): void {
  VekApiUI.sendEvent('onKeepOrder');
  PopUp.close();
}

/** False after a failure, which is shown. */
async function park(remark: string): Promise<boolean> {
  await memberRead;
  VekApiUI.loader.show();
  if (!(await hasMobile())) return false;
  isParking = true;
  const parked = await save({
    async service(params) {
      const released = isPresale ? await release({ v1: ofBill() }) : undefined;
      return released?.success === false ? released : callCheckout('CheckOutUpdateKeep', params);
    },
    params: { ...ofBill(), remark, bill_keep_sign: typed('#phone') },
    failed: isPresale ? '转收银台失败' : '挂单失败',
    unsure(words) {
      void VekApiUI.showToast(words);
      leave();
    },
  });
  isParking = false;
  return Boolean(parked);
}

/** Parks the bill for the store's counter. */
const page = definePage({
  ready() {
    PopUp.open(page.onCancel);
    if (isPresale) {
      $('.sheet-title').text('转收银台');
      $('#remark').val('EPOS转到POS收银台单据');
    }
    memberRead = fillMobile();
  },

  /**
   * Closes the pop-up, but not while the bill is being parked. If the answer doesn't come, the bill may be parked all the same, and
   * the page below must not go on with it.
   */
  onCancel: () => void (isParking ? isSending() || leave() : PopUp.close()),

  doKeepOrder: oneAtATime(async () => {
    const remark = typed('#remark');
    if (!remark) {
      $('#remark').val('').trigger('focus');
      return void VekApiUI.showToast('挂单备注不能为空');
    }
    if (!(await park(remark))) return;
    if (isPresale) void VekApiUI.showToast('转收银台成功');
    leave();
  }),
});
