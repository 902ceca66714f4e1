import { evaluate } from './expressions';
import * as numbers from './numbers';
import * as records from './records';
import * as stores from './stores';
import * as texts from './texts';
import * as times from './times';
import type { LoginUser } from './types';
import * as values from './values';

/** Utilities that every page has. `VekApi`, `VekApiUI` and `VekWX` have all of them too. */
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
  /** A page without a login can set a user here. This user takes precedence over any other and is never stored. */
  _loginUser_: undefined as LoginUser | undefined,
};
