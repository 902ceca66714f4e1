import type editions from '../../res/editions.json';

/** A record of the server. Its field names may be in upper or lower case, so read them with `getVal`. */
export type ServerRecord = Record<string, any>;

export type Edition = keyof typeof editions;

/** The logged-in user. Only a record with a `SESSIONKEY` is a login. */
export interface LoginUser {
  SESSIONKEY?: string;
  TOKEN?: string;
  USERID?: string;
  USERCODE?: string;
  USERNAME?: string;
  /** The id of the store in which the user works at present. */
  DEPARTID?: string;
  /** The id of the store that the server named at the login, in case the user has chosen another one since. */
  _ownStore?: string;
  /** The day on which the user chose that other store. */
  _chosenOn?: string;
  COMPANYNAME?: string;
  COMPANYFULLNAME?: string;
  /** 0 head office, 1 branch, 2 store, 3 factory. */
  USERTYPE?: string | number;
  USERPHOTO?: string;
  USERKEY?: string;
  /** "1" or "男" for a man, "2" or "女" for a woman. */
  USER_SEX?: string;
  /** The login code as the user typed it. */
  _usercode?: string;
  /** Data about the user that was loaded since the login. */
  ROLES?: any;
  /** The user's roles in the session before. */
  _formerRoles?: any;
  storeManager?: any;
  storeClerk?: any;
  DEPOTINF?: any;
}

/** The packaged configuration with the edition's settings merged in. */
export interface AppConfig {
  api_url?: string;
  signKey?: string;
  /** Milliseconds before a request is given up; 0 waits without end. */
  timeout?: number | string;
  /** The edition's code. */
  channel?: Edition | '';
  /** The edition's code as the package writes it. */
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
  /** The first password of every new clerk. */
  initialPassword?: string;
  bd_apikey?: string;
  al_appcode_weather?: string;
  /** The service that traces parcels, and the app's key for it. */
  courier_url?: string;
  courier_key?: string;
  /** The service that draws maps, and the app's key for it, of 32 letters and digits. Without them pages show no map. */
  map_url?: string;
  map_key?: string;
  /** False: pages don't change the status bar. */
  setStatusBarStyle?: boolean;
  [key: string]: any;
}

/** The result of every request. */
export interface RequestResult<T = any> {
  success: boolean;
  /** The reason for a failure; may be empty. */
  msg: string;
  /** The data of the answer; for a request with a page size the rows with their totals. After a failure there may be none. */
  data: T;
  /**
   * True when there was no readable answer, so that nobody knows whether the server has carried out the request.
   * "undone" when it certainly hasn't: then only a question is still open, as whether a customer has paid.
   */
  unanswered?: boolean | 'undone';
  /** Milliseconds from sending to the answer. */
  times?: number;
  /** The raw reply, and its `data` before it was read. Read the fields that the server puts around the rows with `getVal`. */
  _s_?: any;
  _data?: any;
  /** Some services send these fields beside their rows. */
  status?: number | string;
  error?: string;
  errMessage?: string;
  obj?: any;
  /** Details of an error, for the request history. */
  errorThrowable?: unknown;
  error_des?: string;
  XMLRequest?: unknown;
  _result?: unknown;
}

/** The `data` of a request with a page size. */
export interface PagedData<T = any> {
  data: T[];
  PAGECOUNT: number;
  PAGEINDEX: number;
  PAGESIZE: number;
  TOTAL: number;
  [member: string]: any;
}

/** The answer of an old service with a four-character code. */
export interface LegacyResult<T = any> {
  /** 1 = success, -1 = the request failed. */
  status: number | string;
  msg: string;
  obj?: T;
  /** As in `RequestResult`. */
  unanswered?: RequestResult['unanswered'];
  _data?: unknown;
}
