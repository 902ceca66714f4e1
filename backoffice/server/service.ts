import type { Database } from './database';
import type { Store } from '../stores/tables/places';
import type { User } from '../clerks/tables/people';
import type { Call } from './calls';
import { claim } from './claims';
import { faultsOfKeys, faultsOfValues, type Keys, readKeys } from './keys';
import { readRights, type Rights, type Whose } from './rights';

export { Refusal } from './refusal';

/** What a service gets: the parameters of the call, the user who calls, and the records. */
export interface Ask {
  /** The parameters as they were sent, without what the call form has wrapped around them. */
  params: Record<string, any>;
  /** For a service whose name ends in "/": the rest of the call's path. */
  path: string[];
  /** The first of these parameters that is given, as text; "" when none is. `depot_id` finds `depotId` and `DEPOT_ID`. */
  text(...names: string[]): string;
  /** As `text`, but as a number; 0 when the value is no number. */
  number(...names: string[]): number;
  /** As `text`, but split at commas; empty when no parameter is given. */
  list(...names: string[]): string[];
  /** A record or a list, even if it was sent as a JSON text; undefined when no parameter is given. */
  json(...names: string[]): any;

  /** The session's user; null only in services that are marked `open`. */
  user: User;
  /** The store that the call names, or else the user's own store; undefined for users of head office. */
  store: Store | undefined;
  /** The stores that the call asks for: those that the user may see and that fit the call's store, company and search filters. */
  stores(): Store[];

  /** True when one of these texts contains the call's search text, or when the call has none. */
  matches(...texts: (string | undefined)[]): boolean;
  /** The first and the last day of the period that the call asks for; "" when a day is missing. */
  period: { begin: string; end: string };
  /** True when this day or time lies in the period. */
  during(time: string): boolean;
  /**
   * The rows in the order that the call asks for. `columns` gives the value behind each column code; an unknown code counts as
   * the first one. The largest value comes first, unless the call asks for the reverse.
   */
  sorted<T>(rows: T[], columns: Record<string, (row: T) => string | number>): T[];
  /** The page of rows that the call asks for, and the number of all rows. `first` is 0 for pages that count from 0. */
  page<T>(rows: T[], first?: 0 | 1): { data: T[]; total: number };

  db: Database;
  /** The files that were sent with an upload. */
  files: Upload[];
  /** The address at which the phone reaches this server, without a slash at the end. */
  origin: string;
}

export interface Upload {
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

/**
 * How the page has to send the call. "JSON" is a body of this type; "GET" or "POST" of a micro-service is its `method_type`. The
 * paged calls are the plain ones with further keys: `start end` for `invokeOldPage`, `pageIndex pageSize` for `microservicePage`,
 * `pageIndex pageSize v1{ pageNumber pageSize showPageNo filterFields{ … } }` for `invokeV3JavaPage`.
 */
type Form = 'invoke' | 'invoke JSON' | 'invokeOld' | 'invokeV3Java' | `microservice${'' | ' GET' | ' POST'}${'' | ' JSON'}`;

/** Exactly what the brand's server takes. Copy it from the service's description, never from the page that calls the service. */
export interface Takes {
  /** Several forms if callers differ. */
  form: Form | Form[];
  /** The keys, written as `keys.ts` explains. Several lines if callers send different sets of keys. */
  keys: string | string[];
  /**
   * Says whose record a key names, as in `{ id: 'transfers' }`. A call is refused before the service runs if its user may not use
   * the record. Needed for each key that names a record, unless `rights.ts` knows the key's name.
   */
  whose?: Record<string, Whose>;
  /** The service also answers calls without a session. */
  open?: boolean;
  /** The service also answers the guest account, under which users register and reset their passwords. */
  forGuests?: boolean;
  /** The service also answers users who have left, since the app learns from the answer that they have left, and tells them. */
  forLeavers?: boolean;
  /** The key that `ask.matches` reads, and the two keys of `ask.period`, if the service has unusual names for them. */
  search?: string;
  period?: [begin: string, end: string];
}

/**
 * Answers a call: what it returns (or promises) is the answer's data. Tests may return a `Response`, which is sent as
 * it is: an error page, a text that is no JSON.
 */
export type Handler = (ask: Ask) => unknown;

export interface Service extends Pick<Takes, 'open' | 'forGuests' | 'forLeavers' | 'search' | 'period'> {
  name: string;
  forms: string[];
  /** The sets of keys that the service takes. */
  sets: Keys[];
  rights: Rights;
  handler: Handler;
  /** Why the real server wouldn't understand this call; "" if it would. */
  faultOf(call: Call): string;
}

const services = new Map<string, Service>();

/**
 * Registers a service under its exact name, path, legacy code or endpoint ("login"). A path that ends in "/" also answers for all
 * paths below it that have no service of their own.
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

  services.set(name, { ...takes, name, forms, sets, handler, faultOf, rights: readRights(name, sets, takes) });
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
