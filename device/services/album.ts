import type { Media, MediaItem } from '../contract';
import { h } from '../screen/dom';
import { fileAt, showable, writeFile } from '../files/files';
import { written } from '../files/writable';
import { refusal } from './permissions';
import { drawSample, filmSample, sampleCount } from './samples';
import { button, cancelled, simulatedPage } from './simulated';

interface Taken {
  type: 'picture' | 'video';
  blob: Blob;
}

const isVideo = (path: string) => /\.(mp4|webm|mov)$/i.test(path);

/** Scales a picture down to the wanted size, as a phone's camera does. */
async function shrink(blob: Blob, size = 1920, quality = 80): Promise<Blob> {
  const picture = await createImageBitmap(blob);
  // The longer side decides, and nothing is enlarged: 4000 × 3000 with size 1920 gives 0.48 and so
  // 1920 × 1440, while 800 × 600 keeps its size.
  const scale = Math.min(1, size / Math.max(picture.width, picture.height));
  const canvas = h('canvas', { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) });
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return (await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality / 100))) ?? blob;
}

async function lengthOf(video: Blob): Promise<number> {
  const address = URL.createObjectURL(video);
  const element = h('video', { src: address, preload: 'metadata' });
  await new Promise((resolve) => {
    // An error also ends the wait, and the duration is then NaN. NaN and Infinity, which
    // recordings without a stored length can report, both become 2 seconds.
    element.onloadedmetadata = element.onerror = resolve;
  });
  URL.revokeObjectURL(address);
  return Number.isFinite(element.duration) ? Math.round(element.duration) : 2;
}

async function keep({ type, blob }: Taken, size?: number, quality?: number): Promise<MediaItem> {
  const content = type === 'picture' ? await shrink(blob, size, quality) : blob;
  const ending = type === 'picture' ? 'jpg' : content.type.includes('webm') ? 'webm' : 'mp4';
  // Pictures picked together can be kept within the same millisecond, so the random part keeps
  // their paths apart.
  const path = `cache://media/${Date.now()}-${Math.random().toString(36).slice(2, 8)}.${ending}`;
  await writeFile(path, content);
  return { path, type, bytes: content.size, ...(type === 'video' && { duration: await lengthOf(content) }) };
}

/** Offers the photos of this phone, drawn samples, and the real files or camera of the computer. */
export const pick: Media['pick'] = async ({ from, type, count = 1, size, quality }) => {
  const refused = await refusal(from === 'camera' ? 'camera' : 'photos');
  if (refused) return refused;
  const limit = from === 'camera' ? 1 : count;
  const taken = await simulatedPage<Taken[] | null>(
    from === 'camera' ? '相机' : '相册',
    null,
    (answer) => {
      // The keys are the tiles. A Map keeps the order of insertion, so the items come back in the
      // order of tapping.
      const chosen = new Map<HTMLElement, () => Promise<Taken | null>>();
      const done = button(
        '完成',
        async () => {
          // A second tap while the contents are being fetched would fetch them again.
          done.disabled = true;
          const all = await Promise.all([...chosen.values()].map((take) => take()));
          answer(all.filter((one) => one !== null));
        },
        'primary',
      );
      done.disabled = true;

      const tile = (content: HTMLElement, label: string, take: () => Promise<Taken | null>) => {
        const element = h(
          'button',
          {
            type: 'button',
            className: 'tile',
            'aria-label': label,
            'aria-pressed': false,
            onclick: () => {
              // `delete` returns true for a chosen tile, so this switches it off, or switches a
              // new one on while there is room. With a limit of 1, another tile does nothing until
              // the first is tapped again.
              if (!chosen.delete(element) && chosen.size < limit) chosen.set(element, take);
              element.setAttribute('aria-pressed', String(chosen.has(element)));
              done.disabled = !chosen.size;
              done.textContent = limit > 1 && chosen.size ? `完成 (${chosen.size}/${limit})` : '完成';
            },
          },
          content,
        );
        return element;
      };

      const tiles: HTMLElement[] = [];
      if (from === 'album') {
        for (const kept of written.below('album')) {
          const path = kept.replace('/', '://');
          const address = showable(path);
          const video = isVideo(path);
          if (type !== 'all' && video !== (type === 'video')) continue;
          const content = video ? h('video', { src: address }) : h('img', { src: address, alt: '' });
          tiles.push(
            tile(content, '已保存', async () => {
              const blob = await fileAt(path);
              return blob && { type: video ? 'video' : 'picture', blob };
            }),
          );
        }
      }
      // The small drawing serves as the tile. The picture or film itself is made only when the
      // tile is taken.
      for (let index = 0; index < sampleCount; index++) {
        if (type !== 'video') {
          tiles.push(
            tile(
              drawSample(index, 180, 240),
              `照片 ${index + 1}`,
              () =>
                new Promise((resolve) =>
                  drawSample(index).toBlob((blob) => resolve(blob && { type: 'picture', blob }), 'image/jpeg'),
                ),
            ),
          );
        } else if (index < 3) {
          tiles.push(
            tile(drawSample(index, 180, 240), `视频 ${index + 1}`, async () => {
              const blob = await filmSample(index);
              return blob && { type: 'video', blob };
            }),
          );
        }
      }

      const accept = { picture: 'image/*', video: 'video/*', all: 'image/*,video/*' }[type];
      const input = h('input', {
        type: 'file',
        accept,
        multiple: limit > 1,
        hidden: true,
        // The input knows only whether several files are allowed, not how many, so surplus files
        // are cut off here.
        onchange: () =>
          answer(
            [...(input.files ?? [])]
              .slice(0, limit)
              .map((blob) => ({ type: blob.type.startsWith('video') ? 'video' : 'picture', blob })),
          ),
      });
      if (from === 'camera') input.setAttribute('capture', 'environment');
      return [
        h('div', { className: 'tiles' }, ...tiles),
        input,
        h(
          'div',
          { className: 'choices' },
          done,
          button(from === 'camera' ? '使用真实相机或文件' : '从这台设备选择文件', () => input.click()),
        ),
      ];
    },
    'album',
  );
  // An empty list is not a cancel: it passes here and ends in the error below.
  if (!taken) return cancelled('已取消');
  try {
    const items: MediaItem[] = [];
    // Kept one after another, so the order stays and only one large picture is decoded at a time.
    // One failure fails the whole pick.
    for (const one of taken) items.push(await keep(one, size, quality));
    return items.length ? { ok: true, items } : { ok: false, error: '没有得到照片或视频' };
  } catch {
    return { ok: false, error: '不能读取这个文件' };
  }
};
