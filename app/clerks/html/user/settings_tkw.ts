import { basePage, changePage, VekApiUI } from 'core';
import { latest, request } from 'kit';
import { offerOption } from '../../account/_settings';
import type { page } from './settings';

const base = basePage<typeof page>();

const askPermission = latest(() => request('mira-service-mobile/api/mobile/register/check/permission', { method_type: 'GET' }));

/** Shows the invitation code only to users who may invite new colleagues. */
async function offerInvitation(): Promise<void> {
  offerOption('invitationCode', false);
  const permission = await askPermission();
  if (permission) offerOption('invitationCode', permission.success && permission.data === true);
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
