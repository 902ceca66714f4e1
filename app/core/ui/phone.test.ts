/*
 * Checks the upload of crash logs and the measuring of phone calls against a simulated device. In
 * the first test a route plays the update server and answers with the current value of `status`,
 * while the files left on the device show what the app made of the answer. In the second the test
 * sends the call states itself and collects what the callbacks report.
 */
import { expect, test } from '@playwright/test';
import { openAlone, serveCore } from './fixture';

test('the newest crash log goes to the update server, and is kept until the server has it', async ({ page: top }) => {
  const site = await serveCore(
    { 'html/page': {} },
    { update_url: '/update', signKey: 'geheim', maps: { bd_apikey: 'geheim' }, version: '6.2' },
  );
  const page = await openAlone(top, site, 'html/page');
  const sent: string[] = [];
  // Read anew for each request, so an assignment further down changes the later answers. With 0
  // the log stays as it is; with 1 it counts as received.
  let status = 0;
  await top.route('**/update/ajax.php*', async (route) => {
    sent.push(new URLSearchParams(route.request().postData()!).get('log')!);
    await route.fulfill({ json: { status, data: null } });
  });
  const upload = (system: string) =>
    page.evaluate(async (name) => {
      Object.assign(device.facts, { system: name });
      core.VekApiUI.uploadAppLog();
    }, system);
  await page.evaluate(async () => {
    // Hour 10 is newer than hour 9, although it sorts before it as text. The last two names are no
    // dated logs and must stay untouched.
    for (const name of ['2024-03-05-10.log', '2024-03-05-9.log', '.log', 'note.txt'])
      await device.files.write(`fs://log/crash/${name}`, `${name} {"password":"geheim"}`);
  });

  await upload('ios');
  await upload('android');
  // Two uploads were started but one log was sent: on "ios" nothing goes out.
  await expect.poll(() => sent.length).toBe(1);
  status = 1;
  await upload('android');
  const left = () =>
    page.evaluate(() =>
      device.files
        .list('fs://log/crash/')!
        .map((path) => path.split('/').pop())
        .sort(),
    );
  // The received log has been renamed to `.txt`, so it isn't picked again. Waiting for this
  // matters, because the next upload chooses among the `.log` files.
  await expect.poll(left).toEqual(['.log', '2024-03-05-10.txt', '2024-03-05-9.log', 'note.txt']);
  await upload('android');
  await expect.poll(() => sent.length).toBe(3);
  expect(sent.map((log) => /2024\S+/.exec(log)?.[0])).toEqual(['2024-03-05-10.log', '2024-03-05-10.log', '2024-03-05-9.log']);
  expect(sent[0]).toContain('"version":"6.2"');
  // The same word was put into the sign key, the map key and the text of the logs, so one check
  // covers all three.
  expect(sent.join()).not.toContain('geheim');
  site.close();
});

test('a call reports its length, and not that of another', async ({ page: top }) => {
  const site = await serveCore({ 'html/page': {} });
  const page = await openAlone(top, site, 'html/page');
  const lengths = await page.evaluate(async () => {
    const listeners = new Set<(state: any) => void>();
    device.phone.call = async () => ({ ok: true });
    device.phone.onCall = (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    };
    // Goes through a copy of the set, since a listener removes itself while it is being called.
    const tell = (...states: string[]) => states.forEach((state) => [...listeners].forEach((listener) => listener(state)));
    const told: string[] = [];
    const call = (name: string) => void core.VekApiUI.openPhone(name, (length) => told.push(`${name} ${length >= 20}`));
    call('never made');
    call('made');
    // The second `openPhone` has made the first give up. For "made", the first "ended" has no
    // start yet, "ringing" marks an incoming call whose "active" and "ended" don't count, and only
    // the last "active" sets the start. After 25 ms "ended" reports the length; the states after
    // it find no listener.
    tell('ended', 'ringing', 'active', 'ended', 'active');
    await new Promise((resolve) => setTimeout(resolve, 25));
    tell('ended', 'active', 'ended');

    const untaken = core.VekApiUI.openPhone('not taken', () => told.push('the call of another page'));
    // Acts as another page that dials later. The time is greater than that of the waiting call,
    // which therefore ends with undefined and without its callback.
    device.events.send('__dialling__', { data: Date.now() + 1 });
    await untaken;
    tell('active', 'ended');
    return told;
  });
  expect(lengths).toEqual(['made true']);
  site.close();
});
