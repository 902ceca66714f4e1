// An application for special attendance, as its applicant and its approver see it.
import { $, type ServerRecord } from 'core';
import { draw, number, record, text, timeOf } from 'kit';
import { stateFields } from '../../_applications';
import { specialService } from '../../_services';
import markup from './_specialDetail.html';

export const { id } = device.page.params;

/** The server writes a name with its number in brackets. If there is nobody, it writes only the brackets. */
const nameIn = (application: ServerRecord, field: string) => text(application, field).replace(/^\(\)$/, '');

/** Shows the line of the appointed approver. The line is hidden before, because the page may learn late who the user is. */
export const showAppointed = (): void => void $(document.body).addClass('shows-appointed');

/** Shows the application. While it is pending, the page's template "buttons" stands below it. */
export function showApplication(): void {
  $(document.body).prepend(markup);
  record({
    service: `${specialService}.QuerySpeAttAppRecordItemService`,
    query: { id },
    fields: (application) => ({
      ...stateFields(text(application, 'state')),
      handled: `${nameIn(application, 'approveName')} ${timeOf(text(application, 'approveDate'))}`.trim(),
      applicationTime: timeOf(text(application, 'applicationTime')),
      appointName: nameIn(application, 'appointName'),
      days: number(application, 'days'),
      hours: number(application, 'hours'),
    }),
    loaded: () => draw('.record .foot-bar', 'buttons'),
  });
}
