/*
 * Registers one browser test per stop accepted by `isOwn`, which visits the stop's address with
 * each opening in each way and fails once at the end with the gathered faults.
 */
import { expect } from '@playwright/test';
import { isOwn } from '../files';
import { test } from './fixture';
import { pictureFile } from './sheets';
import { readPlan } from './stops';
import { ways } from './ways';

/**
 * Read while the module loads, because Playwright must know the tests before it runs them.
 */
const { stops, strays } = await readPlan();

test('every opening has its page', () => {
  expect(strays.filter(({ file }) => isOwn(file)).map(({ fault }) => fault)).toEqual([]);
});

for (const { name, address, source, openings } of stops.filter((stop) => isOwn(stop.source))) {
  test(name, async ({ guide }) => {
    expect(openings.length, `${source} needs an opening in a file tour.ts of its feature`).toBeGreaterThan(0);
    // The four ways share these 90 seconds per opening, so two openings get 180 seconds.
    test.setTimeout(openings.length * 90_000);
    const faults: string[] = [];
    for (const [index, opening] of openings.entries()) {
      // An unnamed second opening is labelled with the name and 2.
      const label = openings.length > 1 ? `${name} ${opening.name ?? index + 1}` : name;
      for (const way of ways) {
        faults.push(...(await guide.visit(address, opening, way)).map((fault) => `${label} (${way}): ${fault}`));
        const folder = process.env.PICTURES;
        if (folder) await guide.top.screenshot({ path: pictureFile(folder, source.split('/')[1], way, label) });
      }
    }
    if (faults.length) throw new Error(faults.join('\n'));
  });
}
