import $ from 'jquery';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { thisPage } from './events';
import { setTouchMove } from './widgets/scroll';
import { openWindow } from './windows';

export function debugMode(): string {
  return String(VekApi.appConfig().debug ?? '').trim();
}

const look = {
  position: 'fixed', zIndex: 99999, right: 0, bottom: '1rem', width: '5rem', height: '5rem', borderRadius: '50%',
  color: '#fff', background: 'rgb(0 128 0 / 50%)',
};

/** In test packages, content pages have a button that shows the requests of their window. */
export function addDebugButton(): void {
  const { wName, fName } = thisPage();
  const isToolPage = /\/UI|\/base(_\w+)?\.html/.test(location.pathname);
  if (!['1', '3', 'true'].includes(debugMode()) || !fName || isToolPage || document.getElementById('_debug')) return;
  const button = $('<button id="_debug" type="button">Debug</button>').css(look).appendTo(document.body);
  setTouchMove(button);
  button.on('click', () => {
    const windows = Vek.getVal(VekApi.invokeHistory(), 'winItems');
    const history = Vek.getVal(windows, wName) || {};
    openWindow('base', 'debugwin', { title: 'API请求历史', content: 'html/UI/invoke_history', invoke_history: history });
    return false;
  });
}
