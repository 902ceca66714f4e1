import type editions from '../../res/editions.json';

/** A record of the server. Its field names come in upper or lower case: read them with `getVal`. */
export type ServerRecord = Record<string, any>;

export type Edition = keyof typeof editions;

/** Who is logged in. Only a record with a `SESSIONKEY` is a session. */
export interface LoginUser {
  SESSIONKEY?: string;
  TOKEN?: string;
  USERID?: string;
  USERCODE?: string;
  USERNAME?: string;
  /** The store that the user works in. */
  DEPARTID?: string;
  /** The one that the server named at the login; she may have chosen another since. */
  _ownStore?: string;
  /** The day on which she chose that other store. */
  _chosenOn?: string;
  COMPANYNAME?: string;
  COMPANYFULLNAME?: string;
  /** 0 head office, 1 branch, 2 store, 3 factory. */
  USERTYPE?: string | number;
  USERPHOTO?: string;
  USERKEY?: string;
  /** "1" or "男", "2" or "女". */
  USER_SEX?: string;
  /** The login code as it was typed. */
  _usercode?: string;
  /** What was looked up for the user since the login. */
  ROLES?: any;
  /** Those that the user had in the session before. */
  _formerRoles?: any;
  storeManager?: any;
  storeClerk?: any;
  DEPOTINF?: any;
}

/** The packaged configuration with the edition's settings merged in. */
export interface AppConfig {
  api_url?: string;
  signKey?: string;
  /** Milliseconds for every request; 0 waits without end. */
  timeout?: number | string;
  /** The edition's code. */
  channel?: Edition | '';
  /** The edition as the package writes it. */
  _channel?: string;
  version?: string;
  appid?: string;
  type?: string;
  appname?: string;
  packageid?: string;
  /** Address of the start page. */
  root?: string;
  /** "1" test mode, "2" reports the steps of an update, "3" test mode with error dialogs. */
  debug?: string;
  /** "1": an account logs in only on the device it is bound to. */
  checkUserDevice?: string;
  /** The password that every new clerk begins with. */
  initialPassword?: string;
  bd_apikey?: string;
  al_appcode_weather?: string;
  /** The service that traces parcels, and the key that it has issued to the app. */
  courier_url?: string;
  courier_key?: string;
  /** The service that draws maps, and its access key of 32 letters and digits. Without them pages show no map. */
  map_url?: string;
  map_key?: string;
  /** False: pages leave the status bar as it is. */
  setStatusBarStyle?: boolean;
  [key: string]: any;
}

/** What every request ends in. */
export interface RequestResult<T = any> {
  success: boolean;
  /** Why it failed; may be empty. */
  msg: string;
  /** The answer's data; of a paged request the rows with their totals. After a failure there may be none. */
  data: T;
  /** True when no answer came or none that can be read: what the server did is not known. */
  unanswered?: boolean;
  /** Milliseconds from sending to the answer. */
  times?: number;
  /** The reply as it came, and its `data` before it was read. What the server put around the rows is read with `getVal`. */
  _s_?: any;
  _data?: any;
  /** Some services say these beside their rows. */
  status?: number | string;
  error?: string;
  errMessage?: string;
  obj?: any;
  /** For the request history: what went wrong on the way. */
  errorThrowable?: unknown;
  error_des?: string;
  XMLRequest?: unknown;
  _result?: unknown;
}

/** The `data` of a request that asked for a page. */
export interface PagedData<T = any> {
  data: T[];
  PAGECOUNT: number;
  PAGEINDEX: number;
  PAGESIZE: number;
  TOTAL: number;
  [member: string]: any;
}

/** The answer of a four-character method code. */
export interface LegacyResult<T = any> {
  /** 1 = success, -1 = the request failed. */
  status: number | string;
  msg: string;
  obj?: T;
  /** As in `RequestResult`. */
  unanswered?: boolean;
  _data?: unknown;
}
