import { $, definePage, getLocation, VekApiUI } from 'core';
import { form, oneAtATime, request, save, text } from 'kit';
import { type MediaBoxes, mediaBoxes } from '../../../shared/mediaBoxes';
import { drawScores } from '../../../shared/scores';
import {
  depot_id,
  depot_info,
  group_id,
  group_info,
  isSet,
  openLog,
  reloadStores,
  services,
  showStore,
  State,
} from '../../_visit';

const { group_detail } = device.page.params;
const groupInfo_id = device.page.params.groupInfo_id || text(group_detail, 'id');
const takes = (kind: string) => isSet(group_detail, kind);

let boxes: MediaBoxes;
/** The address where the phone is; empty while it isn't known. */
let address = '';
/** Ends when the address is known or can't be found. */
let located: Promise<unknown>;
/** True when the server has the evaluation. Then only the end of the visit may still be missing. */
let isSent = false;

/** Here an inspector evaluates one item during a visit. The visit may end with it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showStore(depot_info);
    $('.group-name').text(text(group_info, 'name'));
    $('.item-name').text(text(group_detail, 'name'));
    drawScores('.scores');
    boxes = mediaBoxes('.media', {
      act: '提交',
      size: 640,
      photoRule: takes('isPicture') ? { limit: 6, full: '最多只能上传6张', hint: '最多6张' } : null,
      videoRule: takes('isVideo') ? { limit: 1, full: '最多只能上传1个视频', hint: '最多1个' } : null,
    });
    located = page.locate();
  },

  async locate(): Promise<void> {
    const place = await getLocation(null, () => void VekApiUI.showToast('定位失败'));
    address = place?.address ?? '';
    $('.address').text(address || '定位失败');
  },

  /** The button with the value "0" also ends the visit. */
  onCommit: oneAtATime((_: unknown, button: HTMLElement): Promise<void> => page.commit($(button).attr('val') === '0')),

  async commit(isLast: boolean): Promise<void> {
    if (form.isMissing({ score: '请先评分' })) return;
    if (isLast && !(await VekApiUI.confirmPop('您确定提交并结束本次巡店？'))) return;
    if (!isSent && !(await page.send())) return;
    if (isLast) await page.endVisit();
    else device.windows.close();
  },

  async send(): Promise<boolean> {
    const media = await boxes.upload();
    if (!media) return false;
    const photos = media.photos.split(',').filter(Boolean);
    const params = {
      ...form.values(),
      ...Object.fromEntries(photos.map((path, at) => [`picPath_${at + 1}`, path])),
      ...(media.videos && { videoPath: media.videos }),
      depot_id,
      group_id,
      groupInfo_id,
    };
    const sent = await save({
      // A quick inspector may be done before the address is known.
      async service(evaluation) {
        await located;
        return request(`${services}.VqAddCkDepotEvaluateService`, { address, ...evaluation });
      },
      params,
      failed: '提交失败',
    });
    if (!sent) return false;
    isSent = true;
    // Changes would no longer reach the server, so the form is locked.
    form.lock();
    return true;
  },

  async endVisit(): Promise<void> {
    const ended = await save({
      service: `${services}.VqStopCkDepotService`,
      params: { depot_id },
      failed: '结束巡店失败',
      repeatable: true,
    });
    if (!ended) return;
    const store = { ...depot_info, state: State.none };
    reloadStores();
    openLog(store);
    // Waits a moment, because the log can hear of the event only once it is open.
    setTimeout(() => VekApiUI.sendEvent('show_inspection_history', store), 500);
  },
});
