import { answer } from '../../runtime/callbacks';
import { getJson, getVal } from '../../runtime/records';
import type { RequestResult } from '../../runtime/types';
import { isFunction, isNullOrEmpty } from '../../runtime/values';
import { confirmPop } from '../../ui/dialogs';
import { oneEvent } from '../../ui/events';
import { openWindow } from '../../ui/windows';
import { checkPassStrength, checkPassValidateDate } from './accounts';
import { checkLogin } from './session';

/** The result of the check. `value` is the answer of the password window, if that was needed. Null: the user has cancelled. */
type Outcome = { value?: unknown } | null;

/**
 * Checks the user's password, by default the one that the phone keeps. If it is weak or has expired, a window opens to
 * change it. The callback gets that window's answer, or nothing when the password is all right.
 */
export async function checkPass(
  password?: string | ((changed?: unknown) => unknown),
  callback?: (changed?: unknown) => unknown,
): Promise<unknown> {
  if (isFunction(password)) return checkPass(undefined, password);
  const outcome = await testStrength(password);
  if (outcome) answer(callback, outcome.value);
  return outcome?.value;
}

async function testStrength(password?: string): Promise<Outcome> {
  let result: RequestResult | undefined;
  const strength = await checkPassStrength(password, (_, whole) => (result = whole));
  if (!strength) return null;
  if (String(strength.status) === '1') return testExpiry(password);
  if (strength.msg === '未找到业务配置文件！[BCG2]') return {};
  // Only a reply with a status judges the password. A server that is busy or keeps silent must keep nobody out.
  if (result?.unanswered || isNullOrEmpty(result?._s_?.status)) return {};
  const answered = await changeOrSwitch(strength.msg || '密码强度不够，请修改密码', '确定');
  return answered && {};
}

async function testExpiry(password?: string): Promise<Outcome> {
  const result = await checkPassValidateDate();
  if (result.success) return {};
  const text = String(result.msg || '检查密码有效时间失败');
  const short = text.split(':')[1] || text;
  switch (String(getVal(getJson(result.data), 'v1', '1'))) {
    case '1':
      return changeOrSwitch(short, short.indexOf('请点击"立即修改"进行') > 0 ? '立即修改' : '修改密码');
    case '2':
      return (await confirm(short, '去修改', '知道了')) ? changePassword(false) : null;
    default:
      return askAgain(text, password);
  }
}

const confirm = (msg: string, sureText: string, cancelText: string) => confirmPop({ msg, sureText, cancelText });

async function askAgain(text: string, password?: string): Promise<Outcome> {
  return (await confirm(text, '重试', '取消')) ? testStrength(password) : null;
}

async function changeOrSwitch(text: string, sureText: string): Promise<Outcome> {
  // Leaving this unanswered would skip the change.
  const answered = await confirmPop({ msg: text, sureText, cancelText: '切换账号', mustAnswer: true });
  if (answered) return changePassword(true);
  if (answered === false) checkLogin(false, null, true);
  return null;
}

async function changePassword(mustChange: boolean): Promise<Outcome> {
  const changed = oneEvent('edit_pass_event');
  openWindow('base', 'edit_pass', {
    title: '修改密码',
    content: 'html/user/edit_pass',
    mustChange: mustChange ? '1' : '0',
    eventName: 'edit_pass_event',
    showRelogBtn: 1,
  });
  return { value: await changed };
}
