import { expect, reply, test } from '../../tools/testing';

test('work covers the page until it ends, whatever it waits for, but not while it asks something', async ({ phone }) => {
  phone.answer('trial.Ask', () => ({}));
  const page = await phone.open('html/trial/kit');
  const overlay = page.getByRole('status');
  const done = page.evaluate(async () => {
    const wait = () => new Promise((resolve) => setTimeout(resolve, 600));
    // One request ends right before the covered work, another one during it.
    await kit.request('trial.Ask');
    await kit.covered(
      wait()
        .then(() => kit.request('trial.Ask'))
        .then(wait)
        .then(() => core.VekApiUI.confirmPop('继续？'))
        .then(wait),
    );
  });
  const seen: boolean[] = [];
  for (let looks = 0; looks < 5; looks++) {
    await page.waitForTimeout(180);
    seen.push(await overlay.isVisible());
  }
  expect(seen).not.toContain(false);
  await expect(phone.top.frameLocator('iframe[src*="transparent_pop"]').getByText('继续？')).toBeVisible();
  await expect(overlay).toBeHidden();
  await reply(phone, '继续？');
  await expect(overlay).toBeVisible();
  await done;
  await expect(overlay).toBeHidden();
});
