import { $, definePage, Vek, VekApiUI, VekWX } from 'core';
import { answer, answersAs, answerWindow, close, leave, openPopUp } from '../../_opener';
import { shrink, toFile } from '../../_pictures';

const { isWin, shareObj, hideCopy, eventName, beginShareEventName } = device.page.params;
const isWindow = String(isWin) === '1';
if (!isWindow) answersAs('onWxShareType');
type ShareRecord = Parameters<typeof VekWX.doShare>[0];
const record: ShareRecord = Vek.getJson(shareObj);

/** WeChat takes pictures up to about these sizes; larger ones become smaller first. */
const maxBytes = { contentUrl: 300 * 1024, thumb: 32 * 1024 };

const onProgress = (percent: number) => VekApiUI.loader.show(`图片已下载${percent}%`);

/** Whether the other app was asked to open. This page isn't needed any more when the user then comes back. */
let hasBegun = false;

/** Asks where to share. A window then shares by itself; a pop-up only answers the choice. */
export const page = definePage({
  ready() {
    if (hideCopy) $('[val=copy]').remove();
    if (!isWindow) return openPopUp();
    VekApiUI.initLayout();
    $(document.body).removeClass('pop').append($('.choices').addClass('form')).children('.dialog-mask').remove();
    // The other app's answer may come a moment after the user is back.
    device.events.on('resume', () => hasBegun && setTimeout(() => device.windows.close(), 1000));
    if (record.scene) void page.share(record.scene);
  },

  close,
  leave,

  choose(_record: unknown, option: HTMLElement) {
    const target = option.getAttribute('val')!;
    if (!isWindow) answer(target);
    else if (target === 'copy') void VekApiUI.copyText(record.contentUrl ?? '');
    else void page.share(target as ShareRecord['scene']);
  },

  async share(scene: ShareRecord['scene']) {
    const shared = { ...record, scene };
    const field = ({ image: 'contentUrl', webpage: 'thumb' } as const)[shared.shareType as 'image'];
    if (field && !(await page.prepare(shared, field))) return;
    const result = await VekWX.doShare({
      ...shared,
      beginShareEventName() {
        hasBegun = true;
        if (beginShareEventName) VekApiUI.sendEvent(beginShareEventName, shared);
      },
    });
    if (result?.success && eventName) answerWindow({ res: true, error: result });
    else if (result) void VekApiUI.showToast(result.msg);
  },

  /**
   * Loads a picture onto the phone, because only local ones can be shared. If that fails, a link is shared without its picture.
   */
  async prepare(shared: ShareRecord, field: keyof typeof maxBytes): Promise<boolean> {
    const address = shared[field] ?? '';
    if (!/^https?:/.test(address)) return true;
    VekApiUI.loader.show();
    // A picture is recognised by its content, whatever its name; only an SVG needs the right one.
    const name = `${Date.now()}.${address.includes('.svg') ? 'svg' : 'jpg'}`;
    const file = await toFile(address, name, onProgress);
    const path = 'path' in file ? await shrink(file.path, maxBytes[field]) : '';
    VekApiUI.loader.hide(0);
    if ('error' in file && field === 'contentUrl') void VekApiUI.showToast(`下载分享图片失败：${file.error}`);
    shared[field] = path;
    return field === 'thumb' || path !== '';
  },
});
