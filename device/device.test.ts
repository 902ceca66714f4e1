/*
 * Runs the simulated phone in a real browser and checks what an app can rely on, from windows and
 * events to files, secrets and messages. One server is started for all tests; it serves tiny
 * pages, and a handler here answers the addresses under /api/ and logs them in received, which is
 * emptied before each test. A test begins with start, which loads the phone and returns the frame
 * of its first page, while inside finds the frames of pages opened later. Code evaluated in such a
 * frame acts as the app through device, code evaluated in the top page acts on the phone itself.
 */
import { expect, test, type Frame, type Page } from '@playwright/test';
import { zipSync, strToU8 } from 'fflate';
import { servePhone, type Site } from './fixture';

// Without animations windows open and close at once, so that no step finds a window that is about to disappear.
test.use({ contextOptions: { reducedMotion: 'reduce' } });

/**
 * Title and heading are both the given name, so either of them tells which page was loaded.
 */
const markup = (title: string) => `<!doctype html>
<html><head><title>${title}</title></head><body><h1>${title}</h1></body></html>`;

let site: Site;
/** The requests to the server except those for files: method, address, content type and body. */
let received: string[] = [];

test.beforeAll(async () => {
  const names = ['root', 'html/list', 'html/detail', 'html/tab'];
  const files = Object.fromEntries(names.map((name) => [`${name}.html`, markup(name)]));
  files['res/config.json'] = '{"version":"2.1"}';
  site = await servePhone(files, (request, response) => {
    const path = request.url!;
    // Other paths are turned down here. Returning true at the end claims the request, although the
    // answer is sent only after the whole body has arrived.
    if (!path.startsWith('/api/')) return false;
    const parts: Buffer[] = [];
    request.on('data', (part) => parts.push(part));
    request.on('end', () => {
      received.push(`${request.method} ${path} ${request.headers['content-type'] ?? ''}\n${Buffer.concat(parts).toString()}`);
      // The request stays open without an answer, so the caller runs into its own time limit.
      if (path.startsWith('/api/never')) return;
      if (path.startsWith('/api/archive')) {
        // 'bytes=1000-' gives 1000 and status 206; without a range it is 0 and status 200. The
        // length announced is what remains from there, so the client can tell that the first
        // attempt was cut short.
        const range = Number(/bytes=(\d+)/.exec(request.headers.range ?? '')?.[1] ?? 0);
        response.writeHead(range ? 206 : 200, { ETag: '"one"', 'Content-Length': archive.length - range });
        // The first download is interrupted half way.
        if (range) response.end(archive.subarray(range));
        else response.write(archive.subarray(0, 1000), () => setTimeout(() => response.destroy(), 100));
        return;
      }
      // The first number in the path becomes the status: /api/403 answers 403, /api/form answers
      // 200.
      response.writeHead(Number(/\d+/.exec(path)?.[0] ?? 200), { 'Content-Type': 'text/plain' }).end('<p>answer</p>');
    });
    return true;
  });
});
test.afterAll(() => site.close());
test.beforeEach(() => void (received = []));

/**
 * The large entry is stored without compression, so the archive has more than 3000 bytes and a
 * break after 1000 really leaves a rest. The handler above may name this constant early because it
 * runs only when a request arrives.
 */
const archive = Buffer.from(
  zipSync({ 'html/new.html': strToU8(markup('patched')), 'large.bin': [new Uint8Array(3000).fill(200), { level: 0 }] }),
);

/**
 * Loading the page again also serves as a restart of the app: memory is lost, while the browser's
 * storage stays. The first window is called root, or test when a query is given.
 */
async function start(top: Page, query = ''): Promise<Frame> {
  await top.goto(`${site.origin}/${query}`);
  await top.evaluate(() => window.phone!.ready);
  return inside(top, query ? 'test' : 'root');
}

/** Waits for the page in a window, or in one of its frames, and returns it. */
async function inside(top: Page, name: string, frame = ''): Promise<Frame> {
  // The empty frame name stands for the window's own page. Of several matches the one that comes
  // last in the document is taken.
  const element = top.locator(`[data-window="${name}"] [data-frame="${frame}"] iframe`).last();
  const found = (await (await element.elementHandle())!.contentFrame())!;
  // A new iframe first holds an empty document that already counts as complete, so device has to
  // be there as well.
  await found.waitForFunction(() => document.readyState === 'complete' && !!window.device);
  return found;
}

