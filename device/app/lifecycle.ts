import type { App } from '../contract';
import { closeApp, restartApp } from '../screen/foreground';
import { dropCache } from '../files/writable';

export const app: App = {
  close: closeApp,
  restart: restartApp,
  clearCache: (days) => dropCache(Date.now() - days * 86_400_000),
  // There is nothing to do, because the browser's own tools can inspect every page.
  setRemoteDebugging: () => undefined,
};
