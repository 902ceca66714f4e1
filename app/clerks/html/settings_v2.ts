import { definePage, onLoginListener, VekApiUI } from 'core';
import { me, showPerson } from '../_person';
import { doRelog, logOut, openOption } from '../account/_settings';

/** A short form of the settings with only the password and the login. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    showPerson(me());
  },

  onUserlog: () => showPerson(me()),
  onOptionItem: (_: unknown, row: HTMLElement) => openOption(row),
  doRelog,
  exit: () => logOut(3000),
});
