import type { Browser } from '@playwright/test';
import { createGuide } from '../tour/guide';
import { readPlan, type Stop } from '../tour/stops';
import { type Figure, median } from './figures';

/** An example of a page that feels fast to users: an ordinary list with one request. */
const example = 'html/vip/choose_sms_history';
/** The pages that took longest when all pages were measured. */
const slow = ['index_vip', 'vip/vip_manage', 'sms/send_record_vips', 'analysis/sales_tkws', 'shop/shop_cart_frame'];
const count = 200;

/** Chooses pages of all features in the base edition, from each feature in proportion to its size. */
async function choose(): Promise<Stop[]> {
  const { stops } = await readPlan();
  const plain = stops
    .filter(
      ({ name, openings: [first] }) => name.startsWith('html/') && first && !first.run && (first.edition ?? 'base') === 'base',
    )
    .sort((one, other) => one.source.localeCompare(other.source));
  const isKnown = ({ name }: Stop) => name === example || slow.includes(name.slice('html/'.length));
  const others = plain.filter((stop) => !isKnown(stop));
  const share = others.length / (count - slow.length - 1);
  const spread = Array.from({ length: count - slow.length - 1 }, (_, at) => others[Math.floor(at * share)]);
  return [...plain.filter(isKnown), ...spread];
}

/** Opens many pages one after another on the same phone, as during a long day, using the tour's openings. */
export async function measureFeatures(browser: Browser): Promise<Figure[]> {
  const pages = await choose();
  const guide = await createGuide(browser);
  const { top, rest } = guide;
  const phone = await guide.startAnew();
  const tools = await top.context().newCDPSession(top);
  await tools.send('Performance.enable');

  /** Returns the milliseconds until the page has its data and no request is under way. */
  async function visit({ address, openings: [{ user, title, from = address, params }] }: Stop): Promise<number> {
    const given = typeof params === 'function' ? params(phone.backoffice.db) : params;
    const start = Date.now();
    await phone.launch(from, { user, title, params: given });
    await rest();
    return Date.now() - start;
  }

  /** Measures the memory that is still used after everything unnecessary has been released. */
  async function kept() {
    await phone.open('error/error');
    // The visited pages may have opened further windows.
    await top.evaluate(() => {
      const { names, close } = window.phone!.windows;
      for (const name of names()) if (name !== 'test') close(name);
    });
    await rest();
    // The first round may release objects that still held others.
    for (let round = 0; round < 3; round++) await tools.send('HeapProfiler.collectGarbage');
    const { metrics } = await tools.send('Performance.getMetrics');
    const { documents } = await tools.send('Memory.getDOMCounters');
    return { documents, heap: metrics.find(({ name }) => name === 'JSHeapUsedSize')!.value / 1e6 };
  }

  const before = await kept();
  const first = new Map<Stop, number>();
  for (const page of pages) first.set(page, await visit(page));
  const after = await kept();

  const slowest = [...first]
    .sort(([, one], [, other]) => other - one)
    .slice(0, 5)
    .map(([page]) => page);
  const measured = [pages.find(({ name }) => name === example)!, ...slowest].map((page) => ({ page, times: [] as number[] }));
  for (let round = 0; round < 5; round++) for (const { page, times } of measured) times.push(await visit(page));
  await guide.close();

  const [{ value: against }, ...others] = measured.map(({ page, times }) => ({ name: page.name, value: median(times) }));
  return [
    { name: `${example}, to its data`, value: against },
    ...others.map((one) => ({ ...one, against, goal: 3 })),
    { name: `heap after ${pages.length} windows, more than before`, value: after.heap - before.heap, unit: 'MB', goal: 3.3 },
    { name: 'documents', value: after.documents - before.documents, unit: '', goal: 2 },
  ];
}
