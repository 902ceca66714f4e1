import type { RequestTask } from './transport';
import type { AppConfig, ServerRecord } from './types';
import { Vek } from './Vek';

/**
 * The request object before its topics are added. They read the page's user and data from it, so that `VekApi` and its
 * topics speak of the same ones.
 */
export const api = {
  ...Vek,
  /** The page's requests that have not ended, the newest of them, and whether a new one is sent at once. */
  requestTask: [] as RequestTask[],
  requesting: null as RequestTask | null,
  autoRequest: true,
  /** A page may put settings here; they take the place of the edition's in its configuration. */
  customSettings: undefined as AppConfig | undefined,
  /** Set by the cashier's pages: whom a sale is credited to. "0" per bill, "1" one clerk a line, "2" several. */
  _5066_: undefined as string | undefined,
  /** The store that was chosen as the seller of the page's bill, and whether one has to be. */
  _d_saleDepot: undefined as ServerRecord | undefined,
  _d_mustchooseSaleDepot: false,
  /** Set by `getYearsRange`: how many years of member data the store has, and the first and the last as "2021,2024". */
  _year_range: undefined as number | undefined,
  _year_range_str: undefined as string | undefined,
};
