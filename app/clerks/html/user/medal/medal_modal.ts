import { $, definePage } from 'core';
import { PopUp } from 'kit';

const { imgurl, enordis = '', title = '', flag } = device.page.params;
const hide = () => PopUp.answer(0);

/** Shows one medal in a large size. */
export const page = definePage({
  ready() {
    PopUp.open(hide);
    const isMissing = String(flag) === '1';
    $('.dvs-body').attr('src', imgurl).toggleClass('missing', isMissing);
    $('.txt').text(enordis);
    $('.dvs-msg').text(title);
    $('.dvs-time').toggleClass('dn', isMissing);
  },

  leave: PopUp.leave,
  hide,
});
