import { html, type RequestResult, type ServerRecord } from 'core';
import { flag, number, oneOrMany, request, text } from 'kit';
import { describeMember } from '../../members/shared/memberRow';
import { noticesOf } from '../../members/shared/notices';

export const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';

/** The number of members who get the message. */
export async function countReceivers(msg_id: string): Promise<RequestResult<{ count: number }>> {
  const result = await request(`${mobileApi}/Mobile_Output_MsgVipNum`, { msg_id });
  return { ...result, data: { count: number(oneOrMany(result.data)[0], 'NUM') } };
}

/** Whether the member was added to the message. There is no service for removing her again. */
export const isAdded = (member: ServerRecord): boolean => flag(member, 'ISSELECTED');

/** The fields of a member's row in the lists of receivers. */
export function receiverFields(member: ServerRecord): ServerRecord {
  const birthday = text(member, 'BIRTH_INFO');
  const notices = birthday ? noticesOf({ VIP_NOTICES: [birthday] }) : noticesOf(member);
  return {
    ...describeMember(member),
    VIP_NOTICES: html`${notices}`,
    VIP_CHECKED: isAdded(member) ? 'checked disabled' : '',
  };
}