const names = (top: Page) => top.evaluate(() => window.phone!.windows.names());

test('windows open over each other, and every way back closes the top one', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    const params = { ids: [1, 2] };
    device.windows.open({ name: 'list', url: 'widget://html/list.html', params });
    // Changed only after the call: the page must get the params as they were when it was opened,
    // without the 3.
    params.ids.push(3);
    device.windows.open({ name: 'detail', url: 'widget://html/detail.html' });
  });
  const list = await inside(top, 'list');
  // An array made by another frame would fail instanceof in this one, so this also proves that the
  // params were built with the page's own classes. On failure the result is false instead of the
  // page.
  expect(await list.evaluate(() => device.page.params.ids instanceof Array && device.page)).toEqual({
    window: 'list',
    frame: '',
    group: '',
    params: { ids: [1, 2] },
  });

  // The name is taken by the window under detail. That window must get the new page and come to
  // the top, and no second list may appear.
  await list.evaluate(() => device.windows.open({ name: 'list', url: 'widget://html/tab.html' }));
  expect(await names(top)).toEqual(['root', 'detail', 'list']);
  await expect(top.frameLocator('[data-window=list] iframe').getByRole('heading')).toHaveText('html/tab');

  await (await inside(top, 'list')).locator('h1').press('Escape');
  expect(await names(top)).toEqual(['root', 'detail']);
  await top.goBack();
  expect(await names(top)).toEqual(['root']);

  await root.evaluate(() => {
    for (const name of ['a', 'b', 'c']) device.windows.open({ name, url: 'widget://html/list.html' });
    // A name that no window has must close nothing. If it closed everything, a would be missing
    // below.
    device.windows.closeAbove('nobody');
    device.windows.closeAbove('a');
  });
  expect(await names(top)).toEqual(['root', 'a']);
  // Closed windows must also have left the document, which the list of names alone would not show.
  await expect(top.locator('.window')).toHaveCount(2);
});

test('a closed page gets no more answers, so it opens nothing over what came after it', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => device.windows.open({ name: 'list', url: 'widget://html/list.html' }));
  await inside(top, 'list');
  await top.evaluate(() => {
    // The closed page's own device is used from the top document, so these steps run on when its
    // frame is gone.
    const page = document.querySelector<HTMLIFrameElement>('[data-window=list] iframe')!.contentWindow as typeof window;
    const openNext = () => page.device.windows.open({ name: 'late', url: 'widget://html/tab.html' });
    // The answer is still on its way when the next line closes the page. If it were delivered all
    // the same, the window late would appear.
    void page.device.files.read('fs://none').then(openNext);
    page.device.windows.close();
  });
  expect(await names(top)).toEqual(['root']);
});

test('a page that answers the back key stays open, and only pages of the top window are asked', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    // root lies under list when the back key comes, so this handler must stay silent.
    device.events.on('keyback', () => device.events.send('asked', 'root'));
    device.events.on('viewdisappear', () => device.events.send('seen', 'root down'));
    device.events.on('viewappear', () => device.events.send('seen', 'root up'));
    device.windows.open({ name: 'list', url: 'widget://html/list.html' });
  });
  const list = await inside(top, 'list');
  await top.evaluate(() => {
    // Listening starts after list has opened, so root's disappearing isn't part of what is
    // expected below.
    const heard = ((window as any).heard = [] as string[]);
    window.phone!.events.on('asked', (who) => heard.push(who));
    window.phone!.events.on('seen', (what) => heard.push(what));
  });
  await list.evaluate(() => device.windows.openFrame({ name: 'content', url: 'widget://html/detail.html', rect: { y: 50 } }));
  const content = await inside(top, 'list', 'content');
  await content.evaluate(() =>
    device.events.on('keyback', () => {
      // The event is sent after the page has closed its window, but in the same turn. It must
      // still arrive, and before root reports that it is visible again.
      device.windows.close();
      device.events.send('asked', 'content');
    }),
  );
  await top.evaluate(() => window.phone!.back());
  await expect.poll(() => top.evaluate(() => (window as any).heard)).toEqual(['content', 'root up']);
  expect(await names(top)).toEqual(['root']);
});

