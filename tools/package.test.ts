/*
 * Packs each edition listed in `shops` with the real packaging command, unpacks the archive into a
 * temporary folder, and has a browser use the app from there. The test server starts before the
 * archive exists, because its origin has to be written into the archive as the server address.
 * `install` checks the contents while unpacking. The faults that the back office has gathered are
 * examined last, so that they cover the whole visit.
 */
import { expect, test } from '@playwright/test';
import { unzipSync } from 'fflate';
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { createBackoffice } from '../backoffice';
import { serve } from './serve';
import { TestPhone } from './testing';
import { signIn } from './testing/login';

/** Each of these editions has its own home tab and list of members. The menus of tkw don't include the cashier. */
const shops = [
  { edition: 'vuq', home: 'html/index_my_vuq', list: 'html/vip/vip_manage', sells: true },
  { edition: 'tkw', home: 'html/index_my_tkw', list: 'html/index_vip', sells: false },
];

/** Unpacks the archive of an edition, as the native app does that installs it. */
function install(folder: string, edition: string, server: string): void {
  const archive = join(folder, 'app.zip');
  const order = ['--edition', edition, '--server', server, '--out', archive];
  // Runs the tool in a process of its own, with the same Node as the test. What it printed as
  // errors becomes the message if the exit code isn't 0.
  const packed = spawnSync(process.execPath, ['--import', 'tsx', 'tools/package.ts', ...order], { encoding: 'utf8' });
  expect(packed.status, packed.stderr).toBe(0);
  const files = unzipSync(readFileSync(archive));
  expect(Object.keys(files).filter((name) => /\/trial\/|\.map$|\.ts$/.test(name))).toEqual([]);
  // `[^]*` also runs across line breaks, so the licence text may stand any distance below the
  // library's name.
  expect(Buffer.from(files['licences.txt']!).toString()).toMatch(/jquery[^]*Permission is hereby granted/);
  for (const [name, content] of Object.entries(files)) {
    // Names in the archive contain folders, such as `res/config.json`, and writing a file doesn't
    // create these.
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), content);
  }
}

for (const { edition, home, list, sells } of shops) {
  test(`the app starts from the archive of edition ${edition}, and a clerk signs in and works`, async ({ page }) => {
    // The whole app is built here, which takes long.
    test.setTimeout(240_000);
    const folder = mkdtempSync(join(tmpdir(), 'installed-'));
    const backoffice = createBackoffice();
    // The folder is still empty here. That does no harm, since the server looks for a file only
    // when it is requested.
    const site = await serve(backoffice, { installed: folder });
    install(folder, edition, site.origin);

    const phone = new TestPhone(page, backoffice, site);
    // The address doesn't name the edition: it comes from the archive's own configuration.
    await page.goto(site.origin);
    const start = await signIn(page, home);
    await expect(start.getByText('杭州湖滨路店').first()).toBeVisible();
    await page.getByRole('button', { name: '允许', exact: true }).click();

    const main = await phone.page('index');
    await main.getByRole('button', { name: '会员' }).click();
    const first = (await phone.page(list)).locator('.row-title').first();
    // A row's title may have further lines below the name. Only the first line is looked for on
    // the member's page.
    const [name] = (await first.innerText()).split('\n');
    await first.click();
    await expect((await phone.page('html/vip/index')).getByText(name!).first()).toBeVisible();
    if (sells) {
      await phone.back();
      await main.getByLabel('收银').click();
      await expect((await phone.page('html/shop/shop_cart_frame')).locator('#searchKey')).toBeVisible();
    }
    await page.close();
    await site.close();
    rmSync(folder, { recursive: true });
    expect(backoffice.faults).toEqual([]);
  });
}
