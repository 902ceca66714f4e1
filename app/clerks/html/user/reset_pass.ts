import { Brel, definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { showPerson } from '../../_person';
import { resetPassword } from '../../account/_reset';

const { user } = device.page.params;
const user_id = text(user, 'USER_ID');

/** A manager gives a user of the store a new password. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showPerson(user);
    // The list's row says enough to go on with when this fails.
    if (user_id) await Brel.user.getUserInfo(user_id, showPerson, () => {});
  },

  userLeave: () => resetPassword(user_id),
});
