import type editions from '../../app/res/editions.json';
import type { Backoffice } from '../../backoffice';

export type Records = Backoffice['db'];
type Params = Record<string, unknown>;

/** How a page is opened for a look. The usual page needs its title and no more. */
export interface Opening {
  /** Tells the openings of one page apart. */
  name?: string;
  /** Login code of a demo user, or null for nobody. Default: "clerk". */
  user?: string | null;
  edition?: 'base' | keyof typeof editions;
  /** Shows the page in the window shell, which takes its footer and buttons from the parameters. */
  title?: string;
  /** As the page's real opener gives them. The function gets fresh records, and may first add what the page is to show. */
  params?: Params | ((db: Records) => Params);
  /** The page to open in its place, which draws or opens it: for a template, and for a pop-up that its opener feeds. */
  from?: string;
  /** Runs in the opened page, with its parameters and the global `core`. It knows nothing else of the file it stands in. */
  run?: (params: any) => unknown;
  /** What to tap then, one after the other: a text, or a selector that begins with ".", "#" or "[". */
  taps?: string[];
  /** Services whose lists stay when all others are emptied, as the page would not come to its own list without them. */
  keep?: string[];
}

/**
 * What a file `tour.ts` exports as `openings`, by address. An edition's variant ("html/vip/add_tkw") is opened as its base
 * page is, unless it stands here itself.
 */
export type Openings = Record<string, Opening | Opening[]>;
