import { evaluate } from './expressions';
import * as numbers from './numbers';
import * as records from './records';
import * as stores from './stores';
import * as texts from './texts';
import * as times from './times';
import type { LoginUser } from './types';
import * as values from './values';

/** Utilities that every page has. `VekApi`, `VekApiUI` and `VekWX` answer to all of them too. */
export const Vek = {
  ...values,
  ...records,
  ...numbers,
  ...texts,
  ...times,
  ...stores,
  eval: evaluate,
  /** The user that this page last stored or read. */
  loginUser: null as LoginUser | null,
  /** A user that a page without a login puts here itself; it goes before any other and is never stored. */
  _loginUser_: undefined as LoginUser | undefined,
};
