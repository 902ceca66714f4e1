import type { RequestTask } from './transport';
import type { AppConfig, ServerRecord } from './types';
import { Vek } from './Vek';

/**
 * The request object before its topics are added. The topics read the page's user and data from here, so that all of
 * `VekApi` uses the same ones.
 */
export const api = {
  ...Vek,
  /** The page's requests that have not ended, the newest of them, and whether a new one is sent at once. */
  requestTask: [] as RequestTask[],
  requesting: null as RequestTask | null,
  autoRequest: true,
  /** Settings that a page sets in place of the edition's own. */
  customSettings: undefined as AppConfig | undefined,
  /**
   * Set by the cashier's pages: how the clerks are chosen who are credited with a sale. "0" for the whole bill, "1" one
   * for each line, "2" several for each line.
   */
  _5066_: undefined as string | undefined,
  /** The store that was chosen as the seller of the page's bill, and whether the cashier must choose one. */
  _d_saleDepot: undefined as ServerRecord | undefined,
  _d_mustchooseSaleDepot: false,
  /** Set by `getYearsRange`: how many years of member data the store has, and the first and the last as "2021,2024". */
  _year_range: undefined as number | undefined,
  _year_range_str: undefined as string | undefined,
};
