import type { Permission, Permissions } from '../contract';
import { h } from '../screen/dom';
import { ask } from '../screen/layers';
import { memory } from '../storage/store';
import { button, mark } from './simulated';

const names: Record<Permission, string> = {
  camera: '相机',
  contacts: '通讯录',
  microphone: '麦克风',
  photos: '相册',
  location: '位置',
  notification: '通知',
  calendar: '日历',
  phone: '电话',
  sensor: '传感器',
  sms: '短信',
  storage: '存储',
};

/** The user's answers, by permission. */
const answers = (): Record<string, boolean> => JSON.parse(memory.get('permissions') ?? '{}');

export const grant = (which: string[], allowed = true): void =>
  void memory.set('permissions', JSON.stringify({ ...answers(), ...Object.fromEntries(which.map((name) => [name, allowed])) }));

export const grantAll = (): void => grant(Object.keys(names));

const check: Permissions['check'] = (asked) => {
  const known = answers();
  return asked.map((name) => ({ name, granted: known[name] === true }));
};

async function askFor(asked: string[]): Promise<void> {
  const missing = check(asked)
    .filter((one) => !one.granted && one.name in names)
    .map((one) => one.name);
  if (!missing.length) return;
  const isAllowed = await ask('dialog', false, (answer) =>
    h(
      'div',
      { className: 'dialog', role: 'alertdialog', 'aria-modal': true },
      h('h2', {}, '允许“店务通”使用以下功能？', mark()),
      h('p', {}, missing.map((name) => names[name as Permission]).join('、')),
      h(
        'div',
        { className: 'buttons' },
        button('允许', () => answer(true), 'primary'),
        button('不允许', () => answer(false)),
      ),
    ),
  );
  grant(missing, isAllowed);
}

/** The questions are asked one after another, because an answer may also settle the next question. */
let last = Promise.resolve();
const next = (question: () => Promise<void> | void) => (last = last.then(question));

export const permissions: Permissions = {
  check,
  async request(asked) {
    await next(() => askFor(asked));
    return check(asked);
  },
};

/** The answer for an app that lacks a permission; undefined when it may go on. The phone asks the user only the first time. */
export async function refusal(name: Permission): Promise<{ ok: false; error: string } | undefined> {
  await next(() => (answers()[name] === undefined ? askFor([name]) : undefined));
  return answers()[name] ? undefined : { ok: false, error: `没有允许使用${names[name]}` };
}
