import type { Media } from '../contract';
import { h } from '../screen/dom';
import { showable, writeFile } from '../files/files';
import { ask } from '../screen/layers';
import { button, cancelled } from './simulated';

/** Lets the user move and enlarge a picture behind a frame of the wanted shape, and returns the part in the frame. */
export const crop: Media['crop'] = async ({ path, width, height }) => {
  const picture = h('img', { src: showable(path), draggable: false, alt: '' });
  if (
    !(await picture.decode().then(
      () => true,
      () => false,
    ))
  )
    return { ok: false, error: '不能读取这张图片' };

  const blob = await ask<Blob | null>('page', null, (answer) => {
    const canvas = h('canvas', { width, height, 'aria-label': '拖动图片以调整位置' });
    const brush = canvas.getContext('2d')!;
    // The larger ratio makes the picture cover the frame: 800 × 600 in a frame of 300 × 300 gives
    // 0.5, so 400 × 300.
    const fit = Math.max(width / picture.naturalWidth, height / picture.naturalHeight);
    let [zoom, x, y] = [1, 0, 0];
    const paint = () => {
      // At zoom 1 that picture is 400 wide, so `x` may run from -50 to 50 and `y` stays 0.
      const [w, tall] = [picture.naturalWidth * fit * zoom, picture.naturalHeight * fit * zoom];
      // Keeps the picture from leaving a part of the frame empty.
      x = Math.max(-(w - width) / 2, Math.min((w - width) / 2, x));
      y = Math.max(-(tall - height) / 2, Math.min((tall - height) / 2, y));
      // JPEG has no transparency; without the white, clear parts of a picture would turn black.
      brush.fillStyle = '#fff';
      brush.fillRect(0, 0, width, height);
      brush.drawImage(picture, (width - w) / 2 + x, (height - tall) / 2 + y, w, tall);
    };
    canvas.addEventListener('pointerdown', (event) => canvas.setPointerCapture(event.pointerId));
    canvas.addEventListener('pointermove', (event) => {
      // The capture doubles as the sign of a drag, which goes on when the pointer leaves the
      // canvas.
      if (!canvas.hasPointerCapture(event.pointerId)) return;
      // The canvas may be shown smaller than it is: 600 pixels shown as 300 double each movement.
      const scale = width / canvas.clientWidth;
      x += event.movementX * scale;
      y += event.movementY * scale;
      paint();
    });
    const slider = h('input', {
      type: 'range',
      min: '1',
      max: '4',
      step: '0.01',
      value: '1',
      'aria-label': '放大',
      oninput: () => {
        zoom = Number(slider.value);
        paint();
      },
    });
    paint();
    return h(
      'div',
      { className: 'viewer crop', role: 'dialog', 'aria-modal': true, 'aria-label': '裁剪图片' },
      canvas,
      h(
        'footer',
        {},
        button('取消', () => answer(null)),
        slider,
        button('完成', () => canvas.toBlob(answer, 'image/jpeg', 0.9), 'primary'),
      ),
    );
  });
  // Null comes from the cancel button, the back key, or `toBlob` when it can't make an image.
  if (!blob) return cancelled('已取消裁剪');
  const target = `cache://media/${Date.now()}-crop.jpg`;
  await writeFile(target, blob);
  return { ok: true, path: target };
};
