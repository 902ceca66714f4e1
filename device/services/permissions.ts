import type { Permission, Permissions } from '../contract';
import { h } from '../dom';
import { ask } from '../layers';
import { memory } from '../store';
import { button, mark } from './simulated';

const names: Record<Permission, string> = {
  camera: '相机', contacts: '通讯录', microphone: '麦克风', photos: '相册', location: '位置', notification: '通知',
  calendar: '日历', phone: '电话', sensor: '传感器', sms: '短信', storage: '存储',
};

const granted = (): string[] => JSON.parse(memory.get('permissions') ?? '[]');

export function grant(which: string[], allowed = true): void {
  const others = granted().filter((name) => !which.includes(name));
  memory.set('permissions', JSON.stringify(allowed ? [...others, ...which] : others));
}

export const grantAll = (): void => grant(Object.keys(names));

const check: Permissions['check'] = (asked) => {
  const known = granted();
  return asked.map((name) => ({ name, granted: known.includes(name) }));
};

export const permissions: Permissions = {
  check,
  async request(asked) {
    const missing = check(asked).filter((one) => !one.granted && one.name in names).map((one) => one.name);
    if (missing.length) {
      const allowed = await ask('dialog', false, (answer) =>
        h('div', { className: 'dialog', role: 'alertdialog', 'aria-modal': true },
          h('h2', {}, '允许“门店助手”使用以下功能？', mark()),
          h('p', {}, missing.map((name) => names[name as Permission]).join('、')),
          h('div', { className: 'buttons' },
            button('允许', () => answer(true), 'primary'), button('不允许', () => answer(false)))));
      if (allowed) grant(missing);
    }
    return check(asked);
  },
};
