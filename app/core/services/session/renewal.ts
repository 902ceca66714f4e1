import { api } from '../../runtime/api';
import { renewSessionsBy, sessionEnded } from '../../runtime/forms';
import { registry } from '../../runtime/page';
import { getJson, isJSONNull } from '../../runtime/records';
import type { LoginUser, RequestResult } from '../../runtime/types';
import { callFunction, oneEvent, sendEvent } from '../../ui/events';
import { getRootUser } from './accounts';
import { getPassword } from './keptPasswords';
import { login } from './login';

/** Stays open as long as the app runs. It signs in for the pages of all windows, so that they share one login. */
const mainWindow = 'index';
const isMainOpen = () => Boolean(globalThis.device?.windows.names().includes(mainWindow));

const storedUser = (): LoginUser => getJson(api.storage('userinfo'));
const isSame = (one: LoginUser, other: LoginUser, key: 'USERID' | 'SESSIONKEY' | 'DEPARTID') =>
  String(one[key]) === String(other[key]);

/** All who call it while it runs share the run. */
function shared<T>(run: () => Promise<T>): () => Promise<T> {
  let running: Promise<T> | undefined;
  return () => (running ??= run().finally(() => (running = undefined)));
}

/** Signs the last user in again with the password that the phone keeps; undefined when it keeps none. */
export const renewSession = shared(async (): Promise<RequestResult<LoginUser> | undefined> => {
  const before = storedUser();
  const password = await getPassword(before._usercode);
  if (!before._usercode || !password) return undefined;
  // A wrong password that is sent again and again locks the account: from a refusal on she has to sign in by hand.
  if (before._refusal) return { success: false, msg: before._refusal, data: {} };
  const isStored = () => isSame(storedUser(), before, 'SESSIONKEY');
  const result = await login(before._usercode, password, null, isStored);
  if (!result.success && !result.unanswered && isStored())
    api.storage('userinfo', JSON.stringify({ ...storedUser(), _refusal: result.msg || '登录验证失败' }));
  return result;
});

/**
 * She works in another store from now on: all that is open was begun for the former one, and starts anew as after a change
 * of her own.
 */
function leaveStore(): string {
  void device.dialogs.alert({ text: '您的工作店铺已变更，请从首页重新开始', button: '知道了' });
  sendEvent('onLogin', storedUser());
  sendEvent('closeToIndexWin');
  return sessionEnded;
}

/** The session has ended. Answers why there is no other yet, and "" when there is one. */
const replaceSession = shared(async (): Promise<string> => {
  const before = storedUser();
  const result = await renewSession();
  if (result?.success) return isSame(storedUser(), before, 'DEPARTID') ? '' : leaveStore();
  // Words without an outcome may be a refusal. With the session gone she has to sign in by hand either way.
  if (result?.unanswered && isJSONNull(result.data)) return result.msg || sessionEnded;
  const askForLogin = () => sendEvent('userLogInvalid');
  askForLogin();
  if (!isMainOpen()) return sessionEnded;
  // The main window asks one thing at a time, and whoever was about to switch accounts may think better of it.
  const asking = setInterval(askForLogin, 2000);
  await oneEvent('onLogin');
  clearInterval(asking);
  return '';
});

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
    const failure = isMainOpen() ? (await callFunction(mainWindow, '', 'VekApi.replaceSession')).data : await replaceSession();
    // Somebody else may have signed in while that failed.
    if (failure && isSame(storedUser(), sender, 'SESSIONKEY')) return failure;
  }
  const isStillHers = isSame(storedUser(), sender, 'USERID') && isSame(storedUser(), sender, 'DEPARTID');
  return isStillHers ? '' : sessionEnded;
});
