import { html, type Markup, type ServerRecord, Vek, VekApi } from 'core';
import { text } from 'kit';
import { clerkOf, factsLine } from '../../members/shared/memberRow';
import { noticesOf } from '../../members/shared/notices';

const isYes = (value: string, word: string) => ['1', '是', word].includes(value);

/** The channels in which the member can be met besides the store. */
function channelsOf(member: ServerRecord): Markup | false {
  const names = [
    (isYes(text(member, 'isWechatVip'), '微信会员') || text(member, 'vip_openid')) && '微信',
    isYes(text(member, 'isTMailVip'), '天猫会员') && '天猫',
  ].filter(Boolean);
  return names.length > 0 && html`${names.map((name) => html`<i class="tag">${name}</i>`)}`;
}

/** The member's state in the task, her clerk, and the channels in which she is met. */
export const taskLine = (member: ServerRecord, state: string): Markup =>
  factsLine(state && html`<b>${state}</b>`, clerkOf(member), channelsOf(member));

/** If the server has no notices about a member, her birthday is shown. */
export function taskNotices(member: ServerRecord): Markup {
  const birthday = VekApi.getDate(text(member, 'birthday'));
  const hasNotices = [Vek.getVal(member, 'VIP_NOTICES', '1') ?? []].flat().length > 0;
  const VIP_NOTICES = birthday && [`生日:${birthday.getMonth() + 1}-${birthday.getDate()}`];
  return html`${noticesOf(hasNotices || !birthday ? member : { VIP_NOTICES })}`;
}
