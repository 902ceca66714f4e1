/*
 * Maps the path of a page to the user, title, parameters and taps it is opened with. An entry is
 * plain data, except that `params` may be a function that gets the records, so that a page can
 * show a clerk who is in them. Pages that are opened in several ways have an array, whose openings
 * differ in `name`. The helpers above the table build the shapes that several entries share.
 */
import type { Opening, Openings, Records } from '../../tools/tour';

/**
 * Entries that leave `user` out don't fall back to this constant here; they carry no user at all.
 */
const user = 'manager';
const footer_file = 'html/clerk/clerk_save_footbtn';

/** A clerk's record, as the list passes it on. */
function clerkOf({ users }: Records, hasLeft = false) {
  // The first user whose `hasLeft` is strictly equal wins, so the order of `users` decides who is
  // shown. Without a match the destructuring throws, as `!` only quiets the type check.
  const { id, name, mobile, sex, photo } = users.find((one) => one.hasLeft === hasLeft)!;
  return {
    CLERK_ID: id,
    CLERK_NAME: name,
    CLERK_MOBILE: mobile,
    CLERK_SEX: sex,
    USER_IMG: photo,
    SHIFT_ID: '2',
    SHIFT_NAME: '晚班',
  };
}

/**
 * The clerk is looked up when `params` is called, because no records are at hand while the table
 * is built.
 */
const onClerk = (title: string): Opening => ({ user, title, params: (db) => ({ clerk: clerkOf(db) }) });
/**
 * `name` falls back to the id, which is enough while a page has one opening per id. 8403 opens the
 * same page twice, as `form` and as `positions`.
 */
const onApplication = (title: string, applyId: string, name = applyId): Opening => ({ name, user, title, params: { applyId } });

const add: Opening = { user, title: '添加导购', params: { footer_file, footer_class: 'clerk_add_footbtn' } };

/**
 * `from` repeats the key of another entry, so renaming such a key means changing both places.
 */
export const openings: Openings = {
  'html/clerk/list': {
    user,
    title: '导购管理',
    params(db) {
      // `filter` makes a new array but keeps the same user objects, so this changes the record in
      // `db` itself. Index 3 is the fourth user of store 101; with fewer than four, the assignment
      // throws.
      db.users.filter(({ storeId }) => storeId === '101')[3].enabled = false;
      return { rightBtnIcon: 'icon-f311' };
    },
    taps: ['.slide-ico'],
  },
  'html/clerk/list_tkw': { user, title: '导购管理', params: { type: '1', rightBtnText: '调店申请记录' }, taps: ['.slide-ico'] },
  'html/clerk/add': add,
  'html/clerk/clerk_save_footbtn': { ...add, from: 'html/clerk/add', taps: ['班次'] },
  'html/clerk/info': [
    { name: 'edit', user, title: '导购详情', params: { clerk_id: '3001', footer_file, footer_class: 'clerk_update_footbtn' } },
    { name: 'read', user, title: '导购详情', params: { clerk_id: '3001', edit_able: '0' } },
  ],
  'html/clerk/quit': onClerk('办理离职'),
  'html/clerk/quit_hire': { user, title: '恢复在职', params: (db) => ({ clerk: clerkOf(db, true) }) },
  'html/clerk/forbid': onClerk('账号停用'),
  'html/clerk/restmm': onClerk('重置密码'),
  'html/clerk/shit': onClerk('班次调整'),
  'html/clerk/zwfp': onClerk('职位分配'),
  'html/clerk/share': { user, title: '分享账号', params: (db) => ({ clerk: { ...clerkOf(db), USER_PASSWORD: '0' } }) },
  'html/clerk/invite_code': { title: '我的二维码' },
  'html/clerk/changeStore': { title: '导购换店' },
  'html/commission_month_receive': { title: '本月领奖' },

  'html/settings': [
    { name: 'manager', user, title: '设置' },
    { name: 'supervisor', user: 'supervisor', title: '设置' },
  ],
  'html/settings_v2': { title: '设置' },
  'html/settings/app_download_qr': { title: 'APP下载二维码' },
  'html/userinfo_edit': { title: '个人资料' },
  'html/user/settings': { user: 'office', title: '个人信息' },
  'html/user/settings_tkw': { user, title: '个人信息' },
  'html/user/index': [
    { name: 'clerk', title: '个人资料' },
    { name: 'office', user: 'office', title: '个人资料' },
  ],
  'html/user/index_kqf': { title: '个人资料' },
  'html/user/edit_pass': { title: '修改密码', params: { mustChange: '1', showRelogBtn: 1 } },
  'html/user/reset_pass': { user, title: '店铺用户', params: { user: { user_id: '3001', user_name: '林静怡' } } },
  'html/user/change_mobile': { title: '更换手机号' },
  'html/user/user_vip_code': {
    title: '我的二维码',
    params: { showShare: true, rightBtnIcon: [{ icon: 'icon-f410', val: 'save' }] },
  },
  'html/user/invitation_code': { user, title: '我的邀请码' },
  'html/user/msg_menu_setting': { title: '消息设置' },
  'html/user/msg_medal_setting': { title: '我的勋章' },
  'html/user/medal/medal_modal': { from: 'html/user/msg_medal_setting', title: '我的勋章', taps: ['学习时长'] },
  'html/user/medal/statistical_rules': { title: '统计规则' },

  'html/user/store_apply': onClerk('调店申请'),
  'html/user/store_confirm': [
    { name: 'waiting', user, title: '调店申请确认', params: { type: 1 } },
    { name: 'made', user, title: '调店申请记录', params: { type: 0 }, taps: ['已确认'] },
  ],
  'html/user/store_apply_confirm': onApplication('调店申请确认', '8505'),
  'html/user/store_apply_detail': onApplication('调店申请详情', '8503'),
  'html/user/depot_user_check': { user, title: '店铺用户审核' },
  'html/user/user_register_check': [
    onApplication('用户注册审核', '8403', 'form'),
    { ...onApplication('用户注册审核', '8403', 'positions'), taps: ['职位', '收银员'] },
  ],
  'html/user/user_apply_detail': [
    onApplication('用户申请详情', '8401', 'passed'),
    onApplication('用户申请详情', '8402', 'failed'),
  ],
  'html/user/depot_user_list': { user, title: '店铺用户' },
};