test('frames take the room that is left, move, and close without closing their window', async ({ page: top }) => {
  const root = await start(top);
  const box = async (name: string) => top.locator(`[data-frame=${name}]`).boundingBox();
  await root.evaluate(() => {
    device.windows.openFrame({ name: 'content', url: 'widget://html/detail.html', rect: { x: 5, y: 60 } });
    device.windows.openFrame({ name: 'menu', url: 'widget://html/list.html', rect: { x: -375, w: 375, h: 'auto' } });
    device.windows.setFrame('menu', { rect: { x: 0 } });
  });
  // The screen measures 375 by 812. Without a size the frame takes what its position leaves: 375 -
  // 5 = 370 and 812 - 60 = 752.
  expect(await box('content')).toEqual({ x: 5, y: 60, width: 370, height: 752 });
  // The menu was opened just outside the left edge, at -375. setFrame named only x, so the width
  // stays, and the height 'auto' comes to the full 812.
  expect(await box('menu')).toEqual({ x: 0, y: 0, width: 375, height: 812 });
  const order = () => root.evaluate(() => device.windows.frameNames());
  expect(await order()).toEqual(['content', 'menu']);
  // Without reload an existing frame only comes to the front. The order changes, but the new
  // address is ignored and the heading stays html/detail.
  await root.evaluate(() => device.windows.openFrame({ name: 'content', url: 'widget://html/tab.html' }));
  expect(await order()).toEqual(['menu', 'content']);
  await expect(top.frameLocator('[data-frame=content] iframe').getByRole('heading')).toHaveText('html/detail');
  // Without a name closeFrame means the frame that calls it.
  await (await inside(top, 'root', 'menu')).evaluate(() => device.windows.closeFrame());
  expect(await order()).toEqual(['content']);
  // A pop-up may be opened again while the former one is still fading and then closes itself.
  await (
    await inside(top, 'root', 'content')
  ).evaluate(() => {
    // The old page is replaced by a new frame of the same name and then closes itself. That must
    // not hit its successor, so one content has to remain.
    device.windows.openFrame({ name: 'content', url: 'widget://html/list.html', reload: true });
    device.windows.closeFrame();
  });
  expect(await order()).toEqual(['content']);
  expect(await names(top)).toEqual(['root']);
});

test('a frame group shows one frame and loads the others as asked', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    const frames = ['one', 'two', 'three'].map((name) => ({ name, url: 'widget://html/tab.html', params: { name } }));
    (window as any).shown = [];
    // With the first frame shown, a preload of 1 loads two as well, while three waits until it is
    // chosen.
    device.windows.openGroup({ name: 'tabs', frames, preload: 1, rect: { h: 700 } }, (shown) =>
      (window as any).shown.push(shown),
    );
  });
  await expect(top.locator('[data-frame=two] iframe')).toBeAttached();
  await expect(top.locator('[data-frame=three] iframe')).not.toBeAttached();
  await root.evaluate(() => device.windows.setGroup('tabs', { index: 2 }));
  const three = await inside(top, 'root', 'three');
  expect(await three.evaluate(() => device.page)).toMatchObject({ frame: 'three', group: 'tabs', params: { name: 'three' } });
  await expect(top.locator('[data-frame=one]')).toBeHidden();
  // The jump from 0 to 2 is reported once; two, which was passed over, isn't mentioned.
  expect(await root.evaluate(() => (window as any).shown)).toEqual([
    { index: 0, name: 'one' },
    { index: 2, name: 'three' },
  ]);
});

