/*
 * Turns a member's record into the values that this edition's row shows: the notices, one line of
 * facts and whether a call is offered. Facts that don't apply are passed on as an empty string or
 * false.
 */
import { Dates, html, isStoreUser, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';
import { phoneOf } from '../../_facts';
import { clerkOf, factsLine } from '../../shared/memberRow';
import { noticesOf } from '../../shared/notices';

/** For a mark that is set, the server sends "是", "1" or the mark's own name. */
const isMarked = (member: ServerRecord, field: string, mark: string) => [mark, '是', '1'].includes(text(member, field));

/** Without notices from the server, the birthday is shown. */
function noticesIn(member: ServerRecord): unknown[] {
  // An array is returned as it is, even an empty one. `getMonth` counts from 0, hence the + 1:
  // 1990-03-07 gives "生日:3-7".
  const notices = VekApi.getVal(member, 'VIP_NOTICES', '1');
  if (Array.isArray(notices)) return notices;
  const birthday = VekApi.getDate(text(member, 'birthday'));
  return birthday ? [`生日:${birthday.getMonth() + 1}-${birthday.getDate()}`] : [];
}

export function fields(member: ServerRecord): ServerRecord {
  const last = VekApi.getDate(text(member, 'vip_lastbuy_date'));
  // An open ID is enough, even when `isWechatVip` says "否".
  const isOnWechat = isMarked(member, 'isWechatVip', '微信会员') || text(member, 'vip_openid') !== '';
  return {
    VIP_NOTICES: html`${noticesOf({ VIP_NOTICES: noticesIn(member) })}`,
    last: '',
    vip_state: '',
    more: factsLine(
      last ? `消费 ${Dates.format(last, 'yyyy-MM-dd')}` : '',
      clerkOf(member),
      isOnWechat && '微信',
      isMarked(member, 'isTMailVip', '天猫会员') && '天猫',
    ),
    canCall: isStoreUser() && phoneOf(member) !== '',
  };
}
