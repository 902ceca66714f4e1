import { answer } from '../../runtime/callbacks';
import { ask } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { getGoldreward } from '../community/gold';

/** The outcome of a phone call, or the record of a message. */
interface Contact {
  /** Length of a call. */
  seconds?: number;
  times?: number;
  /** The text of the message. */
  maintain_content?: string;
  [field: string]: any;
}

const kinds = { phone: 'onPhoneCallDone', sms: 'onSendSmsDone', wx: 'onSendWxDone' };

/**
 * Lets the user contact members with a prepared text. Ids and phone numbers are in the same order, each joined with
 * ",". The opened page shows the `vip_name` in `extras`. It also records the contact, unless `extras` has the `task_id`
 * to which the contact belongs. If the user leaves without a contact, the callback isn't called.
 */
const contactBy =
  (type: keyof typeof kinds) =>
  async (
    vip_ids: string,
    vip_phones: string,
    callback?: ((contact: Contact) => unknown) | null,
    extras?: Record<string, any> | null,
  ): Promise<Contact | undefined> => {
    const name = 'choose_sms_template';
    const contact = await ask<Contact>({
      url: 'base',
      name,
      inWindow: true,
      eventName: kinds[type],
      params: { title: '话术模版', content: 'html/vip/choose_sms_template', type, ...extras, vips: vip_ids, vip_ps: vip_phones },
    });
    if (!contact) return undefined;
    answer(callback, contact);
    device.windows.close(name);
    void getGoldreward({ type: '1011', sub_type: '10110001' }, () => {});
    return contact;
  };

export const sendVipPhone = contactBy('phone');
export const sendVipSms = contactBy('sms');
export const sendVipWx = contactBy('wx');

/** Opens a page for sending an SMS to any phone numbers, joined with ",". */
export const toSendSms = (phone: string, sms_content?: string, name?: string): void =>
  VekApiUI.openWindow('base', 'send_sms', { title: '发短信', content: 'html/UI/phone_sms', phone, name, sms_content });
