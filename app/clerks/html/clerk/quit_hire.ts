import { Brel, definePage } from 'core';
import { dayOf, form, list, onNewDay, rowsOf, text, today } from 'kit';
import { clerk, clerk_id, leaveFields, operate, showClerk } from '../../staff/_operation';

/** The log also tells when an account was disabled and enabled, which is not shown. */
const kinds = new Map([
  ['2', '离职'],
  ['3', '恢复'],
]);

/** Brings back a clerk who has left, below the earlier leaves and returns. */
export const page = definePage({
  ready() {
    showClerk();
    const showToday = () => form.fill('day', today());
    showToday();
    onNewDay(showToday);
    if (!clerk_id) return;
    list({
      at: '.history',
      service: 'MiraBrelService.clerk.QueryClerkLeaveHistoryService',
      query: { clerk_id },
      rows: ({ data }) => rowsOf(data).filter((entry) => kinds.has(text(entry, 'log_type'))),
      fields: (entry) => ({ kind: kinds.get(text(entry, 'log_type')), day: dayOf(text(entry, 'log_date')) }),
    });
  },

  clerkHire: () =>
    operate('2', {
      service: (fields) => Brel.user.updateClerkLeaveV2(fields),
      params: { ...leaveFields(form.value('day')), type: '3', clerk_name: text(clerk, 'CLERK_NAME') },
      done: '导购恢复在职成功',
      failed: () => '导购恢复在职失败',
    }),
});