test('events reach every page as copies, and a page that has closed is left out', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    (window as any).got = [];
    // A copy whose array was made by another frame would fail instanceof and be noted as 'object'.
    // An event without a value is noted as 'undefined'.
    device.events.on('saved', (extra) => (window as any).got.push(extra?.ids instanceof Array ? extra : typeof extra));
    device.windows.open({ name: 'list', url: 'widget://html/list.html' });
  });
  const list = await inside(top, 'list');
  await list.evaluate(() => {
    // Leaves a trace in the store if it ever runs. The page sends both events and closes in one
    // turn, so neither may reach it.
    device.events.on('saved', () => device.store.set('late', 'yes'));
    const extra = { ids: [1] };
    device.events.send('saved', extra);
    // Comes too late for the receiver, which must see [1].
    extra.ids.push(2);
    device.windows.close();
    device.events.send('saved');
  });
  await expect.poll(() => root.evaluate(() => (window as any).got)).toEqual([{ ids: [1] }, 'undefined']);
  expect(await root.evaluate(() => device.store.get('late'))).toBeNull();
});

test('a page that is missing or breaks off says so and leaves the phone usable', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => device.windows.open({ name: 'gone', url: 'widget://html/gone.html' }));
  await expect(top.getByRole('alert')).toContainText('没有找到这个页面');
  await top.getByRole('button', { name: '返回', exact: true }).click();
  expect(await names(top)).toEqual(['root']);

  // The page exists, but its request breaks off. The person must then read another message than
  // for a missing page.
  await top.route('**/html/list.html', (route) => route.abort());
  await root.evaluate(() => device.windows.open({ name: 'lost', url: 'widget://html/list.html' }));
  await expect(top.getByRole('alert')).toContainText('页面打不开');
  await top.getByRole('button', { name: '返回', exact: true }).click();
  expect(await names(top)).toEqual(['root']);
});

test('dialogs show text as text and answer by position', async ({ page: top }) => {
  const root = await start(top);
  const ask = () =>
    root.evaluate(() => device.dialogs.confirm({ title: '更新', text: '<b>1</b>', buttons: ['马上更新', '稍后'] }));
  // The buttons count from 1, and 0 means that the dialog was left without pressing one.
  for (const [press, answer] of [
    ['稍后', 2],
    ['马上更新', 1],
    ['', 0],
  ] as const) {
    // Not awaited here, because the answer comes only after the press below.
    const answered = ask();
    // If the text were taken as HTML, the tags would not be found in it.
    await expect(top.getByRole('alertdialog')).toContainText('<b>1</b>');
    if (press) await top.getByRole('button', { name: press }).click();
    else await top.keyboard.press('Escape');
    expect(await answered).toBe(answer);
  }
  // The button for cancelling always comes last on the screen. The answer is still the button's position in the question.
  const agreed = root.evaluate(() => device.dialogs.confirm({ text: '删除吗?', buttons: ['取消', '确定'] }));
  await expect(top.getByRole('alertdialog').getByRole('button')).toHaveText(['确定', '取消']);
  await top.getByRole('button', { name: '确定' }).click();
  expect(await agreed).toBe(2);
  const chosen = root.evaluate(() => device.dialogs.actionSheet({ buttons: ['拍照', '相册'], destructive: '删除' }));
  await top.getByRole('button', { name: '删除' }).click();
  // The destructive entry counts after the plain ones: two buttons, so it is number 3.
  expect(await chosen).toBe(3);
});

