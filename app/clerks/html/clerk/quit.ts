import { Brel, definePage, type RequestResult } from 'core';
import { form, today } from 'kit';
import { leaveFields, operate, showClerk } from '../../staff/_operation';

/** Records that a clerk leaves the company. */
export const page = definePage({
  ready() {
    showClerk();
    form.fill('day', today());
  },

  chooseDay: () => form.chooseDate('day'),

  sendLeave: (fields: Record<string, unknown>): Promise<RequestResult> => Brel.user.updateClerkLeave(fields),

  async clerkLeave() {
    const params = leaveFields(form.value('day'));
    await operate('2', { service: page.sendLeave, params, done: '导购离职成功', failed: '导购离职失败' });
  },
});
