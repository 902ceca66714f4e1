import type { Database } from './database';
import type { Store } from '../stores/tables/places';
import type { User } from '../clerks/tables/people';
import type { Call } from './calls';
import { claim } from './claims';
import { faultsOfKeys, faultsOfValues, type Keys, readKeys } from './keys';
import { readRights, type Rights, type Whose } from './rights';

/** What a service is asked: the parameters of the call, who asks, and the records to answer from. */
export interface Ask {
  /** The parameters as they came, after the call form's own wrapping was taken off. */
  params: Record<string, any>;
  /** What the call's path adds to a service whose name ends in "/". */
  path: string[];
  /** The first of these parameters that is given, as text; "" when none is. `depot_id` finds `depotId` and `DEPOT_ID`. */
  text(...names: string[]): string;
  /** As `text`, as a number; 0 when it is none. */
  number(...names: string[]): number;
  /** As `text`, split at commas; empty when none is given. */
  list(...names: string[]): string[];
  /** A record or list that came as such or as JSON text; undefined when none is given. */
  json(...names: string[]): any;

  /** The session's user; null only for services that are marked `open`. */
  user: User;
  /** The store that the call names, else the user's own; head-office users have none. */
  store: Store | undefined;
  /** The stores that the call is about, among those the user may see: its store, company and search filters applied. */
  stores(): Store[];

  /** True when one of these texts holds the call's search text; always true without one. */
  matches(...texts: (string | undefined)[]): boolean;
  /** First and last day of the period that the call asks for; "" where it is open. */
  period: { begin: string; end: string };
  /** True when this day or time lies in the period. */
  during(time: string): boolean;
  /**
   * The rows in the order that the call asks for. `columns` tells the value behind each column code of the call; the
   * first is taken for an unknown code. Falling, unless the call asks for rising.
   */
  sorted<T>(rows: T[], columns: Record<string, (row: T) => string | number>): T[];
  /** The page of these rows that the call asks for, and how many there are in all. `first` is 0 where pages count from there. */
  page<T>(rows: T[], first?: 0 | 1): { data: T[]; total: number };

  db: Database;
  /** Local files that came with an upload, by field. */
  files: Upload[];
  /** Address under which the phone reaches this server, without a closing slash. */
  origin: string;
}

export interface Upload {
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

/**
 * How the page has to call. "JSON" is a body of that type; a micro-service's "GET" or "POST" is its `method_type`. The
 * paged calls are their plain ones with more keys: `start end` for `invokeOldPage`, `pageIndex pageSize` for
 * `microservicePage`, `pageIndex pageSize v1{ pageNumber pageSize showPageNo filterFields{ … } }` for `invokeV3JavaPage`.
 */
type Form = 'invoke' | 'invoke JSON' | 'invokeOld' | 'invokeV3Java' | `microservice${'' | ' GET' | ' POST'}${'' | ' JSON'}`;

/** What the brand's server takes, to the letter. Copy it from the service's description, never from the page. */
export interface Takes {
  /** Several, where callers differ. */
  form: Form | Form[];
  /** As `keys.ts` reads them. Several lines, where callers send different sets. */
  keys: string | string[];
  /**
   * Whose record a key names, as in `{ id: 'transfers' }`: a call for one with which its user has nothing to do is
   * refused before the service runs. Needed for each key that names a record, unless `rights.ts` knows its name.
   */
  whose?: Record<string, Whose>;
  /** Answers without a session. */
  open?: boolean;
  /** Also answers the account under which strangers register and reset a password. */
  forGuests?: boolean;
  /** Also answers who has left: the app learns it there, and says so. */
  forLeavers?: boolean;
  /** The key that `ask.matches` reads, and the two of `ask.period`, where they are none of the usual ones. */
  search?: string;
  period?: [begin: string, end: string];
}

/**
 * Answers a call: what it returns (or promises) is the answer's data. Tests may return a `Response`, which is sent as
 * it is: an error page, a text that is no JSON.
 */
export type Handler = (ask: Ask) => unknown;

/** A failure that the person may read; the call form says how it travels. `data` goes along with it. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

export interface Service extends Pick<Takes, 'open' | 'forGuests' | 'forLeavers' | 'search' | 'period'> {
  name: string;
  forms: string[];
  /** The sets of keys that it takes. */
  sets: Keys[];
  rights: Rights;
  handler: Handler;
  /** Why the real server would not understand this call; empty when it would. */
  faultOf(call: Call): string;
}

const services = new Map<string, Service>();

/**
 * Registers what answers a call under its exact name, path, legacy code or endpoint ("login"). A path that ends in "/"
 * answers for every path below it that no other service answers.
 */
export function service(name: string, takes: Takes, handler: Handler): void {
  const file = claim(`service "${name}"`);
  const forms: string[] = [takes.form].flat();
  const sets = [takes.keys].flat().map(readKeys);

  function faultOf(call: Call): string {
    const [ofNearest] = sets.map((keys) => faultsOfKeys(call.sent, keys)).sort((a, b) => a.length - b.length);
    const faults = forms.includes(call.form) ? ofNearest : [`it takes ${forms.join(' or ')}, not ${call.form}`];
    const all = [...faults, ...faultsOfValues(call.name, 'the path'), ...faultsOfValues(call.sent, '')];
    return all.length ? `Service "${name}" (${file}) refuses the call: ${all.join('; ')}` : '';
  }

  services.set(name, { ...takes, name, forms, sets, handler, faultOf, rights: readRights(name, file, sets, takes) });
}

export const allServices = (): Service[] => [...services.values()];

export function findService(name: string): Service | undefined {
  let found = services.get(name);
  for (let place = name; !found && place.includes('/');) {
    place = place.slice(0, place.lastIndexOf('/'));
    found = services.get(`${place}/`);
  }
  return found;
}
