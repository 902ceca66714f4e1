// Draws the pictures in the package: placeholders, tiles of menus and the loading sign. Run this after changing this
// file or app/icons/tiles.ts. The results belong to the sources.
import { chromium } from '@playwright/test';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import { marks, tiles, tilesTkw } from '../../app/icons/tiles';
import { browser as executable } from '../testing/browser';

const { GIFEncoder, quantize, applyPalette } = createRequire(import.meta.url)('gifenc');
const ground = '#eceef2';
const ink = '#a5abb7';

/**
 * The attributes in `place` go into the icon's own root element, so that it can sit inside another
 * drawing at a given position and size. The cut is part of the folder and of the file name:
 * "storefront" with "fill" reads fill/storefront-fill.svg.
 */
function glyph(name: string, cut: 'fill' | 'duotone' | 'bold', place: string): string {
  const file = `node_modules/@phosphor-icons/core/assets/${cut}/${name}-${cut}.svg`;
  return readFileSync(file, 'utf8').replace('<svg ', `<svg ${place} `);
}

/**
 * The size is also the view box, so one unit in a drawing is one pixel of the picture.
 */
const svg = (size: number, inner: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${size} ${size}">${inner}</svg>`;

/** A placeholder fills its whole box, as the missing picture would. */
const placeholder = (name: string) =>
  svg(
    240,
    `<rect width="240" height="240" fill="${ground}"/>${glyph(name, 'fill', `x="72" y="72" width="96" height="96" style="color:${ink}"`)}`,
  );

/** The placeholder for a person: head and shoulders. Man and woman differ by their hair, not only by colour. */
const person = (back: string, body: string, hair: string, behind: string, before: string) =>
  svg(
    160,
    `<rect width="160" height="160" fill="${back}"/><path d="${behind}" fill="${hair}"/>
<path d="M22 160c2-32 27-47 58-47s56 15 58 47z" fill="${body}"/><path d="M70 92h20v20c0 10-20 10-20 0z" fill="#fff" opacity=".75"/>
<ellipse cx="80" cy="74" rx="25" ry="28" fill="#fff"/><path d="${before}" fill="${hair}"/>`,
  );

/**
 * The icon is centred: 30 + 72 + 30 = 132. Its ground is the same colour at 12 percent.
 */
const tile = ([name, colour]: [string, string]) =>
  svg(
    132,
    `<rect width="132" height="132" rx="42" fill="${colour}" fill-opacity=".12"/>${glyph(name, 'duotone', `x="30" y="30" width="72" height="72" style="color:${colour}"`)}`,
  );

/**
 * `glyph` adds the ending "-fill" itself, so a name that already has it must lose it first.
 * Otherwise the file name would end in "-fill-fill".
 */
const mark = ([name, colour]: [string, string]) =>
  svg(72, glyph(name.replace(/-fill$/, ''), 'fill', `width="72" height="72" style="color:${colour}"`));

/**
 * The keys are paths below app/, the values are SVG texts. The loops below add to them before
 * anything is drawn.
 */
const pictures: Record<string, string> = {
  'css/images/nouserpic1.png': person(
    '#e1e7ee',
    '#a9b6c6',
    '#8494a8',
    '',
    'M53 76c-5-27 8-39 27-39s32 12 27 39c-2-11-6-17-11-20-10 4-22 4-32 0-5 3-9 9-11 20z',
  ),
  'css/images/nouserpic2.png': person(
    '#f0e7e8',
    '#c9b1b6',
    '#a88b92',
    'M80 33c-25 0-36 17-36 39 0 19-3 31-8 42h88c-5-11-8-23-8-42 0-22-11-39-36-39z',
    'M53 82c-4-29 6-45 27-45s31 16 27 45c-3-13-9-21-19-26-8 9-22 12-29 12-3 3-5 8-6 14z',
  ),
  'css/images/no_style1.png': placeholder('image'),
  'css/images/no_style3.png': placeholder('t-shirt'),
  'css/images/no_style3_ruvo.png': placeholder('coffee'),
  'css/images/no_depot2.png': placeholder('storefront'),
  'css/images/articles_defult.png': tile(tiles.sszx),
  'css/images/menu_group.png': tile(['folder-simple', '#8a5510']),
  'css/images/wjdy.png': tile(tiles.wjdy),
  'image/refresh.png': svg(72, glyph('arrow-clockwise', 'bold', 'width="72" height="72" style="color:#666c79"')),
};
for (const [name, one] of Object.entries(tiles)) pictures[`css/home/images/${name}.png`] = tile(one);
for (const [name, one] of Object.entries(tilesTkw)) pictures[`css/home/images_tkw/${name}.png`] = tile(one);
// Marks share a folder with the first tiles, so a mark would replace a tile of the same name.
for (const [name, one] of Object.entries(marks)) pictures[`css/home/images/${name}.png`] = mark(one);

/**
 * The loading sign: twelve spokes, with the darkest one going round. It is drawn at four times its size and scaled
 * down, which makes its edges smooth.
 */
const spokes = (turn: number) =>
  svg(
    80,
    Array.from({ length: 12 }, (_, index) => {
      // Counts how many steps ago a spoke was the darkest. Adding 12 keeps the remainder from
      // being negative. At turn 3, spoke 3 gets 88, spoke 2 gets 100, and spoke 4, which is next,
      // gets 220, the lightest.
      const light = 88 + Math.min(11, (turn - index + 12) % 12) * 12;
      return `<rect x="36.5" y="4" width="7" height="20" rx="3.5" fill="rgb(${light} ${light + 5} ${light + 14})" transform="rotate(${index * 30} 40 40)"/>`;
    }).join(''),
  );

const browser = await chromium.launch(executable());
const page = await browser.newPage();

/**
 * All drawings share one page, and each replaces the one before, so calls must be awaited one
 * after another.
 */
async function draw(markup: string): Promise<Buffer> {
  await page.setContent(`<body style="margin:0">${markup}`);
  // Icons are nested drawings with a root of their own, so the locator can match several elements.
  // The first is the outer one. Without a background, what the drawing leaves open stays
  // transparent.
  return page.locator('svg').first().screenshot({ omitBackground: true });
}

for (const [path, markup] of Object.entries(pictures)) {
  mkdirSync(dirname(`app/${path}`), { recursive: true });
  writeFileSync(`app/${path}`, await draw(markup));
}

const gif = GIFEncoder();
// Twelve frames of 80 ms make one round in 960 ms. Turn 11 leads on to turn 0 like any other step,
// so the loop has no jump.
for (let turn = 0; turn < 12; turn++) {
  const data = (await draw(spokes(turn))).toString('base64');
  // This function runs in the browser, which can decode the PNG. It sees no variables from here,
  // so the picture is passed as an argument, and the pixels come back as a plain list of numbers.
  const pixels = await page.evaluate(async (source) => {
    const image = await createImageBitmap(await (await fetch(source)).blob());
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    return [...context.getImageData(0, 0, image.width, image.height).data];
  }, `data:image/png;base64,${data}`);
  const bytes = Uint8ClampedArray.from(pixels);
  // A GIF pixel is either clear or opaque, hence the alpha of one bit. `applyPalette` must be
  // given the same format to match the colours.
  const palette = quantize(bytes, 32, { format: 'rgba4444', oneBitAlpha: true });
  // Each frame has its own palette, so the place of the clear colour is looked up anew.
  const clear = palette.findIndex((colour: number[]) => colour[3] === 0);
  // Disposal 2 clears a frame before the next one. Otherwise the old spokes would show through its
  // transparent pixels.
  gif.writeFrame(applyPalette(bytes, palette, 'rgba4444'), 80, 80, {
    palette,
    delay: 80,
    transparent: true,
    transparentIndex: clear,
    dispose: 2,
  });
}
// The end mark must be written before the bytes are taken.
gif.finish();
writeFileSync('app/css/images/load.gif', gif.bytes());
await browser.close();
