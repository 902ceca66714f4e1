/*
 * Lists how pages of the attendance section are opened: under each page's path stand its title,
 * the user who opens it, its parameters and what is tapped afterwards. Parameters that depend on
 * stored data are functions of the records, so ids, names and pictures agree with what the server
 * holds. Dates are counted from today with `day`, which keeps them recent whenever the pages are
 * opened. A page to be seen in more than one state has a list, in which each opening after the
 * first has a name.
 */
import { day } from '../../backoffice/server/days';
import type { Openings, Records } from '../../tools/tour';

/**
 * A string, because it is compared with `userId` by `===`; a number would find no record.
 */
const clerkId = '3001';
const manager = 'manager';
const office = 'office';

/**
 * The `!` only quiets the type checker. If no application has this user and state, the result is
 * undefined and reading its `id` throws.
 */
const makeUp = ({ makeUps }: Records, userId: string, state: string) =>
  makeUps.find((one) => one.userId === userId && one.state === state)!;
/**
 * Gives the parameters as the detail pages take them, an object with just the `id`. It throws if
 * the clerk has no application in this state.
 */
const special = ({ specialApplications }: Records, state: string) => ({
  id: specialApplications.find((one) => one.userId === clerkId && one.state === state)!.id,
});
const counts = { clockDayNum: 26, clockShiftNum: 26, absenceNum: 3, attendanceNum: 1, unNormalNum: 2 };
const shift = { shiftId: '1', shiftName: '早班', shiftAlias: '早', shifTimeStart: '09:30', shifTimeEnd: '17:30' };
/**
 * A shift of the day before with one clock missing. `clockType` `'1'` stands for the clock at the
 * end of work, as the mapping for the opening `agreed` shows.
 */
const missed = { shift: { ...shift, planShiftDetailId: '1', clockType: '1', date: day(-1) } };

/**
 * An entry of `taps` is either words on the page, such as "打卡记录", or a selector, such as
 * `.clock-button`.
 */
export const openings: Openings = {
  'html/OA/attendance': [{ title: '打卡' }, { name: 'records', title: '打卡', params: { date: day(-1) }, taps: ['打卡记录'] }],
  'html/OA/attendance_records': {
    title: '打卡情况',
    user: manager,
    // Name and photo come from the first user but the id is `clerkId`, so the clerk has to stay
    // first in the records.
    params: ({ users: [{ name, photo }] }) => ({
      user_id: clerkId,
      attend_user: { user_name: name, user_img: photo, ...counts },
      date: day(-3),
    }),
  },
  'html/OA/examination': { title: '答题', taps: ['微笑回应'] },
  'html/OA/examination2': { title: '答题', taps: ['.question-head', '3 秒', '.card-foot .btn'] },
  'html/OA/examination3': { title: '答题', params: { clock_type: '上班' }, taps: ['3 秒'] },
  'html/OA/attendance_application': { title: '补打申请', user: manager, params: missed },
  'html/OA/attendance_add': { title: '补签', params: { clock_type: '下班', date: day(-1) }, taps: ['忘记签到'] },
  'html/OA/attendance_application_info': [
    { title: '补打记录', user: office, params: (db) => ({ id: makeUp(db, '3002', '0').id, state: -1 }) },
    {
      name: 'agreed',
      title: '补打记录',
      // Here the page gets a whole application instead of an id, so the record's fields are
      // renamed to those the page reads. A `kind` of "上班" becomes `'0'`, and "下班" becomes `'1'`.
      params(db) {
        const { id, scheduleId, kind } = makeUp(db, clerkId, '1');
        return {
          application: {
            id,
            planshiftdetailId: scheduleId,
            userId: clerkId,
            clockType: kind === '上班' ? '0' : '1',
            shiftId: '1',
          },
        };
      },
    },
  ],
  'html/OA/bsc_attendce': [
    { title: '办事处打卡', user: office },
    { name: 'reason', title: '办事处打卡', user: office, taps: ['.clock-button'] },
    { name: 'records', title: '办事处打卡', user: 'supervisor', params: { date: day(-1) }, taps: ['打卡记录'] },
  ],
  'html/OA/bsc_kq': { title: '办事处考勤', user: office, taps: ['[aria-label="上个月"]', '.day[tap]:has(.day-flag)'] },
  'html/OA/user_bsc_attendce': {
    title: '打卡情况',
    user: office,
    // Skips two users and takes the third, with id, name and photo from the same record. With
    // fewer than three users, or no office, the destructuring throws.
    params: ({ users: [, , { id, name, photo }], offices: [own] }) => ({
      user_id: id,
      user_name: name,
      user_img: photo,
      office_id: own.id,
      office_name: own.name,
      date: day(-2),
    }),
  },
  'html/OA/depot_attendce': [
    { title: '巡店打卡', user: 'supervisor', params: { depot_id: '101' } },
    { name: 'records', title: '巡店打卡', user: 'supervisor', params: { depot_id: '101', date: day(-1) }, taps: ['打卡记录'] },
    { name: 'no position', title: '巡店打卡', user: 'supervisor', params: { depot_id: '107' } },
  ],

  'html/depot/attend_record': [
    { title: '店铺考勤', user: manager, params: { date: day(-3) } },
    {
      name: 'store',
      title: '店铺考勤',
      user: manager,
      // The page is handed the store itself, not its id, so the first store's fields are put under
      // their `department_` names.
      params: ({ stores: [{ name, contact, mobile, address, picture }] }) => ({
        depot_info: {
          department_name: name,
          department_contact: contact,
          department_mobile: mobile,
          department_add: address,
          department_ico: picture,
        },
      }),
    },
  ],
  'html/depot/depot_arrange': [
    { title: '排班', user: manager },
    { name: 'next month', title: '排班', user: manager, taps: ['[aria-label="下个月"]', '.day[tap]'] },
  ],
  'html/depot/arrange_query': { title: '排班查询' },
  'html/depot/depot_kq': { title: '考勤记录', user: office },
  'html/depot/depot_kq_clerk': { title: '排班人数', user: office, params: { depot_id: '101', date: day().slice(0, 7) } },
  'html/depot/bd_sp': { title: '补打申请审批', user: manager },
  'html/depot/kq_sq': { title: '考勤申请', user: manager, params: { rightBtnText: '申请记录' } },
  'html/depot/kq_sq_user': { title: '指定审批人', user: manager },
  'html/depot/kq_sq_ls': { title: '申请记录' },
  'html/depot/kq_sq_xq': { title: '申请详情', params: (db) => special(db, '0') },
  'html/depot/kq_sp': [
    { title: '考勤申请审批', user: manager },
    { name: 'filter', title: '考勤申请审批', user: manager, taps: ['筛选', '[val="61"]'] },
  ],
  'html/depot/kq_sp_xq': [
    { title: '申请详情', user: manager, params: (db) => special(db, '0') },
    { name: 'refused', title: '申请详情', user: manager, params: (db) => special(db, '2') },
  ],
};
