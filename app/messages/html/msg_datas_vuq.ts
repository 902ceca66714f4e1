/*
 * Sends the birthday type 1003 to another page with renamed parameters, drops 1007 and 1009, and
 * recolours 1010.
 */
import { Brel } from 'core';

/**
 * The bounds have to be taken from 1003 before the next call removes it.
 */
const { birthday_beg, birthday_end } = Brel.MsgMenu.add('1003', {})!.attr;

Brel.MsgMenu.remove('1003', '1007', '1009');
Brel.MsgMenu.register({
  '1003': [
    '本月生日会员',
    '本月生日会员',
    'html/vip/vip_manage',
    'icon-ec22',
    { hide_birth: '1', birthdayDate_beg: birthday_beg, birthdayDate_end: birthday_end },
    '#39aefe',
  ],
});
Brel.MsgMenu.add('1010', { bg_color: '#5ed2ab' });
