import { VekApi } from '../../runtime/VekApi';

interface Notice {
  title?: string;
  content?: string;
  /** Data that the app gets back when the user taps the notification. */
  extra?: any;
  /** Replaces the page's last notification. */
  updateCurrent?: boolean;
}

let last = '';

/** The app's notifications, and the badge of its icon. */
export const phone = {
  /** The number on the app's icon. */
  setAppIconBadge: (num: unknown): void => device.notifications.setBadge(Math.max(0, VekApi.getFloatValue(num, 0))),

  async notify({ title = '', content = '', extra = '', updateCurrent }: Notice): Promise<void> {
    if (updateCurrent && last) device.notifications.cancel(last);
    const posted = await device.notifications.post({ title, text: content, extra, vibrate: [1000, 2000] });
    if (posted.ok) last = posted.id;
  },
};
