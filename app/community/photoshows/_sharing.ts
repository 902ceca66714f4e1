// Shares a photo show with customers, as a link to its public page.
import { getFileServerURL, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, number, request, text } from 'kit';
import { addPhotoShowShareLog } from './_log';
import { idOf } from './_show';

/** Asks which of the store's running promotions to share with the photo show. Undefined when the clerk closes the question. */
async function getSaleActives(photoshow_id: string): Promise<ServerRecord[] | undefined> {
  const { DEPARTID: depot_id } = VekApi.getLoginUser();
  const service = 'keloBrelService.salespromotionservice.QueryDepotSalesPromotionsService';
  const { success, msg, data } = await covered(request(service, { depot_id, photoshow_id }));
  if (!success) return void VekApiUI.showToast(msg || '查询促销活动失败');
  const sales = rowsOf(data);
  if (!sales.length) return [];
  const name = `sales_validation_${Date.now()}`;
  const eventName = `${name}_onGlobalEvent_Validation`;
  return VekApiUI.ask<ServerRecord[]>({ url: 'html/user/pro_list', name, eventName, params: { eventName, depot_id, sales } });
}

function linkTo(id: string, isFromStore: boolean, promotions: string): string {
  const { USERID, USERCODE, USERNAME, DEPARTID } = VekApi.getLoginUser();
  const address = `${(VekApi.appConfig().api_url ?? '').replace(/\/$/, '')}/public/Photoshow.html`;
  const query = [
    `photoshow_id=${id}`,
    `clerk_id=${USERID}`,
    `user_code=${USERCODE}`,
    `user_name=${encodeURIComponent(USERNAME ?? '')}`,
    ...(isFromStore ? [`depot_id=${DEPARTID}`] : []),
    ...(promotions ? [`p0742_id=${promotions}`] : []),
  ];
  return `${address}${address.indexOf('?') > 0 ? '&' : '?'}${query.join('&')}`;
}

function refuse(reason: string): false {
  void VekApiUI.showToast(reason);
  return false;
}

async function share(show: ServerRecord, isGoods: boolean): Promise<boolean> {
  const id = idOf(show);
  if (!id) return refuse('获取美照信息失败');
  const promotions = isGoods ? await getSaleActives(id) : [];
  if (!promotions) return false;
  if (!(await getFileServerURL())) return refuse('获取图片服务器地址失败');

  const [photo] = rowsOf(Vek.getVal(show, 'photoes', '1'));
  const contentType = number(show, 'content_type') || Number(isGoods);
  const shared = await VekApiUI.doWxShare({
    title: `${VekApi.getLoginUser().USERNAME}的分享`,
    description: text(show, 'content'),
    contentUrl: linkTo(id, contentType === 1, promotions.map((one) => text(one, 'p0742_id')).join('|')),
    thumb: VekApi.getBiggerImageUrl(text(photo, 'IMG_URL', 'imgUrl'), 'style'),
    shareType: 'webpage',
  });
  if (shared) void addPhotoShowShareLog(id);
  return Boolean(shared);
}

let isSharing = false;

/**
 * Shares a photo show through the messenger. Answers true after the success message has been shown. With `isGoods`, the clerk
 * can add promotions, and customers buy from the user's store; without it the page's parameter `content_type` decides.
 */
export async function doSharePhotoShow(
  show: ServerRecord,
  isGoods = number(device.page.params, 'content_type') === 1,
): Promise<boolean> {
  if (isSharing) return false;
  isSharing = true;
  const isShared = await share(show, isGoods).finally(() => (isSharing = false));
  if (isShared) await VekApiUI.showToast('分享成功', 3000);
  return isShared;
}
