/*
 * Registers the types of `reassignment` beside the common ones, removing none.
 */
import { Brel } from 'core';
import { reassignment } from './_reassignment';

Brel.MsgMenu.register(reassignment);
