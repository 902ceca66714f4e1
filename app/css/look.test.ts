import { expect, test } from '@playwright/test';
import { readdirSync, readFileSync } from 'node:fs';
import { filesBelow } from '../../tools/files';
import { icons } from '../icons/icons';

const tokensOf = (file: string) =>
  Object.fromEntries(
    [...readFileSync(`app/css/${file}`, 'utf8').matchAll(/--([\w-]+): (#[0-9a-f]{3,6});/g)].map(([, name, colour]) => [
      name,
      colour,
    ]),
  );

function light(colour: string): number {
  const full = colour.length === 4 ? colour.replace(/[0-9a-f]/g, '$&$&') : colour;
  const [red, green, blue] = [1, 3, 5].map((at) => {
    const part = parseInt(full.slice(at, at + 2), 16) / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(one: string, other: string): number {
  const [dark, bright] = [light(one), light(other)].sort((a, b) => a - b);
  return (bright + 0.05) / (dark + 0.05);
}

const texts: [text: string, grounds: string[]][] = [
  ['text', ['surface', 'page', 'accent-soft']],
  ['text-2', ['surface', 'page', 'surface-2', 'accent-soft']],
  ['text-3', ['surface', 'page']],
  ['accent', ['surface', 'page', 'accent-soft']],
  ['on-accent', ['accent', 'accent-press']],
  ['success', ['surface', 'success-soft']],
  ['warning', ['surface', 'warning-soft']],
  ['danger', ['surface', 'danger-soft']],
];

test('texts can be read in the colours of every edition', () => {
  const faint: string[] = [];
  for (const file of readdirSync('app/css').filter((name) => /^(tokens|common_custom_\w+)\.css$/.test(name))) {
    const colours = { ...tokensOf('tokens.css'), ...tokensOf(file) };
    for (const [text, grounds] of texts) {
      for (const ground of grounds) {
        const ratio = contrast(colours[text], colours[ground]);
        if (ratio < 4.5) faint.push(`${file}: ${text} on ${ground} ${ratio.toFixed(2)}`);
      }
    }
  }
  expect(faint).toEqual([]);
});

test('every icon that the app names is drawn', () => {
  const files = filesBelow('app').filter(
    (file) => /\.(ts|html|css)$/.test(file) && !file.startsWith('icons/') && !file.endsWith('.test.ts'),
  );
  const texts = files.map((file) => [file, readFileSync(`app/${file}`, 'utf8')]);
  const styles = texts
    .filter(([file]) => file.endsWith('.css'))
    .map(([, text]) => text)
    .join('');
  const missing = texts.flatMap(([file, text]) =>
    (text.match(/(?<![\w.-]|@keyframes )icon-[\w-]+|(?<=var\(--)icon-[\w-]+/g) ?? [])
      .filter((name) => !(name in icons) && !styles.includes(`.${name}`))
      .map((name) => `${file}: ${name}`),
  );
  expect(missing).toEqual([]);
});
