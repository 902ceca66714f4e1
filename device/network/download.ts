import type { Http } from '../contract';
import { placeOf } from '../files/paths';
import { contentFrom, contentOf, put } from '../files/writable';

/** The received part of an interrupted download. By the mark the server recognises whether its file is still the same. */
interface Part {
  bytes: Blob[];
  length: number;
  mark: string;
}

const parts = new Map<string, Part>();
const busy = new Set<string>();

const failed = (error: string) => ({ ok: false as const, error });

async function receive(answer: Response, part: Part, onProgress?: (percent: number) => void): Promise<void> {
  const total = part.length + Number(answer.headers.get('Content-Length'));
  const reader = answer.body!.getReader();
  for (;;) {
    const { done, value } = await reader.read();
    if (done) break;
    part.bytes.push(new Blob([value]));
    part.length += value.length;
    if (total) onProgress?.(Math.min(100, (part.length / total) * 100));
  }
}

/**
 * Downloads a file. A second download to the same place is refused while the first is under way, as both would write to
 * one file.
 */
export const download: Http['download'] = async ({ url, to, resume = true, onProgress }) => {
  const place = placeOf(to);
  if (!place?.path || (place.root !== 'fs' && place.root !== 'cache')) return failed(`不能写入：${to}`);
  const key = `${place.root}/${place.path}`;
  if (busy.has(key)) return failed('正在下载这个文件');
  busy.add(key);
  try {
    const old = resume ? parts.get(url) : undefined;
    const headers = old ? { Range: `bytes=${old.length}-`, 'If-Range': old.mark } : undefined;
    const answer = await fetch(url, { headers });
    if (!answer.ok) return failed(`下载失败 (${answer.status})`);
    const mark = answer.headers.get('ETag') ?? answer.headers.get('Last-Modified') ?? '';
    const part = old && answer.status === 206 ? old : { bytes: [], length: 0, mark };
    // Without a mark nobody can tell whether the rest would fit the part that is here.
    if (mark) parts.set(url, part);
    await receive(answer, part, onProgress);
    parts.delete(url);
    const file = new Blob(part.bytes, { type: answer.headers.get('Content-Type')?.split(';')[0] ?? '' });
    await put([[key, await contentFrom(file)]]);
    return contentOf(key) === null ? failed('无法保存文件') : { ok: true, path: to };
  } catch {
    return failed('下载中断，请检查网络');
  } finally {
    busy.delete(key);
  }
};
