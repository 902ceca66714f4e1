import { VekApiUI, VekWX } from 'core';
import { covered, keepOpen } from 'kit';

// A text that was not sent doesn't count as a contact.

export async function sendSmsByPhone(numbers: string[], text: string): Promise<boolean> {
  // Who left meanwhile would have sent a message of which there is no record.
  const sent = await covered(keepOpen(() => device.phone.sms({ numbers, text, silent: true }), { mustEnd: true }));
  if (!sent.ok) void VekApiUI.showToast(sent.error);
  return sent.ok;
}

/** The clerk chooses the receiver in WeChat. */
export async function sendByWeChat(text: string): Promise<boolean> {
  const sent = await VekWX.shareText(text, 'session');
  if (sent && !sent.success) void VekApiUI.showToast(sent.msg);
  return sent?.success === true;
}
