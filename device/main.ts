/*
 * Starts the phone in the top page and publishes it as `window.phone`. The address decides what
 * opens: without `page` the whole app starts, otherwise one page or none. `start` draws the phone,
 * waits for the packaged and written files, and only then opens anything; its promise is
 * `phone.ready`. The rest of the module connects keys, history and the developer's server, and
 * `phone` mostly passes calls on to the other modules.
 */
import './device.css';
import { goBack, holdHistory, onEscape } from './windows/back';
import { connect } from './app/connect';
import { $, drawn, h } from './screen/dom';
import { listen, raise, send } from './windows/events';
import { closeApp, goHome, openApp, startApp } from './screen/foreground';
import type { Phone } from './harness';
import { drawPhone } from './screen/home';
import { watchNetwork } from './network/quality';
import { loadPackage } from './files/packaged';
import { fillPanel } from './desk/panel';
import { setSafeArea, startClock } from './screen/screen';
import { secrets } from './storage/secrets';
import { hold } from './services/codes';
import { setWhereabouts } from './services/location';
import { grant, grantAll } from './services/permissions';
import { receive, resumePush } from './services/push';
import { store } from './storage/store';
import { beTheOnlyTab } from './desk/tabs';
import { closeAbove, closeWindow, onEmpty, openWindow, openWindows, topWindow } from './windows/windows';
import { loadWritten } from './files/writable';

const query = new URLSearchParams(location.search);
/** The page that a developer or test opens alone. Empty for a phone that waits for `phone.open`; null for the whole app. */
const alone = query.get('page');

async function start(): Promise<void> {
  drawPhone();
  watchNetwork();
  // Both file lists must be in memory before a page opens, as files are then looked up without
  // waiting. Only the result of `loadPackage` counts here; `loadWritten` handles its own failure.
  const [found] = await Promise.all([loadPackage(), loadWritten(), alone === null ? beTheOnlyTab() : undefined]);
  if (!found) {
    $('#windows').append(
      h(
        'div',
        { className: 'failed', role: 'alert' },
        h('h1', {}, '没有找到应用'),
        h('p', {}, '请检查网址中的版本，或重新启动服务。'),
      ),
    );
  } else if (alone !== null) {
    // Comes before the window opens, so that the page finds its permissions granted from its first
    // script on.
    grantAll();
    const title = query.get('title');
    const params = JSON.parse(query.get('params') ?? '{}');
    const url = `widget://${alone}.html`;
    const shown = title === null ? { url, params } : { url: 'widget://base.html', params: { title, content: url, ...params } };
    if (alone) openWindow({ name: 'test', transition: 'none', ...shown });
  } else {
    startApp();
    resumePush();
  }
}

// `start` runs up to its first await before `phone` is assigned. What follows that await runs
// after this module's remaining lines, so the handlers below are in place before the first window
// opens.
window.phone = {
  ready: start(),
  open: openWindow,
  windows: {
    // Without a name the top window is closed.
    close: (name = topWindow()?.name ?? '') => closeWindow(name),
    closeAbove,
    names: () => openWindows().map(({ name }) => name),
  },
  store,
  secrets,
  events: { send, on: (name, listener) => listen(name, null, listener), raise: (name, extra) => raise(name, null, extra) },
  back: goBack,
  pause: goHome,
  resume: openApp,
  simulated: {
    permissions: grant,
    position: (at) => setWhereabouts(at ?? 'none'),
    safeArea: setSafeArea,
    code: hold,
    message: (message) => receive({ ...message, extra: (message.extra ?? {}) as Record<string, unknown> }),
  },
  connect,
} satisfies Phone;

onEmpty(closeApp);
holdHistory();
addEventListener('keydown', onEscape);

// `drawn` is checked once, after the start; a later change starts neither the clock nor the panel.
void window.phone.ready.then(() => {
  if (!drawn.matches) return;
  startClock();
  void fillPanel();
});

// The developer's server reports when it has built the app again. Browsers that run tests don't listen.
if (!navigator.webdriver) {
  // `onopen` is set only after an error. Set from the beginning, it would reload the page on its
  // first connection, and so on without end.
  const builds = new EventSource('/reload');
  builds.onmessage = () => location.reload();
  // After an interruption the server has been restarted, with other services or records.
  builds.onerror = () => (builds.onopen = () => location.reload());
}
