/*
 * Shows one application and sends the decision on it. The way the page was opened settles three
 * things together: which request finds the record, which actions are offered, and who hears of a
 * change. The loaded record passes through `fields` into the template, and a pressed button leads
 * to `doDel`.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { record, request, text, timeOf } from 'kit';
import { decide, refreshOpener, stateFields } from '../../_applications';
import { signService } from '../../_services';

const { params } = device.page;
const application = Vek.getJson(params.application);
/** True when the page was opened from the list of applications that wait for approval, and not from a calendar. */
const isApprover = String(params.state) === '-1';
/**
 * `doDel` sends this id in both cases. For the applicant it comes from the application passed in,
 * not from the record loaded afterwards.
 */
const id = isApprover ? params.id : text(application, 'id');

const loadData = () => request(`${signService}.QueryApplicationRecordItemService`, { id });
const getAttendanceApplication = () =>
  request(`${signService}.QueryUserApplicationRecordService`, {
    planshiftDetailId: text(application, 'planshiftdetailId'),
    clerkId: text(application, 'userId'),
    clockType: text(application, 'clockType'),
    shiftId: text(application, 'shiftId'),
  });
const service = isApprover ? loadData : getAttendanceApplication;

function fields(detail: ServerRecord): ServerRecord {
  // Only the states "0", "1" and "2" have labels of their own here, and another state shows the
  // server's text. An approver id that is empty, "0" or no number counts as nobody appointed.
  const state = text(detail, 'approveState');
  const { stateLabel, stateLook, isPending } = stateFields(state);
  return {
    stateLabel: ['0', '1', '2'].includes(state) ? stateLabel : text(detail, 'stateText'),
    stateLook,
    handled: `${text(detail, 'approveName')} ${timeOf(text(detail, 'approveTime'))}`.trim(),
    applicationTime: timeOf(text(detail, 'applicationTime')),
    isAppointed: Number(text(detail, 'appointUserId')) > 0,
    mayWithdraw: isPending && !isApprover,
    mayDecide: isPending && isApprover,
  };
}

/** A make-up application. While it is pending its approver agrees or refuses, and its applicant may withdraw it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const detail = record({ service, fields, empty: '暂无数据，点击重试' });
    // The handler sits on the container, so it also works for empty blocks drawn later.
    $('.record').on('click', '.nodata:not(.failed)', () => void detail.reload());
  },

  doDel(_detail: ServerRecord, button: HTMLElement) {
    // The new state stands in the button's `val`, so one method serves whichever button was
    // pressed.
    const state = button.getAttribute('val')!;
    return decide({
      state,
      service: `${signService}.UpdateAttendanceApplicationService`,
      params: { id, state },
      tellOpener: isApprover ? refreshOpener : () => params.eventName && VekApiUI.sendEvent(params.eventName),
    });
  },
});
