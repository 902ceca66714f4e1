// A clerk's day as its panel shows it: shifts with their two clocks, and special attendance.
import { $, createRows, type ServerRecord, VekApiUI } from 'core';
import { draw, text } from 'kit';
import type { Dot } from './_calendar';
import templates from './_shiftRows.html';
import { type AttendanceDay, type ClockRecord, type ShiftRecord, State } from './_shiftStates';

$(document.body).append(templates);

/** The record that a tap on a clock's row hands on. */
export interface ClockRow {
  date: string;
  shift: ShiftRecord;
  clock: ClockRecord;
  /** "0" the start, "1" the end. */
  clockType: string;
}

/** An agreed application for special attendance that covers a day. */
export type SpecialAttendanceRecord = ServerRecord;

export const dots: Record<string, Dot | undefined> = {
  [State.done]: 'done',
  [State.missing]: 'missing',
  [State.abnormal]: 'missing',
  [State.pending]: 'pending',
};
export const legend = { done: '已打卡', missing: '缺卡', pending: '待打卡' };

/** "早班（早）" */
export const shiftTitle = (shift: ServerRecord): string =>
  text(shift, 'shiftName') + (text(shift, 'shiftAlias') && `（${text(shift, 'shiftAlias')}）`);

const marks: Record<string, [string, string]> = {
  [State.missing]: ['缺卡', 'danger'],
  [State.abnormal]: ['异常', 'warning'],
  [State.pending]: ['待打卡', ''],
  madeUp: ['补打', ''],
};
const approvals: Record<string, [string, string]> = { 0: ['待审批', 'waiting'], 2: ['已拒绝', 'danger'] };

function clockFields({ clock, clockType }: ClockRow, mayApply: boolean): ServerRecord {
  const applied = text(clock.apllication, 'state');
  const isClocked = clock.state === State.done || clock.state === State.abnormal || applied === '1';
  const isOffered = mayApply && !clock.apllication && clock.state === State.missing;
  const [mark, markLook] = marks[clock.add || applied === '1' ? 'madeUp' : clock.state] ?? [];
  const [approveText = text(clock, 'approveText'), approveLook] = approvals[applied] ?? [];
  const action = ['0', '1', '2'].includes(applied) ? '查看申请' : text(clock, 'operate_txt');
  return {
    state: clock.state,
    clock_type: text(clock, 'clock_type') || (clockType === '0' ? '上班' : '下班'),
    time: text(clock, 'time'),
    state_txt: isClocked ? '已打卡' : text(clock, 'state_txt'),
    mark,
    markLook,
    approveText,
    approveLook,
    operate: isOffered ? '-1' : applied || text(clock, 'operate'),
    operate_txt: isOffered ? '补打申请' : action,
  };
}

/** With `mayApply` the row of a missed clock offers to apply for it, which only the clerk herself can do. */
export function drawShifts(place: JQuery, { date, shifts }: AttendanceDay, mayApply = false): void {
  const blocks = draw(place, 'shift', shifts, (shift) => ({ name: shiftTitle(shift) })).children();
  shifts.forEach((shift, at) => {
    const rows = [shift.start, shift.end].map((clock, type) => ({ date, shift, clock, clockType: String(type) }));
    blocks.eq(at).append(createRows(VekApiUI.getTemplateByID('clock'), rows, (row) => clockFields(row, mayApply)));
  });
}

export const drawSpecials = (place: JQuery, records: SpecialAttendanceRecord[]): void => void draw(place, 'special', records);

/** Shows the make-up application of a clock, if it has one. */
export function openApplication({ shift, clock }: ClockRow, more?: { eventName: string }): void {
  if (!clock.apllication) return;
  const application = { ...clock.apllication, shiftId: text(shift, 'shiftId') };
  VekApiUI.openWindow('base', { title: '补打记录', content: 'html/OA/attendance_application_info', application, ...more });
}
