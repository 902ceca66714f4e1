import { api } from './api';
import { answer } from './callbacks';
import { extend, getJson } from './records';
import type { AppConfig, Edition } from './types';
import { isNullOrEmpty, isObject } from './values';

interface PhotoBrowserSettings {
  /** Whether `waterMaskStr` is drawn over the picture. */
  waterMask: boolean;
  waterMaskStr: string;
  showShare: boolean;
  showSave: boolean;
}

declare global {
  /** The edition's default settings, from its settings file. */
  // eslint-disable-next-line no-var
  var getCustomSettings: (() => Partial<AppConfig>) | undefined;
  /** The settings for the enlarged view of pictures; a page may define its own. */
  // eslint-disable-next-line no-var
  var getCustomPhotoBrowserSettings: (() => PhotoBrowserSettings) | undefined;
}

/** Older names of editions that packages still use. */
const editionNames: Record<string, Edition> = { ozk001: 'vuq', corvale: 'tkw', demo: 'wum' };

/** The edition's settings, which override the packaged configuration. */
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

/**
 * The app's configuration as a copy for the caller; empty when it can't be read. `custom` false leaves out the
 * edition's settings.
 */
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
