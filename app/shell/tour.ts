/*
 * Describes how the tour opens each page: with which title and parameters, from which other page,
 * in which edition, and with or without a user. Templates can't stand alone, so their entries name
 * a page to start from, and the footers share a helper that passes the footer's name to the
 * window.
 */
import type { Opening, Openings } from '../../tools/tour';

/** Shows a footer in the standard window, below a page that doesn't use it. */
const footer = (footer_name: string, more = {}): Opening => ({
  from: 'error/error',
  title: '页脚',
  params: { footer_name, ...more },
});
/**
 * Passed in as a parameter because the register page is opened directly here.
 */
const codeInfo = { CODEID: '1', DEPARTMENTID: '101', USERTYPE: '2', USERTYPEVALUE: '导购', userCode: '3099' };

/**
 * The keys are page paths. A list opens the same page once for each entry, told apart by `name`,
 * as with the login for a first start and for a switch of user. `user: null` opens a page with
 * nobody logged in.
 */
export const openings: Openings = {
  // These two pages open the main window by themselves, as when the app starts.
  root: {},
  start: {},
  index: {},
  base: { params: { title: '窗口', content: 'error/error' } },
  'error/error': { title: '会员' },

  'html/login/index': [
    { name: 'first', user: null },
    { name: 'switch', params: { relog: true } },
  ],
  'html/login/forget_pass': { user: null, title: '忘记密码' },
  'html/login/enter_code': { user: null, edition: 'tkw', title: '邀请码' },
  'html/login/register': { user: null, edition: 'tkw', title: '用户注册', params: { codeInfo } },
  'html/login/register_kqf': { user: null, title: '注册' },

  'html/templates/header': { from: 'error/error', title: '页眉', params: { rightBtnIcon: 'icon-f311' } },
  'html/templates/index_my_menu': { from: 'html/index_my' },
  'html/templates/choose_vip_coupon_footer': footer('choose_vip_coupon_footer'),
  'html/templates/foot_commit_btn': footer('foot_commit_btn'),
  'html/templates/foot_confirm_btn': footer('foot_confirm_btn', { footerSureBtnText: '提交' }),
  'html/templates/foot_select_btn': footer('foot_select_btn'),
  'html/templates/footer_comment_praise_share': footer('footer_comment_praise_share'),
  'html/templates/photoshow_filter_footer': footer('photoshow_filter_footer'),
  'html/templates/presale_shop_cart_footer': footer('presale_shop_cart_footer'),
  'html/templates/shop_cart_footer': footer('shop_cart_footer'),
  'html/templates/ui_depot_selected_footer': footer('ui_depot_selected_footer'),
  'html/templates/ui_depot_selected_footer_v2': footer('ui_depot_selected_footer_v2'),
};
