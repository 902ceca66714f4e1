import { api } from '../../runtime/api';
import { renewSessionsBy, sessionEnded } from '../../runtime/forms';
import { registry } from '../../runtime/page';
import type { LoginUser, RequestResult } from '../../runtime/types';
import { callFunction, oneEvent, sendEvent } from '../../ui/events';
import { getRootUser } from './accounts';
import { getPassword } from './keptPasswords';
import { login } from './login';
import { storedUser } from './storedUser';

// When the server refuses a call because the session has ended, the start page logs the user in again, and the call is
// sent once more. The start page stays open below all others as long as the app runs, so the pages of all windows share
// one login.
const [rootWindow, startFrame] = ['root', 'start_popover'];
const isOpen = (window: string) => Boolean(globalThis.device?.windows.names().includes(window));

const isSame = (one: LoginUser, other: LoginUser, key: 'USERID' | 'SESSIONKEY' | 'DEPARTID') =>
  String(one[key]) === String(other[key]);

type Renewal = Promise<RequestResult<LoginUser> | undefined>;

/**
 * If a session ends sooner, another phone has logged in to the same account. The two phones would then end each other's
 * sessions for ever, so the user must log in by hand.
 */
const shortestSessionMilliseconds = 60_000;
let renewedAt = 0;

async function signInAgain(): Renewal {
  const before = storedUser();
  const password = await getPassword(before._usercode);
  if (!password || Date.now() - renewedAt < shortestSessionMilliseconds) return undefined;
  const isStored = () => isSame(storedUser(), before, 'SESSIONKEY');
  const result = await login(before._usercode!, password, null, isStored);
  // The user may have logged in by hand meanwhile.
  if (!result.success) return { ...result, success: !isStored() };
  renewedAt = Date.now();
  if (isOpen('index') && !isSame(storedUser(), before, 'DEPARTID')) leaveStore();
  return result;
}

/**
 * After the new login the user works in another store. The open pages belong to the former store, so the app goes back
 * to its main window.
 */
function leaveStore(): void {
  void device.dialogs.alert({ text: '您的工作店铺已变更，请从首页重新开始', button: '知道了' });
  sendEvent('onLogin', storedUser());
  sendEvent('closeToIndexWin');
}

let renewal: Renewal | undefined;

/**
 * Logs the last user in again with the password that the phone keeps; undefined when that isn't possible. After a
 * refusal there is no further try until the user has logged in by hand, because repeated wrong passwords lock the
 * account.
 */
export function renewSession(): Renewal {
  if (!renewal) {
    renewal = signInAgain();
    void renewal.then(async (result) => {
      if (!result?.success && !result?.unanswered) await oneEvent('onLogin');
      renewal = undefined;
    });
  }
  return renewal;
}

/**
 * Gets a new session, if necessary by letting the user log in by hand. The answer is "" after a success, otherwise the
 * reason of the failure.
 */
async function replaceSession(): Promise<string> {
  const result = await renewSession();
  if (result?.success) return '';
  if (result?.unanswered) return result.msg || sessionEnded;
  sendEvent('userLogInvalid', result?.msg);
  if (!isOpen(rootWindow)) return sessionEnded;
  await oneEvent('onLogin');
  return '';
}

registry['VekApi.replaceSession'] = replaceSession;

async function replaceGuest(guest: LoginUser): Promise<string> {
  const root = await getRootUser();
  if (!root || !isSame(root, guest, 'USERID')) return sessionEnded;
  api._loginUser_ = root;
  return '';
}

renewSessionsBy(async (sender) => {
  const guest = api._loginUser_;
  if (guest && isSame(guest, sender, 'SESSIONKEY')) return replaceGuest(sender);
  // Otherwise the session has already been replaced since the call was sent, or another user has logged in.
  if (isSame(storedUser(), sender, 'SESSIONKEY')) {
    const failure = isOpen(rootWindow)
      ? (await callFunction(rootWindow, startFrame, 'VekApi.replaceSession')).data
      : await replaceSession();
    if (failure) return failure;
  }
  const isStillHers = isSame(storedUser(), sender, 'USERID') && isSame(storedUser(), sender, 'DEPARTID');
  return isStillHers ? '' : sessionEnded;
});
