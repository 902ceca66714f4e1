import { VekApiUI } from 'core';

/** Whether a page parameter switches something off that is on by default: false, 0, "0" or an empty text. */
export const isOff = (value: unknown): boolean => [false, 0, '0', ''].includes(value as string);
export const isOn = (value: unknown): boolean => [true, 1, '1'].includes(value as string);

export const isWeb = (address: unknown): address is string => /^https?:\/\//i.test(String(address));

/** The page to show. If this package doesn't contain it, the app's page that says so. */
export const pageOrExcuse = (page: string): string =>
  isWeb(page) || VekApiUI.isFileExit(VekApiUI.getChannelFile(VekApiUI.fullAddress(page))) ? page : 'error/error';
