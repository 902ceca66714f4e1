/*
 * Checks that scanning works when the browser has no `BarcodeDetector`. Each code is turned into
 * rows of dark and light dots and painted on a canvas whose stream takes the camera's place, and
 * the scanner must return the code that was drawn.
 */
import { encode } from 'uqr';
import { expect, test } from '../../tools/testing';

/** 6901234567892 as EAN-13: guards, six digits on the left and six on the right. */
const bars = '101 0001011 0100111 0110011 0011011 0111101 0100011 01010 1001110 1010000 1000100 1001000 1110100 1101100 101';

/**
 * The bar code has 95 bars, repeated in 60 rows. At 5 pixels a dot, starting at 80, it ends at 555
 * × 380, within the canvas.
 */
const drawings = {
  '6901234567892': Array.from({ length: 60 }, () => Array.from(bars.replaceAll(' ', ''), (bar) => bar === '1')),
  'https://shop.test/会员?id=7': encode('https://shop.test/会员?id=7').data,
};

for (const [code, dots] of Object.entries(drawings)) {
  test(`the camera reads ${code} in a browser without a detector`, async ({ phone }) => {
    const page = await phone.open('error/error');
    await phone.top.evaluate((rows) => {
      Object.assign(globalThis, { BarcodeDetector: undefined });
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
      const paint = canvas.getContext('2d')!;
      // A canvas stream gets a new frame only when the canvas is painted, so the painting is
      // repeated.
      setInterval(() => {
        paint.fillStyle = '#fff';
        paint.fillRect(0, 0, 640, 480);
        paint.fillStyle = '#000';
        rows.forEach((row, y) => row.forEach((isDark, x) => isDark && paint.fillRect(80 + x * 5, 80 + y * 5, 5, 5)));
      }, 100);
      navigator.mediaDevices.getUserMedia = async () => canvas.captureStream();
    }, dots);
    // Not awaited yet, because the scan needs the tap below first.
    const scanned = page.evaluate(() => device.scanner.scan());
    await phone.top.getByRole('button', { name: '使用摄像头' }).click();
    expect(await scanned).toMatchObject({ ok: true, code });
  });
}
