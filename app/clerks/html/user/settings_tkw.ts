import { basePage, changePage, VekApiUI } from 'core';
import { request } from 'kit';
import { offerOption } from '../../account/_settings';
import type { page } from './settings';

const base = basePage<typeof page>();

let latest = 0;

/** Shows the invitation code only to users who may invite new colleagues. */
async function offerInvitation(): Promise<void> {
  const own = ++latest;
  offerOption('invitationCode', false);
  const { success, data } = await request('mira-service-mobile/api/mobile/register/check/permission', { method_type: 'GET' });
  if (own === latest) offerOption('invitationCode', success && data === true);
}

changePage<typeof page>({
  async ready() {
    VekApiUI.onWindowShow(() => void offerInvitation());
    await base.ready();
  },

  async onUserlog() {
    await Promise.all([base.onUserlog(), offerInvitation()]);
  },
});
