import type { ServerRecord } from 'core';
import { text } from 'kit';

// Member lists spell these fields in two ways.
export const phoneOf = (member: ServerRecord): string => text(member, 'vip_phone', 'vip_mobile');
/** "0" when the user follows the member. */
export const concernOf = (member: ServerRecord): string => text(member, 'ISCONCERN', 'concern');
