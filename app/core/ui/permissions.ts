import { pageObject } from '../runtime/Brel';
import { confirmPop } from './dialogs';

const labels: Record<string, string> = {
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

/**
 * Whether the app has a permission. If not, the user is asked whether to grant it, and `sure` later gets the result of
 * that request.
 */
export function confirmPermission(name: string, sure?: (requested: unknown) => void, cancel?: () => void): boolean {
  if (pageObject.hasPermission(name)[0]?.granted) return true;
  const options = { msg: `没有获得${labels[name] ?? name}权限\n是否前往设置？`, sureText: '去设置', cancelText: '取消' };
  void confirmPop(
    options,
    () => sure?.(pageObject.requestPermission(name)),
    () => cancel?.(),
  );
  return false;
}
