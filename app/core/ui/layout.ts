import { registry } from '../runtime/page';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { addDebugButton } from './debug';
import { answerCalls, thisPage } from './events';
import { bindInput, bindPanels } from './inputs';
import { loader } from './loader';
import { state } from './state';

interface LayoutOptions {
  /** Called each time the last of the page's requests has ended. */
  onAllTaskDoned?: () => void;
  /** Also leaves room for the status bar in a frame, as in a window. */
  initHead?: boolean;
  initStatusBarStyle?: boolean;
  statusBarStyle?: 'light' | 'dark';
  statusBarColor?: string;
  bindInput?: boolean;
  bindInputSlide?: boolean;
  debug?: boolean;
  showHistory?: boolean;
}

let current: LayoutOptions = {};
let isSetUp = false;

function onRequestsDone(): void {
  loader.hide(100);
  current.onAllTaskDoned?.();
  setTimeout(() => globalThis.device?.events.refreshed(), 1000);
}

function fitToPhone(options: LayoutOptions): void {
  const { wName, fName } = thisPage();
  if (!wName.includes('fs://widget/')) {
    const frame = fName.replaceAll('.html', '').replace(/widget:\/\/\w+\//g, '');
    document.title = fName ? `${wName}_${frame}` : wName;
  }
  if (fName && !options.initHead) return;
  document.documentElement.classList.add(device.facts.system);
  if (options.initStatusBarStyle === false) return;
  const { statusBarStyle: style = 'light', statusBarColor: color = 'rgba(0,0,0,0)' } = options;
  device.screen.setStatusBar({ style, color });
}

/** Every page calls this once from its `ready`. It connects the page to its requests, the phone and other pages. */
export function initLayout(given?: LayoutOptions | string): void {
  const options: LayoutOptions = Vek.getJson(given);
  state.hideLoadMore = true;
  current = options;
  if (!isSetUp) VekApi.on('AllTaskDoned', onRequestsDone);
  isSetUp = true;
  // Called after a double tap on the window's title. A page that scrolls only a part of itself has defined its own
  // function before.
  registry.onSrcollTopCall ??= () => window.scrollTo({ top: 0, behavior: 'smooth' });
  if (globalThis.device) {
    answerCalls();
    fitToPhone(options);
  }
  if (options.bindInput !== false) {
    bindInput('.input-con .ipt');
    if (options.bindInputSlide !== false) bindPanels();
  }
  if (options.debug !== false && options.showHistory !== false) addDebugButton();
}
