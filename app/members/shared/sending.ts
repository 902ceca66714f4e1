import { VekApiUI, VekWX } from 'core';

// The phone's own apps show the text and who gets it, and say whether it was sent. What was not sent is no contact.

export async function sendSmsByPhone(numbers: string[], text: string): Promise<boolean> {
  const sent = await device.phone.sms({ numbers, text });
  if (!sent.ok && !sent.cancelled) void VekApiUI.showToast(sent.error || '发送短信失败');
  return sent.ok;
}

/** WeChat asks for the receiver itself. */
export async function sendByWeChat(text: string): Promise<boolean> {
  const sent = await VekWX.shareText(text, 'session');
  if (sent && !sent.success) void VekApiUI.showToast(sent.msg);
  return sent?.success === true;
}
