import { answer } from '../../runtime/callbacks';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

/** The kinds of files: "0" goods, "10" users, "12" members, "14" any other file. */
const kinds = ['0', '10', '12', '14'];
const attachment = '14';

/** A file to upload. The page may keep further fields in the record. */
export interface UploadItem {
  /** The path of the local file. */
  url?: string;
  /** The kind of this file, if it differs from the others. */
  uptype?: string | number;
  /** Set after the upload: the path of the local file, its extension, and the path on the server. */
  source?: string;
  extension?: string;
  imgUrl?: string;
  /** The path on the server of an attachment, which has no `imgUrl`. */
  fileUrl?: string;
  [field: string]: any;
}

type File = string | UploadItem;
/**
 * Called with true and the uploaded item, or with false and the reason. The last argument is the file or item that was
 * passed in.
 */
type OnItem = ((isStored: boolean, item?: any, sent?: any) => unknown) | null;
type OnEnd = ((stored: UploadItem[]) => unknown) | null;

interface UploadOptions {
  photo: File | File[];
  uptype?: string | number;
  onItemCall?: OnItem;
  callback?: OnEnd;
}

const isKind = (value: unknown) => kinds.includes(String(value));

/** Uploads one file. If that fails, the answer is the reason. */
async function send(item: UploadItem, url: string, type: string): Promise<string | undefined> {
  if (!url) return '请先选择上传图片';
  VekApiUI.loader.show('正在上传...');
  const onProgress = (percent: number) => VekApiUI.loader.updateMsg(`正在上传...${Math.round(percent)}%`);
  // The long time limit is for videos on a slow connection.
  const result = await VekApi.invoke('UploadFile', { apiAjax: 1, type, files: { file: url }, onProgress, timeout: 300_000 });
  const path = result.success && VekApi.getVal(result.data, 'obj', '1');
  if (!path) return result.msg || '上传图片失败';
  const extension = /\.[^./]*$/.exec(url)?.[0] ?? '';
  Object.assign(item, { source: url, extension, [type === attachment ? 'fileUrl' : 'imgUrl']: path });
  return undefined;
}

/**
 * Uploads files one after another: local paths, or records with the path in `url`. `call` gets the outcome of each
 * file, `callback` and the promise get the files that were stored. The caller's list is emptied on the way, so that its
 * files aren't sent again.
 */
async function upload(
  photo: File | File[] | UploadOptions,
  uptype?: string | number,
  call?: OnItem,
  callback?: OnEnd,
): Promise<UploadItem[]> {
  if (VekApi.isObject(photo) && 'photo' in photo) {
    const { photo: files, uptype: type = '0', onItemCall, callback: onEnd } = photo as UploadOptions;
    return upload(files, type, onItemCall, onEnd);
  }
  const files = VekApi.isArray(photo) ? photo : photo ? [photo as File] : [];
  const refusal = !files.length ? '请先选择上传图片' : !isKind(uptype) ? '上传文件类型错误' : '';
  if (refusal) {
    answer(call, false, refusal);
    return [];
  }
  const stored: UploadItem[] = [];
  for (let file = files.shift(); file !== undefined; file = files.shift()) {
    const item: UploadItem = typeof file === 'string' ? { url: file } : file;
    const url = VekApi.getVal(item, 'url', '1') ?? '';
    const type = String(isKind(item.uptype) ? item.uptype : uptype);
    const failure = await send(item, url, type);
    if (!failure) stored.push(item);
    if (failure) answer(call, false, failure, item);
    else answer(call, true, item, url);
  }
  VekApiUI.loader.hide();
  answer(callback, stored);
  return stored;
}

const uploadAs =
  (kind: string) =>
  (photo: File | File[], call?: OnItem, callback?: OnEnd): Promise<UploadItem[]> =>
    upload(photo, kind, call, callback);

export const VekUploader = { upload, uploadStyle: uploadAs('0'), uploadUser: uploadAs('10'), uploadVip: uploadAs('12') };
