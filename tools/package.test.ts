import { chromium, expect, test } from '@playwright/test';
import { unzipSync } from 'fflate';
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { createBackoffice } from '../backoffice';
import { serve } from './serve';
import { browser } from './testing/browser';
import { signIn } from './testing/login';

test('the app starts from the archive of an edition, and a clerk signs in', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'installed-'));
  const site = await serve(createBackoffice(), { installed: folder });
  const archive = join(folder, 'app.zip');
  const order = ['--edition', 'tkw', '--server', site.origin, '--out', archive];
  const packed = spawnSync(process.execPath, ['--import', 'tsx', 'tools/package.ts', ...order], { encoding: 'utf8' });
  expect(packed.status, packed.stderr).toBe(0);
  const files = unzipSync(readFileSync(archive));
  expect(Object.keys(files).filter((name) => /\/trial\/|\.map$|\.ts$/.test(name))).toEqual([]);
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), content);
  }

  const phone = await chromium.launch(browser());
  const page = await phone.newPage();
  // The address names no edition: the archive's own configuration does.
  await page.goto(site.origin);
  const home = await signIn(page, 'html/index_my_tkw');
  await expect(home.getByText('杭州湖滨路店').first()).toBeVisible();
  await phone.close();
  await site.close();
  rmSync(folder, { recursive: true });
});
