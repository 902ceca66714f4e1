import { api } from './api';
import { answer } from './callbacks';
import { extend, getJson } from './records';
import type { AppConfig, Edition } from './types';
import { isNullOrEmpty, isObject } from './values';

interface PhotoBrowserSettings {
  /** Draws `waterMaskStr` over the picture. */
  waterMask: boolean;
  waterMaskStr: string;
  showShare: boolean;
  showSave: boolean;
}

declare global {
  /** The edition's defaults, from the settings file. */
  // eslint-disable-next-line no-var
  var getCustomSettings: (() => Partial<AppConfig>) | undefined;
  /** How the enlarged view of pictures looks; a page may set its own. */
  // eslint-disable-next-line no-var
  var getCustomPhotoBrowserSettings: (() => PhotoBrowserSettings) | undefined;
}

/** Editions that packages know under an older name. */
const editionNames: Record<string, Edition> = { ozk001: 'vuq', corvale: 'tkw', demo: 'wum' };

/** What the edition sets or overrides in the packaged configuration. */
export function getCustomSettings(packaged: AppConfig): AppConfig {
  const settings: AppConfig = { ...globalThis.getCustomSettings?.(), _channel: packaged.channel };
  if (!isNullOrEmpty(packaged.checkUserDevice)) settings.checkUserDevice = packaged.checkUserDevice;
  settings.channel = editionNames[packaged.channel ?? ''] ?? packaged.channel;
  if (settings.channel === 'vuq') {
    if (isNullOrEmpty(settings.checkUserDevice)) settings.checkUserDevice = '1';
    if (String(packaged.debug) === '1') settings.checkUserDevice = '0';
  }
  if (settings.channel === 'tkw') Object.assign(settings, { setStatusBarStyle: false, timeout: 0 });
  return settings;
}

/** The app's configuration, the caller's own copy; empty when it can't be read. False leaves the edition's settings out. */
export function appConfig(call?: ((config: AppConfig) => unknown) | null, custom?: boolean): AppConfig {
  const text = globalThis.device?.files.readNow('widget://res/config.json');
  const config: AppConfig = getJson(text);
  if (text && custom !== false) {
    try {
      extend(config, isObject(api.customSettings) ? api.customSettings : getCustomSettings(config));
    } catch (error) {
      console.error(error);
    }
  }
  answer(call, config);
  return config;
}
