import { VekApi as requests } from './runtime/VekApi';
import * as accounts from './services/session/accounts';
import * as bills from './services/cashier/bills';
import * as payments from './services/cashier/payments';
import * as stocks from './services/cashier/stocks';
import * as store from './services/cashier/store';
import * as passwords from './services/session/keptPasswords';
import * as login from './services/session/login';
import { checkPass } from './services/session/passwordCheck';
import { renewSession } from './services/session/renewal';
import { stock, style } from './services/goods/styles';
import { error } from './ui/dialogs';

/** The page's way to the server, and the questions that all features ask it. */
export const VekApi = Object.assign(requests, {
  ...login,
  ...accounts,
  ...passwords,
  checkPass,
  renewSession,
  stock,
  style,
  /**
   * The server's side of the mobile cashier. If a store id is left out, the user's own store is meant. Some calls show
   * a failure themselves when they have no callback; pass `null` to show it yourself.
   */
  Pos: { ...bills, ...payments, ...stocks, ...store },
});

// Shows the errors of requests in a dialog, only in the test package that has these dialogs.
VekApi.onResult((result) => error(result, false));
