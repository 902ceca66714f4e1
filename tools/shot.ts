// Opens a page as a signed-in user and writes a picture of it.
import { mkdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { createBackoffice } from '../backoffice';
import { build } from './build';
import { serve } from './serve';
import { TestPhone } from './testing/phone';
import { browser, timezoneId } from './testing/browser';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    params: { type: 'string', default: '{}' },
    user: { type: 'string', default: 'clerk' },
    edition: { type: 'string', default: 'base' },
    title: { type: 'string' },
    width: { type: 'string', default: '375' },
    height: { type: 'string', default: '812' },
    wait: { type: 'string', default: '600' },
    out: { type: 'string' },
    tap: { type: 'string', multiple: true, default: [] },
    'no-build': { type: 'boolean', default: false },
  },
});
const address = positionals[0];
if (!address) {
  console.error(`Usage: npm run shot -- html/index_vip [--title 会员] [--params '{"id":"1"}'] [--user manager]
       [--edition tkw] [--width 430] [--tap 文字]… [--wait 600] [--out file.png] [--no-build]
"gallery" shows the shared pieces.`);
  process.exit(1);
}

if (!values['no-build']) await build();
const backoffice = createBackoffice();
const site = await serve(backoffice);
const program = await chromium.launch({ executablePath: browser() });
const top = await program.newPage({
  viewport: { width: Number(values.width), height: Number(values.height) },
  deviceScaleFactor: 2,
  locale: 'zh-CN',
  timezoneId,
});
top.on('pageerror', (error) => console.error(error.stack));
top.on('console', (message) => message.type() === 'error' && console.error(message.text()));
const out = values.out ?? `shots/${address.replaceAll('/', '-')}${values.edition === 'base' ? '' : `_${values.edition}`}.png`;
mkdirSync('shots', { recursive: true });
if (address === 'gallery') {
  await import('./gallery/build');
  await top.goto(`${site.origin}/gallery/${values.edition === 'base' ? '' : `?edition=${values.edition}`}`);
  await top.waitForTimeout(Number(values.wait));
  await top.screenshot({ path: out, fullPage: true });
} else {
  const phone = new TestPhone(top, backoffice, site);
  const page = await phone.open(address, {
    params: JSON.parse(values.params),
    user: values.user || null,
    edition: values.edition,
    title: values.title,
  });
  await top.waitForTimeout(Number(values.wait));
  for (const text of values.tap) {
    await page.getByText(text).first().click();
    await top.waitForTimeout(Number(values.wait));
  }
  await top.screenshot({ path: out });
}
console.log(out);
await program.close();
process.exit();
