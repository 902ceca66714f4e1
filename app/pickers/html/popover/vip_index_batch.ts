import { $, definePage, isStoreUser, mayManage } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

/** Asks what to do with the members that were chosen from a list. */
export const page = definePage({
  async ready() {
    openPopUp();
    // In a store only the manager gives members to another clerk. As the entry stands first, hiding it moves no other.
    const mayChangeClerk = !isStoreUser() || (await mayManage(device.page.params.user_id));
    $('[val="exclerk"]').toggleClass('dn', !mayChangeClerk);
  },
  close,
  leave,
  choose: (_record: unknown, entry: HTMLElement) => answer(entry.getAttribute('val')),
});
