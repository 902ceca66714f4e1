import type { AppConfig } from './types';
import { Vek } from './Vek';

/**
 * The request object before its topics are added. They read the page's user and data from it, so that `VekApi` and its
 * topics speak of the same ones.
 */
export const api = {
  ...Vek,
  /** Set by a page, this takes the place of the edition's settings. */
  customSettings: undefined as Partial<AppConfig> | undefined,
};
