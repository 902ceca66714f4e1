import { Brel, definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { showPerson } from '../../_person';
import { resetPassword } from '../../account/_reset';

const { user } = device.page.params;
const user_id = text(user, 'USER_ID');

/** Lets a manager give a new password to a user of her store. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showPerson(user);
    // If this fails, the data from the list are enough to go on.
    if (user_id) await Brel.user.getUserInfo(user_id, showPerson, () => {});
  },

  userLeave: () => resetPassword(user_id),
});
