/*
 * Collects what a page can learn about the phone and the installed app, in one record that all
 * pages share.
 */
import type { DeviceFacts } from '../contract';
import { connected } from '../network/quality';
import { readPackaged } from '../files/packaged';
import { safeArea } from '../screen/screen';
import { memory } from '../storage/store';

function deviceId(): string {
  const known = memory.get('id');
  if (known) return known;
  const digits = crypto.getRandomValues(new Uint8Array(8));
  // Two digits per byte keep the id at 16 characters: 10 becomes `0a`, not `a`.
  const made = [...digits].map((byte) => byte.toString(16).padStart(2, '0')).join('');
  memory.set('id', made);
  return made;
}

let made: DeviceFacts | undefined;

/** The facts are read only once, as they don't change while the app is installed. */
export function facts(): DeviceFacts {
  if (made) return made;
  // When the config gives null, `{}` takes its place and the defaults below apply.
  const config = JSON.parse(readPackaged('res/config.json') ?? '{}') as { packageid?: string; version?: string };
  made = {
    system: 'android',
    systemVersion: '14',
    model: '浏览器模拟',
    name: '门店手机',
    operator: '中国移动',
    deviceId: deviceId(),
    appId: config.packageid || 'store-staff',
    appVersion: config.version || '1.0.0',
    safeArea,
    // A function, since the connection can change while the record is kept.
    connection: () => (connected() ? 'wifi' : 'none'),
  };
  return made;
}
