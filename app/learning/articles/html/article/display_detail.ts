/*
 * Shows one display guide with its text and a button for each attached film or PDF. The file's key
 * travels in the button's address attribute, from which the tap handlers read it, so nothing else
 * has to be remembered between drawing and tapping.
 */
import {
  Dates,
  definePage,
  doPlayVideo,
  getFileServerURL,
  html,
  type Markup,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { oneOrMany, record, richText, text, worded } from 'kit';
import { fileKey } from '../../../shared/fileKey';

/** The buttons for the files that the app can show, by the file's ending. */
const looks: Record<string, (address: string) => Markup> = {
  mp4: (address) => html`<div class="photo video" tap="playVideo" address="${address}" aria-label="播放视频"></div>`,
  pdf: (address) =>
    html`<button type="button" class="btn soft wide" tap="viewPDF" address="${address}">查看 <i class="tag accent">PDF</i> 附件</button>`,
};

const addressIn = (element: HTMLElement) => element.getAttribute('address') ?? '';

/** A display guide, with buttons for its video or PDF file. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: worded('com.kelo.app.brelservice.fashion.VQQueryFashionInfoContentService', '查询详细内容失败'),
      query: { user_id: VekApi.getLoginUser().USERID, new_id: device.page.params.new_id },
      empty: '文章无详细内容',
      fields(guide) {
        // Without a usable date the format is skipped and the time stays empty.
        const time = Dates.getDate(text(guide, 'crDate'));
        return {
          time: time && Dates.format(time, 'yyyy-MM-dd HH:mm:ss'),
          body: richText(text(guide, 'newContent'), 'uri'),
          files: page.getAttachHtml(Vek.getVal(guide, 'attachList', '1')),
        };
      },
    });
  },

  getAttachHtml(files: unknown): Markup {
    // A single file may come without a list around it. Files without a key, or with an ending that
    // looks does not know, get no button; MP4 counts as mp4.
    return html`${oneOrMany(files).map((file) => {
      const address = fileKey(text(file, 'attachUrl'));
      return address && looks[text(file, 'extension').toLowerCase()]?.(address);
    })}`;
  },

  playVideo: (_: ServerRecord, button: HTMLElement) => doPlayVideo(addressIn(button)),

  async viewPDF(_: ServerRecord, button: HTMLElement) {
    const root = await getFileServerURL();
    if (!root) return;
    // The key is plain text here, so it is encoded exactly once: films/a b.pdf becomes
    // films%2Fa%20b.pdf.
    const code = encodeURIComponent(addressIn(button));
    const opened = await device.documents.open(`${root.replace(/\/$/, '')}/Download?type=14&code=${code}`);
    // Closing the viewer's download oneself is no error and gets no message.
    if (!opened.ok && !opened.cancelled) void VekApiUI.showToast(opened.error);
  },
});
