/*
 * Builds the fixed table of message and to-do kinds and picks the list that belongs to an edition.
 * The entries are made with `type`, which fills in the parameters and the colour they have in
 * common. `base` is the general list, and the lists of single editions are derived from it by
 * leaving out, changing or appending entries. This happens once, when the module is loaded, so
 * callers of `typesOf` share the same arrays and entries.
 */
import { Dates, type Edition, type ServerRecord } from 'core';

/** A kind of message or to-do. A user's copy also holds what the server says of it, in small letters. */
export interface MsgMenuItem extends ServerRecord {
  msg_type_id: string;
  msg_type_name: string;
  msg_type_remark: string;
  /** "html/…" is shown in the window shell, "widget://…" is a window's own page, "https://…" a web page. */
  page_address: string;
  icon: string;
  bg_color: string;
  /** The parameters of that page. */
  attr: ServerRecord;
  /** Of a user's copy: "1" switched on, "0" off. */
  state?: string;
}

/**
 * `params` can replace the `state` of "1", but the id is written last, so no parameter can replace
 * that. An entry with another colour overrides it on the result, as 1017 does.
 */
const type = (id: string, name: string, remark: string, page_address: string, icon: string, params = {}): MsgMenuItem => ({
  msg_type_id: id,
  msg_type_name: name,
  msg_type_remark: remark,
  page_address,
  icon,
  bg_color: '#ff9822',
  attr: { state: '1', ...params, msg_type_id: id },
});

const ownWindow = (page: string) => `widget://html/${page}.html`;

const month = Dates.getCurMonthRange(new Date());
/**
 * Cuts off the first five characters, so that 2025-06-30 becomes 06-30. The range stays that of
 * the month in which the module was loaded.
 */
const [first, last] = [month.start, month.end].map((day) => day.slice('yyyy-'.length));

const base = [
  type('1002', '月指标完成', '查看每月指标完成情况', 'html/target_month', 'icon-ec26'),
  type('1003', '本月生日会员', '本月生日会员', ownWindow('msg/vip_month_birth'), 'icon-ec22', {
    hide_birth: '1',
    birthday_beg: first,
    birthday_end: last,
  }),
  type('1006', '365服务会员', '365服务维护任务的会员', ownWindow('msg/365vip'), 'icon-ec23'),
  type('1007', '返单计划会员', '待审批返单计划', ownWindow('msg/choose_plan_sp'), 'icon-ec24'),
  type('1008', '新品', '新品推荐，找亮点', 'html/style/style_new', 'icon-f712'),
  type('1009', '感动计划会员', '待审批感动计划', ownWindow('msg/gd_plan'), 'icon-ec25'),
  type('1012', '学习任务', '最新的学习任务', 'html/study/task_list', 'icon-eb43'),
  type('1013', '计划巡店整改任务', '巡店检查发现有需要整改的项', 'html/check_depot/recheck_list', 'icon-ec48', {
    check_type: '0',
  }),
  type('1014', '计划巡店整改审核', '店铺已整改待核实', 'html/check_depot/recheck_list', 'icon-ec50', { check_type: '1' }),
  type('1015', '自由巡店整改任务', '待整改问题', 'html/check_depot/inspect_list', 'icon-ec49', { query_type: '0' }),
  type('1016', '自由巡店消息', '未查看巡查问题', 'html/check_depot/inspect_list', 'icon-ec52', { query_type: '1' }),
  {
    ...type('1017', '会员归属店铺转移记录', '近7天的会员归属店铺转移记录', 'html/vip/vip_transfer', 'icon-ee48'),
    bg_color: 'rgba(209, 177, 178, 1)',
  },
  type('1018', '1分钟任务卡', '1分钟任务卡', 'html/task/task_card', 'icon-eb43'),
  type('1019', '商场活动通知', '商场活动审批通过通知', 'html/promotion/mall/list', 'icon-f912'),
  type('1020', '线上测试', '线上测试', 'html/study/online_test', 'icon-eb43', {
    rightBtnIcon: [{ icon: 'icon-eb27', val: 'state_filter', type: '0', text: '待完成' }],
  }),
  type('1010', '会员维护任务', '最新的会员维护任务', 'html/task/list', 'icon-ee31'),
];

const reassignment = type('1011', '会员归属修改', '导购离职后会员归属修改任务', 'html/task/list_exclerk', 'icon-ed22');
/**
 * Takes the place of 1003 in a list. The entry from `base` has to be left out there, or the id
 * would occur twice.
 */
const birthdaysInList = type('1003', '本月生日会员', '本月生日会员', 'html/vip/vip_manage', 'icon-ec22', {
  hide_birth: '1',
  birthdayDate_beg: first,
  birthdayDate_end: last,
});

const without = (...ids: string[]) => base.filter(({ msg_type_id }) => !ids.includes(msg_type_id));
/**
 * Copies only the entry with this id, so the one in `base` stays as it was.
 */
const changed = (types: MsgMenuItem[], id: string, change: Partial<MsgMenuItem>) =>
  types.map((one) => (one.msg_type_id === id ? { ...one, ...change } : one));

/**
 * For example, "tkw" drops eight of the sixteen entries and appends 1011, which makes nine.
 */
const ofEditions: Partial<Record<Edition | '', MsgMenuItem[]>> = {
  tkw: [...without('1002', '1003', '1006', '1007', '1008', '1009', '1017', '1019'), reassignment],
  jov: changed(base, '1020', { msg_type_name: '学习答题', msg_type_remark: '学习答题' }),
  wum: [...base, reassignment],
  vuq: [
    ...changed(without('1003', '1007', '1009'), '1010', { bg_color: '#5ed2ab' }),
    { ...birthdaysInList, bg_color: '#39aefe' },
  ],
};

export const typesOf = (edition: Edition | '' = ''): MsgMenuItem[] => ofEditions[edition] ?? base;
