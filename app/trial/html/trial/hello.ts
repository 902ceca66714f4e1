/*
 * Greets the signed-in user by name and sets the shared count to 7 for add-ons to read.
 */
import { $, definePage, userInfo, VekApiUI } from 'core';
import { text } from 'kit';
import { setCount } from './_count';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#name').text(text(userInfo, 'username'));
    setCount(7);
  },
  greet() {
    void VekApiUI.showToast('hello');
  },
});
