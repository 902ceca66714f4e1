import type { Documents } from '../contract';
import { h } from '../screen/dom';
import { fileAt, files } from '../files/files';
import { ask } from '../screen/layers';
import { button, simulatedPage } from './simulated';
import { playVideo, showPicture } from './viewer';

const kinds: [RegExp, 'picture' | 'video' | 'text' | 'pdf'][] = [
  [/\.(png|jpe?g|gif|webp|svg)$/i, 'picture'],
  [/\.(mp4|webm|mov)$/i, 'video'],
  [/\.(txt|json|log|csv|md)$/i, 'text'],
  [/\.pdf$/i, 'pdf'],
];

/** Opens a document. The promise settles as soon as the document is visible, not when the user closes it. */
async function open(path: string): ReturnType<Documents['open']> {
  const web = /^https?:/.test(path);
  const name = decodeURIComponent(path.split(/[?#]/)[0].split('/').pop() ?? '');
  const kind = kinds.find(([ending]) => ending.test(name))?.[1];
  const file = web ? null : await fileAt(path);
  if (!web && !file) return { ok: false, error: '没有找到这个文件' };
  if (kind === 'picture') void showPicture(path, name);
  else if (kind === 'video') void playVideo({ url: path, title: name });
  else if (kind === 'text' && file) {
    const text = await file.text();
    void simulatedPage<void>(name, undefined, () => [h('pre', {}, text)], 'document');
  } else {
    // The browser shows PDF files in a page of its own, and saves all other files. That page has the app's origin, so a
    // file that is not really a PDF must not be opened by its real type.
    const type = kind === 'pdf' ? 'application/pdf' : 'application/octet-stream';
    const address = web ? path : URL.createObjectURL(new Blob([file!], { type }));
    void ask<void>('dialog', undefined, (answer) =>
      h(
        'div',
        { className: 'dialog', role: 'alertdialog', 'aria-modal': true },
        h('h2', {}, name),
        h('p', {}, '用这台设备上的程序打开'),
        h(
          'div',
          { className: 'buttons' },
          h(
            'a',
            {
              className: 'primary',
              href: address,
              target: '_blank',
              rel: 'noopener',
              ...(kind !== 'pdf' && { download: name }),
              onclick: () => answer(),
            },
            '打开',
          ),
          button('取消', () => answer()),
        ),
      ),
    );
  }
  return { ok: true };
}

function browseFiles(folder: string): void {
  void simulatedPage<void>(
    folder,
    undefined,
    (answer) =>
      (files.list(folder) ?? []).map((path) => {
        const inside = files.kind(path) === 'folder';
        return button(
          `${path.split('/').pop()}${inside ? '/' : ''}`,
          () => {
            if (!inside) return void open(path);
            answer();
            browseFiles(path);
          },
          'entry',
        );
      }),
    'list',
  );
}

export const documents: Documents = {
  open,
  browseFiles,
};
