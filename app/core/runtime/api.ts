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
   * The store's setting 5066, once a page of the cashier has read it: which clerks a sale is credited to. "0": those of
   * the whole bill. "1": each line has its own clerk. "2": each line has several clerks, who share it by percentages.
   */
  _5066_: undefined as string | undefined,
  /** The store that was chosen as the seller of the page's bill, and whether the cashier must choose one. */
  _d_saleDepot: undefined as ServerRecord | undefined,
  _d_mustchooseSaleDepot: false,
  /** Set by `getYearsRange`: how many years of member data the store has, and the first and the last as "2021,2024". */
  _year_range: undefined as number | undefined,
  _year_range_str: undefined as string | undefined,
};