test('an update is downloaded in two attempts, unpacked, and runs from the writable copy after a restart', async ({
  page: top,
}) => {
  let root = await start(top);
  const download = () => root.evaluate(() => device.http.download({ url: '/api/archive', to: 'fs://patch/a.zip' }));
  expect(await download()).toMatchObject({ ok: false });
  // The server cuts off every download that starts at 0, so this one can succeed only by asking
  // for the rest with a range.
  expect(await download()).toEqual({ ok: true, path: 'fs://patch/a.zip' });
  // The steps run in this order and build on each other: unzip fills the folder, copy adds
  // root.html to it, and the last three look at the result. Writing to the packaged folder in
  // between must fail.
  expect(
    await root.evaluate(async () => [
      await device.files.unzip('fs://patch/a.zip', 'fs://widget'),
      await device.files.copy('widget://root.html', 'fs://widget/root.html'),
      await device.files.write('widget://root.html', 'no'),
      device.files.kind('fs://widget/html'),
      device.files.list('fs://widget')!.sort(),
      await device.files.size('fs://widget/large.bin'),
    ]),
  ).toEqual([
    { ok: true },
    { ok: true },
    { ok: false, error: expect.any(String) },
    'folder',
    ['fs://widget/html', 'fs://widget/large.bin', 'fs://widget/root.html'],
    { ok: true, bytes: 3000 },
  ]);

  // After the restart readNow has to find the unpacked file without waiting for it.
  root = await start(top);
  expect(await root.evaluate(() => device.files.readNow('fs://widget/html/new.html'))).toContain('patched');
  // The query must not be taken for a part of the file name, and params must arrive beside it.
  await root.evaluate(() => device.windows.open({ name: 'new', url: 'fs://widget/html/new.html?x=1', params: { from: 'copy' } }));
  const patched = await inside(top, 'new');
  expect(await patched.evaluate(() => [document.title, device.page.params.from])).toEqual(['patched', 'copy']);

  // Removing a folder takes along everything below it, so only patch with its archive is left.
  await root.evaluate(() => device.files.remove('fs://widget'));
  expect(await root.evaluate(() => [device.files.kind('fs://widget/html/new.html'), device.files.list('fs://')])).toEqual([
    'none',
    ['fs://patch'],
  ]);
});

test('an archive whose entry would leave the folder is refused whole', async ({ page: top }) => {
  const root = await start(top);
  // The good entry comes first, so an unpacker that writes as it goes would leave it behind. The
  // bytes travel as plain numbers and are put together again in the page.
  const bytes = [...zipSync({ 'good.txt': strToU8('good'), '../evil.txt': strToU8('evil') })];
  expect(
    await root.evaluate(async (content) => {
      await device.files.write('fs://a.zip', new Blob([new Uint8Array(content)]));
      const { ok } = await device.files.unzip('fs://a.zip', 'fs://in/here');
      return [ok, device.files.list('fs://')];
    }, bytes),
  ).toEqual([false, ['fs://a.zip']]);
});

test('requests carry forms, JSON and files, and tell apart how they fail', async ({ page: top }) => {
  const root = await start(top);
  const answers = await root.evaluate(async () => {
    await device.files.write('fs://a.txt', '你好');
    // The requests run at the same time, but the answers keep the order of this list. The entries
    // in received come in order of arrival, so they are looked up by content.
    const all = await Promise.all([
      device.http.request({ url: '/api/form', method: 'post', values: { name: '李 雷', ids: [1, 2] } }),
      device.http.request({ url: '/api/json', method: 'post', body: '{"a":1}', contentType: 'application/json' }),
      device.http.request({ url: '/api/upload', method: 'post', values: { type: 0 }, files: { file: 'fs://a.txt' } }),
      device.http.request({ url: '/api/500' }),
      device.http.request({ url: '/api/403' }),
      device.http.request({ url: '/api/never', timeout: 200 }),
      device.http.request({ url: 'http://localhost:1/' }),
      device.http.request({ url: '/api/upload', method: 'post', files: { file: 'fs://none' } }),
    ]);
    return all.map((one) => (one.ok ? one.status : [one.code, one.status]));
  });
  // Code 1 is the time limit, 2 comes with the 403, and 3 is a file that doesn't exist. 0 covers
  // both the 500 and a server that can't be reached; only the status tells these two apart.
  expect(answers).toEqual([200, 200, 200, [0, 500], [2, 403], [1, undefined], [0, undefined], [3, undefined]]);
  // An array goes into a form as JSON: [1,2] becomes %5B1%2C2%5D.
  expect(received).toContain('POST /api/form application/x-www-form-urlencoded\nname=%E6%9D%8E+%E9%9B%B7&ids=%5B1%2C2%5D');
  expect(received).toContain('POST /api/json application/json\n{"a":1}');
  // The pattern [^]* also runs over line breaks, so it follows the parts of the body in their
  // order.
  expect(received.find((one) => one.includes('/api/upload'))).toMatch(
    /multipart[^]*name="type"[^]*0[^]*filename="a.txt"[^]*你好/,
  );
});

