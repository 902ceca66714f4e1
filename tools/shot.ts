// Opens a page as the tour does, and saves a picture of it. The options take precedence over the page's opening.
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { buildApart } from './build';
import { addressOf, filesBelow } from './files';
import { browser } from './testing/browser';
import { ways } from './tour/ways';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    opening: { type: 'string' },
    way: { type: 'string', default: 'demo' },
    params: { type: 'string', default: '{}' },
    user: { type: 'string' },
    edition: { type: 'string' },
    title: { type: 'string' },
    width: { type: 'string', default: '375' },
    height: { type: 'string', default: '812' },
    wait: { type: 'string', default: '0' },
    out: { type: 'string' },
    tap: { type: 'string', multiple: true, default: [] },
  },
});
const [name] = positionals;
/**
 * Searching the list, rather than testing the string, also gives `way` the narrower type that
 * `visit` is called with. An unknown way ends in the usage message.
 */
const way = ways.find((one) => one === values.way);
if (!name || !way) {
  console.error(`Usage: npm run shot -- html/index_vip [--opening name] [--way ${ways.join('|')}] [--title 会员]
       [--params '{"id":"1"}'] [--user manager] [--edition tkw] [--width 430] [--tap 文字]… [--wait 600] [--out file.png]
"gallery" shows the shared pieces.`);
  process.exit(1);
}

// Limits the checks to this feature, as errors in others don't matter for the picture. The back office reads `OWN`
// while it loads.
const source = filesBelow('app').find((file) => addressOf(file) === `${name}.html`);
/**
 * Cuts the path at the folder of pages, or else at the file name: `member/html/vip/index.html`
 * gives `member`, and `core/sample/page.html` gives `core/sample`. It stays undefined if no source
 * has this address, as with "gallery".
 */
const feature = source?.replace(/\/(html\/.*|error\/.*|[^/]*)$/, '');
process.env.OWN ??= feature ? `app/${feature},backoffice/${feature}` : 'app/css';
/**
 * Static imports would run before `OWN` is set, hence the dynamic ones. The build runs alongside
 * them.
 */
const [{ createGuide }, { readPlan }] = await Promise.all([
  import('./tour/guide'),
  import('./tour/stops'),
  buildApart({ development: true }),
]);

const program = await chromium.launch(browser());
const viewport = { width: Number(values.width), height: Number(values.height) };
/**
 * Two pixels are drawn for each point, so the default 375 by 812 gives a picture of 750 by 1624.
 */
const guide = await createGuide(program, { viewport, deviceScaleFactor: 2 });
if (name === 'gallery') {
  await import('./gallery/build');
  await guide.top.goto(`${guide.origin}/gallery/${values.edition ? `?edition=${values.edition}` : ''}`, {
    waitUntil: 'networkidle',
  });
} else {
  const { stops } = await readPlan();
  // A stop made for the edition comes first: with `--edition tkw`, `html/index_vip_tkw` is
  // preferred to `html/index_vip`.
  const stop = stops.find((one) => one.name === `${name}_${values.edition}`) ?? stops.find((one) => one.name === name);
  // Without `--opening`, the stop's first opening is used.
  const found = stop?.openings.find((one) => !values.opening || one.name === values.opening);
  if (values.opening && !found) throw new Error(`${name} has no opening "${values.opening}"`);
  // A page without a stop or an opening is still visited, with nothing but the options.
  const { params, user, edition, title, taps = [], ...opening } = found ?? {};
  const faults = await guide.visit(
    stop?.address ?? name,
    {
      ...opening,
      // Merged key by key: an opening with `id` 1 and `tab` 2, and `--params '{"id":"5"}'`, give
      // `id` "5" and `tab` 2. For the user, an empty `--user` means null, while leaving the option
      // out keeps the opening's user.
      params: (db) => ({ ...(typeof params === 'function' ? params(db) : params), ...JSON.parse(values.params) }),
      user: values.user === undefined ? user : values.user || null,
      edition: (values.edition as typeof edition) ?? edition,
      title: values.title ?? title,
      taps: [...taps, ...values.tap],
    },
    way,
  );
  // Faults are only reported. The picture is taken all the same.
  for (const fault of faults) console.error(fault);
}
await guide.top.waitForTimeout(Number(values.wait));
/**
 * Slashes become hyphens, so that the pictures lie in one folder: `html/index_vip` for tkw is
 * saved as `shots/html-index_vip_tkw.png`.
 */
const out = values.out ?? `shots/${name.replaceAll('/', '-')}${values.edition ? `_${values.edition}` : ''}.png`;
await guide.top.screenshot({ path: out, fullPage: name === 'gallery' });
console.log(out);
await program.close();
// Ends the process even if something, such as an open server, would keep it running.
process.exit();
