import { $, askRoles, definePage, isStoreUser, roleAs, VekApiUI } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

/** Asks what to do with the members that were chosen from a list. */
export const page = definePage({
  async ready() {
    openPopUp();
    // In a store only the manager gives members to another clerk. The entry stands first: the others stay where they are.
    const roles = isStoreUser() ? await askRoles(device.page.params.user_id) : undefined;
    if (roles && !roles.success) void VekApiUI.showToast('没有读到您的职位，部分操作暂时不显示');
    const mayChangeClerk = !roles || roleAs(roles.data, 'store_manager') !== undefined;
    $('[val="exclerk"]').toggleClass('dn', !mayChangeClerk);
  },
  close,
  leave,
  choose: (_record: unknown, entry: HTMLElement) => answer(entry.getAttribute('val')),
});
