/*
 * Checks the server from outside: which host names it answers, who may send patches, how requests
 * wait for the first build, and whether it ends with the process that started it. The first three
 * tests look only at status codes, which `statusOf` fetches under a host name of the test's
 * choice. The last one signs in with a real browser. No server is shared between tests, and each
 * test sees to it that its own is gone at the end.
 */
import { chromium, expect, test } from '@playwright/test';
import { spawn } from 'node:child_process';
import { request } from 'node:http';
import { createBackoffice } from '../backoffice';
import { serve } from './serve';
import { browser } from './testing/browser';
import { signIn } from './testing/login';

/**
 * Connects to `origin` but claims the host `name`, so no name has to be resolved. A patch makes it
 * a POST; without one, `JSON.stringify` gives undefined and no body is sent. The answer's body is
 * discarded with `resume`, as an unread one would hold the connection.
 */
const statusOf = (origin: string, name: string, path: string, patch?: object) =>
  new Promise((done, fail) => {
    const headers = { Host: `${name}:${new URL(origin).port}`, 'Content-Type': 'application/json' };
    request(origin + path, { method: patch ? 'POST' : 'GET', headers }, (answer) => done(answer.resume().statusCode))
      .on('error', fail)
      .end(JSON.stringify(patch));
  });

test('the server answers to its own names, and takes a patch from this machine alone', async () => {
  // `own` has no host name and listens on the loopback address alone; its `onWaiting` ends the
  // answer at once, or `/reload` would stay open. `open` can be reached by other devices under the
  // name desk.test.
  const [own, open] = [
    await serve(createBackoffice(), { onWaiting: (response) => response.end() }),
    await serve(createBackoffice(), { host: 'desk.test' }),
  ];
  const patch = { 'css/header.css': '' };
  expect(own.server.address()).toMatchObject({ address: '127.0.0.1' });
  // In the last row, a URL parser takes `//x` for a host, which leaves `/demo/patch` as the path.
  // The server must recognise this as a patch too.
  for (const [site, name, path, body, status] of [
    [own, '127.0.0.1', '/', undefined, 200],
    [own, 'desk.test', '/', undefined, 403],
    [own, 'localhost', '/reload', undefined, 200],
    [own, 'desk.test', '/reload', undefined, 403],
    [own, 'desk.test', '/demo/patch', patch, 403],
    [own, 'localhost', '/demo/patch', patch, 200],
    [open, 'desk.test', '/', undefined, 200],
    [open, 'other.test', '/demo', undefined, 403],
    [open, 'desk.test', '/demo/patch', patch, 403],
    [open, 'desk.test', '//x/demo/patch', patch, 403],
  ] as const)
    expect(await statusOf(site.origin, name, path, body), `${name}${path}`).toBe(status);
  await Promise.all([own.close(), open.close()]);
});

test('a browser that asks for the phone while it is built gets it then', async () => {
  let finish = () => {};
  // The function given to a Promise runs at once, so `finish` is already the real one when it is
  // called below.
  const built = new Promise<void>((resolve) => (finish = resolve));
  const site = await serve(createBackoffice(), { built });
  const answers: string[] = [];
  const asked = statusOf(site.origin, 'localhost', '/').then((status) => answers.push(`phone ${status}`));
  // Awaited while the request for the phone is still held back. The order in `answers` therefore
  // proves that only the phone waited for the build.
  answers.push(`demo ${await statusOf(site.origin, 'localhost', '/demo')}`);
  finish();
  await asked;
  expect(answers).toEqual(['demo 200', 'phone 200']);
  await site.close();
});

test('whoever ends what ran "npm start" leaves no server behind', async () => {
  test.setTimeout(120_000);
  // Finds a port that is free.
  const free = await serve(createBackoffice());
  await free.close();
  const { port } = new URL(free.origin);
  // A refused connection becomes a value, so that polling can compare it both before the server is
  // up and after it is gone.
  const isServed = () => statusOf(free.origin, 'localhost', '/demo').catch(() => 'nobody');
  // As with npm, there is a shell between this test and the server. The shell doesn't pass signals on.
  const shell = spawn(`"${process.execPath}" --import tsx tools/start.ts --port ${port}; true`, {
    shell: true,
    env: { ...process.env, DIST: test.info().outputDir },
    stdio: 'ignore',
  });
  try {
    await expect.poll(isServed, { timeout: 90_000 }).toBe(200);
  } finally {
    // A process can't catch SIGKILL, so the shell has no chance to end the server. The server has
    // to end by itself.
    shell.kill('SIGKILL');
  }
  await expect.poll(isServed).toBe('nobody');
});

test('a phone on the same network signs in over plain http', async () => {
  const site = await serve(createBackoffice(), { host: 'desk.test' });
  // The name is resolved inside the browser alone. Unlike localhost, desk.test over plain http is
  // no secure context, so the page has to do without the browser features that need one.
  const phone = await chromium.launch({ ...browser(), args: ['--host-resolver-rules=MAP desk.test 127.0.0.1'] });
  const page = await phone.newPage();
  await page.goto(site.origin.replace('localhost', 'desk.test'));
  const home = await signIn(page, 'html/index_my');
  await expect(home.getByText('杭州湖滨路店')).toBeVisible();
  await phone.close();
  await site.close();
});
