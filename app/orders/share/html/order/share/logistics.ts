/*
 * Collects courier, parcel number, remark and photos for the deal in bill_id and saves them in one
 * request. The order is fixed: check the fields, upload the photos, save; a step that fails ends
 * the process. The photos go first because the request carries their uploaded paths.
 */
import { $, definePage, openScanner, type ServerRecord, VekApiUI } from 'core';
import { form, type MediaField, mediaField, oneAtATime, save, text } from 'kit';
import { chooseCourier, loadCouriers } from '../../../../_couriers';
import { shipped, shop } from '../../../_deal';

/** The choice for goods that were handed over without a courier. There is no parcel to photograph then. */
const noCourier = '无';

let photos: MediaField;
let couriers: ServerRecord[] = [];

/** Loads the couriers, unless they are known. False after a failure. */
async function knowCouriers(): Promise<boolean> {
  const loaded = couriers.length ? couriers : await loadCouriers();
  // Runs only while the list is empty, so the extra choice is added once. If the server has no
  // couriers, the list stays empty and the next call asks again.
  if (loaded?.length && !couriers.length) couriers = [{ LOGISTICS_ID: noCourier, LOGISTICS_NAME: noCourier }, ...loaded];
  return Boolean(loaded);
}

async function saveShipment(): Promise<void> {
  if (
    form.isMissing({
      billLogisticsCode: '请选择物流公司',
      billLogisticsBillid: '请填写物流单号',
      billLogisticsRemark: '请填写备注',
    })
  )
    return;
  const isParcel = form.value('billLogisticsCode') !== noCourier;
  // The prompt for a missing picture is passed only when a courier was chosen.
  const sent = await photos.uploadOrRetry(isParcel ? '请选择图片' : undefined);
  if (!sent) return;
  const params = {
    billId: text(device.page.params, 'bill_id'),
    ...form.values(),
    billLogisticsName: form.shown('billLogisticsCode'),
    billLogisticsPhoto: sent.map(({ path }) => path).join(),
  };
  const service = `${shop}.UpdateWechatDretailInfoLogisticService`;
  // The event goes out only after a successful save; the list and the detail page then load anew.
  if (await save({ service, params, failed: '保存物流信息失败', close: true })) VekApiUI.sendEvent(shipped);
}

/** Records how the store has shipped its lines of a deal. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    photos = mediaField('#photos', { capture: { quality: 100 }, full: '最多只能选择9张' });
    // Loads ahead of the first tap. If this fails, chooseCourier tries again.
    void knowCouriers();
  },

  async chooseCourier() {
    const courier = (await knowCouriers()) && (await chooseCourier(couriers, form.value('billLogisticsCode')));
    if (!courier) return;
    form.fill('billLogisticsCode', text(courier, 'LOGISTICS_ID'), text(courier, 'LOGISTICS_NAME'));
    // Must follow the fill, because it reads the value just set.
    $('.photos').toggleClass('must', form.value('billLogisticsCode') !== noCourier);
  },

  scan: () => void openScanner((code) => form.fill('billLogisticsBillid', code)),

  onSave: oneAtATime(saveShipment),
});
