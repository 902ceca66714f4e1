/*
 * Takes eight types out of the menu and registers those of `reassignment`.
 */
import { Brel } from 'core';
import { reassignment } from './_reassignment';

Brel.MsgMenu.remove('1002', '1003', '1006', '1007', '1008', '1009', '1017', '1019');
Brel.MsgMenu.register(reassignment);
