import { Brel, changePage } from 'core';
import { text } from 'kit';
import { clerk } from '../../staff/_operation';
import type { page } from './quit';

/** In this edition the leave is also written to the log, which `quit_hire` shows. */
changePage<typeof page>({
  sendLeave: (fields) => Brel.user.updateClerkLeaveV2({ ...fields, type: '2', clerk_name: text(clerk, 'CLERK_NAME') }),
});
