/*
 * Decides which operations a manager is offered for a clerk in the list, and which page carries
 * each one out. The clerk's record goes through the condition of every menu entry, and those that
 * hold become buttons marked with their op. That op is also the key in operationPages; an
 * operation without an entry there, such as a call, needs no page from this table.
 */
import { html, type Markup, type ServerRecord } from 'core';
import { flag, number, text } from 'kit';
import { me } from '../_person';

export const hasLeft = (clerk: ServerRecord): boolean => flag(clerk, 'CLERK_LEAVE');
/**
 * Any state other than 1 counts as disabled.
 */
export const isEnabled = (clerk: ServerRecord): boolean => number(clerk, 'CLERK_STATE') === 1;

const hasMobile = (clerk: ServerRecord) => text(clerk, 'CLERK_MOBILE') !== '';
const isOnDuty = (clerk: ServerRecord) => !hasLeft(clerk);
/** Excludes the manager herself, who is in the list too, so that she can't lock herself out. */
const isColleague = (clerk: ServerRecord) => isOnDuty(clerk) && text(clerk, 'CLERK_ID') !== text(me(), 'USERID');

/**
 * The buttons appear in this order. An enabled colleague with a mobile number gets nine: all but
 * 账号启用 and 恢复在职. After she has left, four remain: call, text message, WeChat and 恢复在职. Enabling
 * and disabling exclude each other.
 */
const menu: [op: string, label: string, icon: string, isOffered: (clerk: ServerRecord) => boolean][] = [
  ['call', '打电话', 'icon-phone', hasMobile],
  ['sms', '发短信', 'icon-sms', hasMobile],
  ['wechat', '发微信', 'icon-wechat', () => true],
  ['clerk_permit', '账号启用', 'icon-success', (clerk) => isOnDuty(clerk) && !isEnabled(clerk)],
  ['clerk_forbid', '账号停用', 'icon-forbid', (clerk) => isColleague(clerk) && isEnabled(clerk)],
  ['clerk_quit', '办理离职', 'icon-logout', isColleague],
  ['clerk_quit_hire', '恢复在职', 'icon-return', hasLeft],
  ['clerk_info', '查看资料', 'icon-file', isOnDuty],
  ['clerk_zwfp', '分配职位', 'icon-clerk', isOnDuty],
  ['clerk_restmm', '重置密码', 'icon-lock', isOnDuty],
  ['store_apply', '调店申请', 'icon-store', isOnDuty],
];

/** The buttons for the operations that are possible with a clerk. */
export const operationsOf = (clerk: ServerRecord): Markup =>
  html`${menu.map(
    ([op, label, icon, isOffered]) =>
      isOffered(clerk) &&
      html`<div class="vek-grid-item" tap="onClerkOpClick" op="${op}">
        <div class="vek-grid-item-ico"><i class="icon-vek-grid-item ${icon}"></i></div>
        <div class="vek-grid-item-text">${label}</div>
      </div>`,
  )}`;

/** The pages for operations. Each page gets the clerk's record. */
export const operationPages: Record<string, [window: string, title: string, content: string]> = {
  clerk_dis: ['clerk_shit', '班次调整', 'html/clerk/shit'],
  clerk_forbid: ['clerk_forbid', '账号停用', 'html/clerk/forbid'],
  clerk_quit: ['clerk_quit', '办理离职', 'html/clerk/quit'],
  clerk_quit_hire: ['clerk_quit_hire', '恢复在职', 'html/clerk/quit_hire'],
  clerk_zwfp: ['clerk_zwfp', '职位分配', 'html/clerk/zwfp'],
  clerk_restmm: ['clerk_restmm', '重置密码', 'html/clerk/restmm'],
  store_apply: ['store_apply', '调店申请', 'html/user/store_apply'],
};
