/*
 * Adds one more operation, open to users of any role.
 */
import { Brel } from 'core';

Brel.VipOpts.register({ vip_invite: ['客户邀约', 'icon-mail', 'bgc8'] });
