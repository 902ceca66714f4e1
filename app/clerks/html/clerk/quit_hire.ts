import { Brel, definePage } from 'core';
import { dayOf, form, list, onNewDay, rowsOf, text, today } from 'kit';
import { clerk, clerk_id, leaveFields, operate, showClerk } from '../../staff/_operation';

/** The log entries that are shown. The log also holds the disabling and enabling of accounts. */
const kinds = new Map([
  ['2', '离职'],
  ['3', '恢复'],
]);

/** Takes back a clerk who has left. The page also shows her earlier leaves and returns. */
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
