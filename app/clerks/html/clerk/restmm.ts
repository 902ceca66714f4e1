import { definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { tellList } from '../../_person';
import { resetPassword, typedPassword } from '../../account/_reset';
import { clerk, showClerk } from '../../staff/_operation';

/** Gives a clerk a new password. */
export const page = definePage({
  ready: showClerk,

  async resetPassword() {
    // The input hides the password, so the manager would not notice if invalid characters were removed.
    if (/\W/.test(typedPassword())) return void VekApiUI.showToast('密码只能包含字母、数字和下划线');
    if (await resetPassword(text(clerk, 'CLERK_ID', 'USER_ID'))) tellList('2');
  },
});
