import { VekApiUI, VekWX } from 'core';

// The phone's own apps show the text and its receivers, and say whether it was sent. A text that was not sent doesn't count as a
// contact.

export async function sendSmsByPhone(numbers: string[], text: string): Promise<boolean> {
  const sent = await device.phone.sms({ numbers, text });
  if (!sent.ok && !sent.cancelled) void VekApiUI.showToast(sent.error || '发送短信失败');
  return sent.ok;
}

/** The clerk chooses the receiver in WeChat. */
export async function sendByWeChat(text: string): Promise<boolean> {
  const sent = await VekWX.shareText(text, 'session');
  if (sent && !sent.success) void VekApiUI.showToast(sent.msg);
  return sent?.success === true;
}