test('secrets survive a restart and lie encrypted under a key that no script can read', async ({ page: top }) => {
  let root = await start(top);
  await root.evaluate(() => device.secrets.set('100', 'password-1'));
  // After loading anew the secret must come from the database and not from memory.
  root = await start(top);
  expect(await root.evaluate(() => device.secrets.get('100'))).toBe('password-1');
  const lies = await top.evaluate(async () => {
    // Opens the database past the phone's own functions, to see what really lies there.
    const database = await new Promise<IDBDatabase>((resolve) => {
      const request = indexedDB.open('phone-base');
      request.onsuccess = () => resolve(request.result);
    });
    const read = (shelf: string) =>
      new Promise<any>((resolve) => {
        const request = database.transaction(shelf).objectStore(shelf).getAll();
        request.onsuccess = () => resolve(request.result[0]);
      });
    const [sealed, key] = [await read('secrets'), await read('keys')];
    return { text: new TextDecoder().decode(sealed.text), extractable: key.extractable, store: JSON.stringify(localStorage) };
  });
  expect(lies.extractable).toBe(false);
  // A password stored as it is would show up once the bytes are decoded as text. The local storage
  // is searched as well.
  expect(lies.text + lies.store).not.toContain('password');
  await root.evaluate(() => device.secrets.remove('100'));
  expect(await root.evaluate(() => device.secrets.get('100'))).toBeNull();
});

test('a full store keeps the text until the app closes, and says so once', async ({ page: top }) => {
  const root = await start(top);
  expect(
    await root.evaluate(() => {
      device.store.set('bill', 'old');
      // Six million characters are more than browsers let local storage hold.
      const large = 'x'.repeat(6_000_000);
      // set answers false, yet get returns the large text. The short text after it still fits.
      return [device.store.set('bill', large), device.store.get('bill') === large, device.store.set('user', '李雷')];
    }),
  ).toEqual([false, true, true]);
  await expect(top.getByRole('status')).toContainText('存储空间已满');
  const again = await start(top);
  // bill must be null and not 'old': an outdated text may not come back after a newer one could
  // not be stored.
  expect(await again.evaluate(() => [device.store.get('bill'), device.store.get('user')])).toEqual([null, '李雷']);
});

test('a second tab offers to take over, and the first keeps its pages', async ({ page: first, context }) => {
  const root = await start(first);
  await root.evaluate(() => {
    device.store.set('bill', '7');
    device.windows.open({ name: 'list', url: 'widget://html/list.html' });
  });
  // A page in the same context shares storage and locks with the first, as a second tab does.
  const second = await context.newPage();
  await second.goto(site.origin);
  await expect(second.getByRole('alertdialog')).toContainText('另一个标签页');
  // While the question is open, no page of the app may run here.
  await expect(second.locator('iframe')).toHaveCount(0);
  await second.getByRole('button', { name: '在这里继续' }).click();
  expect(await (await inside(second, 'root')).evaluate(() => device.store.get('bill'))).toBe('7');
  // The first tab got its own offer when the second took over. Now the roles change again, and its
  // windows must still be there.
  await first.getByRole('button', { name: '在这里继续' }).click();
  await expect(second.getByRole('alertdialog')).toBeVisible();
  expect(await names(first)).toEqual(['root', 'list']);
});

test('what a browser cannot do is chosen by the person, and refusing is no success', async ({ page: top }) => {
  // The query opens a single page with params given as JSON.
  const root = await start(top, '?page=html/list&params={"id":5}');
  expect(await root.evaluate(() => [device.page.params.id, device.permissions.check(['camera'])[0].granted])).toEqual([5, true]);

  // Stays pending until a code has been typed and confirmed below.
  const scan = root.evaluate(() => device.scanner.scan());
  await top.getByLabel('条码内容').fill('6901234567892');
  await top.getByRole('button', { name: '读取' }).click();
  expect(await scan).toEqual({ ok: true, code: '6901234567892', type: 'bar' });

  const sms = root.evaluate(() => device.phone.sms({ numbers: ['13800138000'], text: '您好' }));
  await top.getByRole('button', { name: '没有发送' }).click();
  // Nobody but the person knows whether the message was sent, so their answer decides the outcome.
  expect(await sms).toMatchObject({ ok: false, cancelled: true });

  const pick = root.evaluate(async () => {
    const picked = await device.media.pick({ from: 'album', type: 'picture', count: 2, size: 400 });
    if (!picked.ok) return picked;
    const picture = new Image();
    picture.src = device.files.address(picked.items[0].path);
    await picture.decode();
    return [picked.items.length, Math.max(picture.naturalWidth, picture.naturalHeight)];
  });
  await top.getByRole('button', { name: '照片 1' }).click();
  await top.getByRole('button', { name: '照片 2' }).click();
  // Two pictures are allowed, so the third press must change nothing and the button still reads
  // 2/2.
  await top.getByRole('button', { name: '照片 3' }).click();
  await top.getByRole('button', { name: '完成 (2/2)' }).click();
  // The longer side of the picture must come out at the 400 that was asked for.
  expect(await pick).toEqual([2, 400]);
});

