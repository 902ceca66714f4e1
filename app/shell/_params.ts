import { VekApiUI } from 'core';

/** Page parameters switch off what is on by default: with false, 0, "0" or an empty text. */
export const isOff = (value: unknown): boolean => [false, 0, '0', ''].includes(value as string);
export const isOn = (value: unknown): boolean => [true, 1, '1'].includes(value as string);

export const isWeb = (address: unknown): address is string => /^https?:\/\//.test(String(address));

/** The page to show: where this package doesn't hold it, the app's own excuse. */
export const pageOrExcuse = (page: string): string =>
  isWeb(page) || VekApiUI.isFileExit(VekApiUI.getChannelFile(VekApiUI.fullAddress(page))) ? page : 'error/error';
