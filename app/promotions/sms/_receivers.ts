import { html, type RequestResult, type ServerRecord } from 'core';
import { flag, number, oneOrMany, request, text } from 'kit';
import { describeMember, factsLine } from '../../members/shared/memberRow';
import { noticesOf } from '../../members/shared/notices';

export const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';

/** How many members the message goes to. */
export async function countReceivers(msg_id: string): Promise<RequestResult<{ count: number }>> {
  const result = await request(`${mobileApi}/Mobile_Output_MsgVipNum`, { msg_id });
  return { ...result, data: { count: number(oneOrMany(result.data)[0], 'NUM') } };
}

/** No service takes a member out of the message again. */
export const isAdded = (member: ServerRecord): boolean => flag(member, 'ISSELECTED');

/** What the row of somebody who gets an SMS shows. */
export function receiverFields(member: ServerRecord): ServerRecord {
  const birthday = text(member, 'BIRTH_INFO');
  const notices = birthday ? noticesOf({ VIP_NOTICES: [birthday] }) : noticesOf(member);
  return {
    ...describeMember(member),
    VIP_NOTICES: html`${notices}`,
    VIP_CHECKED: isAdded(member) ? 'checked disabled' : '',
    more: factsLine(isAdded(member) && '已加入待发短信'),
  };
}
