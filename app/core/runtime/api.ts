import type { AppConfig, ServerRecord } from './types';
import { Vek } from './Vek';

/**
 * The request object before its topics are added. They read the page's user and data from it, so that `VekApi` and its
 * topics speak of the same ones.
 */
export const api = {
  ...Vek,
  /** Set by a page, this takes the place of the edition's settings. */
  customSettings: undefined as Partial<AppConfig> | undefined,
  /** Set by the cashier's pages: whom a sale is credited to. "0" per bill, "1" one clerk a line, "2" several. */
  _5066_: undefined as string | undefined,
  /** The store that was chosen as the seller of the page's bill, and whether one has to be. */
  _d_saleDepot: undefined as ServerRecord | undefined,
  _d_mustchooseSaleDepot: false,
};
