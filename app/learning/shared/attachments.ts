// The files of a record, each in a row. A file is downloaded to the phone first, and then opened there.
import { $, createRows, definePage, doDownloadFile, getFileServerURL, VekApi, VekApiUI } from 'core';
import templates from './attachments.html';
import { fileAddress, fileKey, fileName } from './fileKey';

$(document.body).append(templates);

export interface Attachment {
  /** A path below the server's attachments, the code of a file, or a web address. It may be URI-encoded. */
  address: string;
  /** The name to show; the default is the file's own name. */
  name?: string;
  /** A text below the name, such as the file's size. */
  note?: string;
}

const video = /\.(mp4|rmvb|flv|mpeg|avi|omg)$/i;
const shown = /\.(pdf|jpe?g|png)$/i;

const endingOf = (name: string): string => /\.[a-z0-9]{1,5}$/i.exec(name)?.[0] ?? '';
const canOpen = (name: string): boolean => video.test(name) || shown.test(name);

/** The path for a file on the phone. Each file has a folder of its own, because different files may have the same name. */
function placeOf({ address, name }: Attachment): string {
  const file = fileName(name || address);
  // A title such as "价格表2.0" seems to have an ending, but it has none.
  const endings = [file, fileName(address)].map(endingOf);
  const ending = endings.find(canOpen) ?? endings.find(Boolean) ?? '';
  const plain = file.endsWith(ending) ? file.slice(0, file.length - ending.length) : file;
  const folder = video.test(ending) ? 'video' : 'files';
  const title = plain.replace(/[^\p{L}\p{N}_-]+/gu, '_').slice(0, 60);
  return `fs://downloads/${folder}/${VekApi.MD5(fileKey(address))}/${title}${ending}`;
}

definePage({
  async downloadAttach(file: Attachment, button: HTMLElement) {
    const row = $(button).closest('.attachment');
    if (row.is('.loading')) return void VekApiUI.showToast('正在下载文件');
    if (!file.address) return;
    row.addClass('loading');
    let failure = '';
    const tell = (percent: number) => void $(button).text(`${Math.round(percent)}%`);
    const address = fileAddress(file.address, await getFileServerURL());
    const saved = await doDownloadFile(address, placeOf(file), (_, msg = '') => (failure = msg), tell);
    row.removeClass('loading').attr({ state: saved ? '1' : '0', filepath: saved ? saved.savePath : '' });
    $(button).text('下载');
    if (!saved) void VekApiUI.showToast(failure ? `下载附件失败:${failure}` : '下载附件失败');
  },

  async openAttachFile(_: Attachment, button: HTMLElement) {
    const path = $(button).closest('.attachment').attr('filepath') ?? '';
    if (!canOpen(path)) {
      void VekApiUI.showToast('暂时只支持pdf、视频、图片文件', 1500);
      return device.dialogs.alert({ text: `文件路径：${path}` });
    }
    const opened = await device.documents.open(path);
    if (!opened.ok && !opened.cancelled) void VekApiUI.showToast(opened.error);
  },
});

/** Draws a row for each file. The page's style sheet imports `attachments.css`. */
export function drawAttachments(at: string | Element | JQuery, files: Attachment[]): void {
  const fields = ({ address, name }: Attachment) => ({ title: name || fileName(address) });
  $(at as HTMLElement)
    .empty()
    .append(createRows($('#attachment').html(), files, fields));
}
