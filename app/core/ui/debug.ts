import $ from 'jquery';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { thisPage } from './events';
import { setTouchMove } from './widgets/scroll';
import { openWindow } from './windows';

export function debugMode(): string {
  return String(VekApi.appConfig().debug ?? '').trim();
}

/** In test packages, adds a button to content pages that shows the requests of their window. */
export function addDebugButton(): void {
  const { wName, fName } = thisPage();
  const isToolPage = /\/UI|\/base(_\w+)?\.html/.test(location.pathname);
  if (!fName || isToolPage || !['1', '3', 'true'].includes(debugMode()) || document.getElementById('_debug')) return;
  const button = $('<button id="_debug" class="debug-button" type="button">Debug</button>').appendTo(document.body);
  setTouchMove(button);
  button.on('click', () => {
    const windows = Vek.getVal(VekApi.invokeHistory(), 'winItems');
    const history = Vek.getVal(windows, wName) || {};
    openWindow('base', 'debugwin', { title: 'API请求历史', content: 'html/UI/invoke_history', invoke_history: history });
    return false;
  });
}