test('a message is heard by the app in front, and waits as a notification otherwise', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    (window as any).heard = [];
    // Notes a label with the extra of a message, or with the value itself where there is no extra.
    // resume brings neither, hence undefined.
    const heard = (what: string) => (value: any) => (window as any).heard.push([what, value?.extra ?? value]);
    device.push.onMessage(heard('message'));
    device.events.on('noticeclicked', heard('clicked'));
    device.events.on('appintent', ({ params }) => heard('opened')(params.push));
    device.events.on('resume', heard('resume'));
  });
  const message = (ref_id: number) =>
    top.evaluate((id) => window.phone!.simulated.message({ title: '任务', text: `第${id}条`, extra: { ref_id: id } }), ref_id);
  await message(1);
  await top.evaluate(() => window.phone!.pause());
  await message(2);
  // The second message came while the app was paused, so it waits as a banner. Pressing it wakes
  // the app first: resume has to come before the intent.
  await top.locator('#banners').getByRole('button', { name: '第2条' }).click();
  await expect
    .poll(() => root.evaluate(() => (window as any).heard))
    .toEqual([
      ['message', { ref_id: 1 }],
      ['resume', undefined],
      ['opened', { ref_id: 2 }],
    ]);
  await root.evaluate(() => void device.notifications.post({ title: '通知', text: '自己的', extra: { ref_id: 3 } }));
  await top.locator('#banners').getByRole('button', { name: '自己的' }).click();
  // Leaves out the three entries from before. A notification posted by the app itself is reported
  // as a click and not as an intent.
  await expect.poll(() => root.evaluate(() => (window as any).heard.slice(3))).toEqual([['clicked', { ref_id: 3 }]]);
});

test('the end of the scroll and a pull at the top are told to their page', async ({ page: top }) => {
  const root = await start(top);
  await root.evaluate(() => {
    document.body.style.height = '3000px';
    (window as any).told = [];
    device.events.on('scrolltobottom', () => (window as any).told.push('end'), { distance: 50 });
    device.events.onPullToRefresh(() => (window as any).told.push('pull'));
    scrollTo(0, 1000);
  });
  // Gives the browser time to report the first scroll by itself; two scrolls in quick succession
  // could melt into one event.
  await root.waitForTimeout(50);
  // Stops 40 pixels before the end, which lies within the distance of 50.
  await root.evaluate(() => scrollTo(0, document.documentElement.scrollHeight - innerHeight - 40));
  await expect.poll(() => root.evaluate(() => (window as any).told)).toEqual(['end']);
  await root.evaluate(() => scrollTo(0, 0));
  await top.mouse.move(180, 100);
  await top.mouse.down();
  // 80 pixels down only show the hint. Pulling 120 further and letting go starts the refresh.
  await top.mouse.move(180, 180, { steps: 4 });
  await expect(top.getByText('下拉刷新')).toBeVisible();
  await top.mouse.move(180, 300, { steps: 4 });
  await top.mouse.up();
  await expect(top.getByText('正在刷新')).toBeVisible();
  expect(await root.evaluate(() => (window as any).told)).toEqual(['end', 'pull']);
  // The notice stays until the page says that it is done.
  await root.evaluate(() => device.events.refreshed());
  await expect(top.getByText('正在刷新')).toBeHidden();
});
