import { api } from '../../runtime/api';
import { renewSessionsBy, sessionEnded } from '../../runtime/forms';
import { registry } from '../../runtime/page';
import { getJson } from '../../runtime/records';
import type { LoginUser, RequestResult } from '../../runtime/types';
import { callFunction, oneEvent, sendEvent } from '../../ui/events';
import { getRootUser } from './accounts';
import { getPassword } from './keptPasswords';
import { login } from './login';

// A call is refused because its session has ended: the start page signs in again, and the call goes out once more. The start
// page stays open below all others as long as the app runs, so the pages of all windows share one login.
const [rootWindow, startFrame] = ['root', 'start_popover'];
const isOpen = (window: string) => Boolean(globalThis.device?.windows.names().includes(window));

const storedUser = (): LoginUser => getJson(api.storage('userinfo'));
const isSame = (one: LoginUser, other: LoginUser, key: 'USERID' | 'SESSIONKEY' | 'DEPARTID') =>
  String(one[key]) === String(other[key]);

type Renewal = Promise<RequestResult<LoginUser> | undefined>;

/**
 * Milliseconds. A session that ends sooner has been ended by another phone on the same account: the two would sign in against
 * each other for ever.
 */
const shortestSession = 60_000;
let renewedAt = 0;

async function signInAgain(): Renewal {
  const before = storedUser();
  const password = await getPassword(before._usercode);
  if (!password || Date.now() - renewedAt < shortestSession) return undefined;
  const isStored = () => isSame(storedUser(), before, 'SESSIONKEY');
  const result = await login(before._usercode!, password, null, isStored);
  // She may have signed in by hand meanwhile.
  if (!result.success) return { ...result, success: !isStored() };
  renewedAt = Date.now();
  if (isOpen('index') && !isSame(storedUser(), before, 'DEPARTID')) leaveStore();
  return result;
}

/** She works in another store from now on. What is open was begun for the former one, so all starts anew. */
function leaveStore(): void {
  void device.dialogs.alert({ text: '您的工作店铺已变更，请从首页重新开始', button: '知道了' });
  sendEvent('onLogin', storedUser());
  sendEvent('closeToIndexWin');
}

let renewal: Renewal | undefined;

/**
 * Signs the last user in again with the password that the phone keeps; undefined when that can't be done. A refusal stands
 * until she has signed in by hand: a wrong password that is sent again and again locks the account.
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

/** Answers "" once there is another session, if need be by hand, or why there is none. */
async function replaceSession(): Promise<string> {
  const result = await renewSession();
  if (result?.success) return '';
  if (result?.unanswered) return result.msg || sessionEnded;
  sendEvent('userLogInvalid');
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
  // An answer that comes late has its successor already, or belongs to somebody who has gone.
  if (isSame(storedUser(), sender, 'SESSIONKEY')) {
    const failure = isOpen(rootWindow)
      ? (await callFunction(rootWindow, startFrame, 'VekApi.replaceSession')).data
      : await replaceSession();
    if (failure) return failure;
  }
  const isStillHers = isSame(storedUser(), sender, 'USERID') && isSame(storedUser(), sender, 'DEPARTID');
  return isStillHers ? '' : sessionEnded;
});
