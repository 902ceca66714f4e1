// Files that came with a record, a row each: loaded onto the phone first, and then opened there.
import { $, createRows, definePage, doDownloadFile, getFileServerURL, VekApi, VekApiUI } from 'core';
import templates from './attachments.html';

$(document.body).append(templates);

export interface Attachment {
  /** A path below the server's attachments, the code of a file, or a web address. May be URI-encoded. */
  address: string;
  /** The file's own name unless told otherwise. */
  name?: string;
  /** What stands below the name, as the file's size. */
  note?: string;
}

const video = /\.(mp4|rmvb|flv|mpeg|avi|omg)$/i;
const shown = /\.(pdf|jpe?g|png)$/i;

/** A name may hold a "%" that encodes nothing. */
function decoded(address: string): string {
  try {
    return decodeURIComponent(address);
  } catch {
    return address;
  }
}

const lastPart = (address: string): string => decoded(address).split('/').filter(Boolean).at(-1) ?? '';
const endingOf = (name: string): string => /\.[a-z0-9]{1,5}$/i.exec(name)?.[0] ?? '';

/** Files of one name lie in different folders of the server, so each has a folder of its own here too. */
function placeOf({ address, name = '' }: Attachment): string {
  const file = name || lastPart(address);
  const ending = endingOf(file) || endingOf(lastPart(address));
  const plain = file.slice(0, file.length - endingOf(file).length).replace(/[^\p{L}\p{N}_-]+/gu, '_');
  const folder = video.test(ending) ? 'video' : 'files';
  return `fs://downloads/${folder}/${VekApi.MD5(decoded(address))}/${plain.slice(0, 60)}${ending}`;
}

async function addressOf(address: string): Promise<string> {
  const root = await getFileServerURL();
  if (/^https?:\/\//i.test(address)) return address;
  if (!root) return '';
  const path = decoded(address).split('/').map(encodeURIComponent).join('/');
  return path.includes('/') ? VekApi.getImage(path, 'attachment') : `${root.replace(/\/$/, '')}/Download?type=14&code=${path}`;
}

definePage({
  async downloadAttach(file: Attachment, button: HTMLElement) {
    const row = $(button).closest('.attachment');
    if (row.is('.loading')) return void VekApiUI.showToast('正在下载文件');
    if (!file.address) return;
    row.addClass('loading');
    let failure = '';
    const tell = (percent: number) => void $(button).text(`${Math.round(percent)}%`);
    const saved = await doDownloadFile(await addressOf(file.address), placeOf(file), (_, msg = '') => (failure = msg), tell);
    row.removeClass('loading').attr({ state: saved ? '1' : '0', filepath: saved ? saved.savePath : '' });
    $(button).text('下载');
    if (!saved) void VekApiUI.showToast(failure ? `下载附件失败:${failure}` : '下载附件失败');
  },

  async openAttachFile(_: Attachment, button: HTMLElement) {
    const path = $(button).closest('.attachment').attr('filepath') ?? '';
    if (!video.test(path) && !shown.test(path)) {
      void VekApiUI.showToast('暂时只支持pdf、视频、图片文件', 1500);
      return device.dialogs.alert({ text: `文件路径：${path}` });
    }
    const opened = await device.documents.open(path);
    if (!opened.ok && !opened.cancelled) void VekApiUI.showToast(opened.error);
  },
});

/** Draws a row for each file. The page's style sheet imports `attachments.css`. */
export function drawAttachments(at: string | Element | JQuery, files: Attachment[]): void {
  const fields = ({ address, name }: Attachment) => ({ title: name || lastPart(address) });
  $(at as HTMLElement)
    .empty()
    .append(createRows($('#attachment').html(), files, fields));
}
