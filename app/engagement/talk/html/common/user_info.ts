/*
 * Loads a colleague's profile by `user_id` and offers a call or a text message to the mobile
 * number in the record.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { record, text } from 'kit';

const { user_id } = device.page.params;

/** A colleague's profile, with the ways to reach her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: 'MiraBrelService.forum.QueryGuideInfoService',
      query: { user_id },
      // Without a mobile number `reach` becomes "disabled".
      fields: (user) => ({ reach: text(user, 'mobile') ? '' : 'disabled' }),
    });
  },

  call: (user: ServerRecord) => void VekApiUI.openPhone(text(user, 'mobile')),

  async write(user: ServerRecord) {
    const mobile = text(user, 'mobile');
    if (!mobile) return;
    const outcome = await device.phone.sms({ numbers: [mobile], text: '' });
    // Cancelling is the user's own choice, so only real failures are shown.
    if (!outcome.ok && !outcome.cancelled) void VekApiUI.showToast(outcome.error);
  },
});
