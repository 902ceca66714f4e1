/*
 * Checks `covered` inside a real page, where the overlay is found by its role `status`. The first
 * test lets the page sample the overlay during the work while the test answers the question from
 * outside; the second looks at the words on an overlay that was there before.
 */
import { expect, reply, test } from '../../tools/testing';

test('work covers the page until it ends, whatever it waits for, but not while it asks something', async ({ phone }) => {
  phone.answer('trial.Ask', () => ({}));
  const page = await phone.open('html/trial/kit');
  const overlay = page.getByRole('status');
  // Not awaited yet: the work stops at the question, and `done` can't settle until the test has
  // answered it below.
  const done = page.evaluate(async () => {
    const wait = () => new Promise((resolve) => setTimeout(resolve, 600));
    // One request ends right before the covered work, another one during it.
    await kit.request('trial.Ask');
    const seen: boolean[] = [];
    const looking = setInterval(() => seen.push(document.querySelector('[role="status"]')!.checkVisibility()), 100);
    await kit.covered(
      wait()
        .then(() => kit.request('trial.Ask'))
        .then(wait)
        .then(() => clearInterval(looking))
        .then(() => core.VekApiUI.confirmPop('继续？'))
        .then(wait),
    );
    return seen;
  });
  await expect(phone.top.frameLocator('iframe[src*="transparent_pop"]').getByText('继续？')).toBeVisible();
  await expect(overlay).toBeHidden();
  await reply(phone, '继续？');
  await expect(overlay).toBeVisible();
  const seen = await done;
  // Two waits of 600 ms, sampled every 100 ms, give about twelve values. Without this check an
  // empty list would pass the next one.
  expect(seen.length).toBeGreaterThan(5);
  expect(seen).not.toContain(false);
  await expect(overlay).toBeHidden();
});

test('covered work keeps the words that the page has put on the overlay', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  // The work never ends, so its promise is not returned; otherwise `evaluate` would wait for it
  // forever.
  await page.evaluate(() => {
    core.VekApiUI.loader.show('正在导出...');
    void kit.covered(new Promise(() => {}));
  });
  await expect(page.getByText('正在导出...')).toBeVisible();
});
