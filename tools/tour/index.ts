import type editions from '../../app/res/editions.json';
import type { Backoffice } from '../../backoffice';

export type Records = Backoffice['db'];
type Params = Record<string, unknown>;

/** How the tour opens a page. Most pages need only their title. */
export interface Opening {
  /** A name for the opening, if the page has several. */
  name?: string;
  /** The login code of a demo user, or null for no user. Default: "clerk". */
  user?: string | null;
  edition?: 'base' | keyof typeof editions;
  /** Shows the page in the standard window, which reads its footer and buttons from the parameters. */
  title?: string;
  /**
   * The parameters that the page gets in the app. A function gets new records, and may first add those that the page
   * should show.
   */
  params?: Params | ((db: Records) => Params);
  /**
   * Another page that is opened instead and shows or opens this one: for a template, or for a pop-up that gets data
   * from its opener.
   */
  from?: string;
  /** Runs in the opened page, with the page's parameters and the global `core`. It can't use anything else from its file. */
  run?: (params: any) => unknown;
  /** What to tap afterwards, in this order: a text, or a selector that begins with ".", "#" or "[". */
  taps?: string[];
  /** The services whose lists aren't emptied when all others are, because the page needs them to load its own list. */
  keep?: string[];
}

/**
 * The `openings` that a file `tour.ts` exports, by address. An edition's variant ("html/vip/add_tkw") is opened like
 * its base page, unless it has its own entry.
 */
export type Openings = Record<string, Opening | Opening[]>;
