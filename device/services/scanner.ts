/*
 * Reads codes for the app in two ways, once on a page of its own or continuously in a view laid
 * over the app's window, and also draws QR codes into image files. Both ways of reading build the
 * same view, which passes codes from its different inputs through one function and returns a
 * `stop` that must be called when the view goes away.
 */
import { encode } from 'uqr';
import type { Scanner, ScanView } from '../contract';
import type { Client } from '../windows/client';
import { h, lay } from '../screen/dom';
import { writeFile } from '../files/files';
import { canSeeCodes, watchCamera } from './camera';
import { readCodes, recentCodes, remember, typeOf } from './codes';
import { refusal } from './permissions';
import { button, cancelled, mark, simulatedPage } from './simulated';

/** The view of the scanner. A code can be typed, chosen, held in front of it from the side panel, or read by a real camera. */
function sight(read: (code: string) => void): { element: HTMLElement; stop: () => void } {
  // Every input of the view ends here. Empty text is dropped, so `read` never gets an empty code;
  // others are remembered first, which later fills the chips.
  const take = (code: string) => {
    if (!code) return;
    remember(code);
    read(code);
  };
  const input = h('input', {
    type: 'text',
    placeholder: '输入条码或二维码的内容',
    'data-first': '',
    'aria-label': '条码内容',
    enterkeyhint: 'done',
  });
  const form = h(
    'form',
    {
      onsubmit: (event: Event) => {
        event.preventDefault();
        take(input.value.trim());
        input.value = '';
      },
    },
    input,
    h('button', { className: 'primary' }, '读取'),
  );
  const video = h('video', { muted: true, playsInline: true });
  let stopCamera: (() => void) | null = null;
  const camera = canSeeCodes
    ? button(
        '使用摄像头',
        async () => {
          // A second tap while the camera runs changes nothing.
          if (stopCamera) return;
          stopCamera = await watchCamera(video, take);
          // The scanner may have closed while the browser asked for permission to use the camera.
          if (!video.isConnected) stopCamera?.();
          camera!.textContent = stopCamera ? '正在使用摄像头' : '摄像头不可用';
        },
        'plain',
      )
    : null;
  const stopReading = readCodes(take);
  return {
    element: h(
      'div',
      { className: 'sight' },
      h('div', { className: 'finder' }, video),
      form,
      h('div', { className: 'chips' }, ...recentCodes().map((code) => button(code, () => take(code)))),
      camera,
    ),
    // Ends the side panel's reading and the camera, if it has started. Removing the element alone
    // would leave both running.
    stop() {
      stopReading();
      stopCamera?.();
    },
  };
}

export function scannerFor(client: Client): Scanner {
  return {
    async scan() {
      const refused = await refusal('camera');
      if (refused) return refused;
      // Replaced while the page is being built, since the view exists only then.
      let stop = () => undefined as void;
      const code = await simulatedPage<string | null>(
        '扫一扫',
        null,
        (answer) => {
          const seen = sight(answer);
          stop = seen.stop;
          return [seen.element];
        },
        'scan',
      );
      // Runs after a code as well as after leaving the page.
      stop();
      return code === null ? cancelled('已取消扫码') : { ok: true, code, type: typeOf(code) };
    },

    watch({ rect }, listener): ScanView {
      let paused = false;
      // Pausing only holds back the call to the listener: the view goes on reading, and codes seen
      // meanwhile are still remembered.
      const seen = sight((code) => !paused && client.call(listener, client.adopt({ code, type: typeOf(code) })));
      const element = h('div', { className: 'scan-view' }, mark(), seen.element);
      lay(element, rect);
      client.view.window.element.append(element);
      // Runs when the client ends or when the caller uses `close`, whichever comes first, and not
      // a second time.
      const close = client.onEnd(() => {
        seen.stop();
        element.remove();
      });
      return {
        pause: () => void (paused = true),
        resume: () => void (paused = false),
        light: (on) => void element.classList.toggle('light', on),
        close,
      };
    },

    async encode({ text, size = 300 }) {
      // This calls the imported function, not the method around it. The border of two dots on each
      // side is part of `data`.
      const { data } = encode(text, { ecc: 'M', border: 2 });
      const canvas = h('canvas', { width: size, height: size });
      const paint = canvas.getContext('2d')!;
      paint.fillStyle = '#fff';
      paint.fillRect(0, 0, size, size);
      paint.fillStyle = '#000';
      // Each dot of the code has a whole number of pixels. With blurred edges the code could be read only from close by.
      const step = Math.max(1, Math.floor(size / data.length));
      // Centres what the rounding leaves over. With 29 dots in 300 pixels, a step is 10, the code
      // takes 290 and the margin is 5. `size` should be at least the number of dots, or the code
      // won't fit.
      const margin = Math.floor((size - step * data.length) / 2);
      data.forEach((row, y) =>
        row.forEach((dark, x) => dark && paint.fillRect(margin + x * step, margin + y * step, step, step)),
      );
      const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
      if (!blob) return { ok: false, error: '无法生成二维码' };
      // Browsers offer `randomUUID` only in secure contexts; elsewhere the time serves as the
      // name.
      const path = `cache://qrcode/${crypto.randomUUID?.() ?? Date.now()}.png`;
      await writeFile(path, blob);
      return { ok: true, path };
    },
  };
}
