import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { browser } from '../testing/browser';

/** Pictures on a sheet: two rows of five are still readable when a viewer scales the sheet down to 2000 pixels. */
const perSheet = 10;
const style = `body { display: grid; grid-template-columns: repeat(5, 375px); gap: 12px; width: max-content; margin: 0; padding: 12px;
  background: #333; color: #fff; font: 16px/24px sans-serif } p { margin: 0; overflow: hidden; white-space: nowrap } img { display: block }`;

export const pictureFile = (folder: string, feature: string, way: string, label: string): string =>
  join(folder, `${feature}-${way}`, `${encodeURIComponent(label)}.png`);

/** Arranges the tour's pictures on sheets in `shots`, by feature and way, and returns the files. */
export async function writeSheets(folder: string): Promise<string[]> {
  const program = await chromium.launch(browser());
  const page = await program.newPage();
  const sheets: string[] = [];
  mkdirSync('shots', { recursive: true });
  for (const set of readdirSync(folder)) {
    for (const old of readdirSync('shots')) if (old.startsWith(`tour-${set}-`)) rmSync(join('shots', old));
    const figures = readdirSync(join(folder, set)).map((file) => {
      const label = decodeURIComponent(file.slice(0, -'.png'.length)).replaceAll('<', '&lt;');
      return `<div><p>${label}</p><img src="data:image/png;base64,${readFileSync(join(folder, set, file), 'base64')}"></div>`;
    });
    for (let number = 1; figures.length; number++) {
      const path = `shots/tour-${set}-${number}.png`;
      await page.setContent(`<!doctype html><style>${style}</style>${figures.splice(0, perSheet).join('')}`);
      await page.locator('body').screenshot({ path });
      sheets.push(path);
    }
  }
  await program.close();
  return sheets;
}
