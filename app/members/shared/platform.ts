import { Brel, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf } from 'kit';
import type { Care } from './care';

// One edition writes to members through its platform, with a template that the clerk chooses. Each way answers what was
// sent, or nothing when nobody got it. Meanwhile the page is covered: a second tap would write to them again.

/** `receivers` says whom the platform is to write to: card numbers, or a record with more than these. */
export async function sendSmsByPlatform(receivers: (template: ServerRecord) => string | ServerRecord): Promise<Care | undefined> {
  const template = await Brel.chooseSmsTemplate();
  if (!template) return undefined;
  VekApiUI.loader.show();
  const { success, data } = await Brel.sms!.sendSms(receivers(template), template.content);
  const isSent = success && rowsOf(data).some(({ messageId }) => messageId);
  return isSent ? { wh_type: '1', wh_content: template.content } : undefined;
}

export async function sendWxByPlatform(open_id: string, fields: ServerRecord = {}): Promise<Care | undefined> {
  const template = await Brel.chooseWxMsgTemplate();
  if (!template) return undefined;
  const { template_id, data } = template;
  VekApiUI.loader.show();
  const sent = await Brel.wx!.sendTemplateMessage({ ...fields, ...template, template_id, data, open_id });
  return sent.length ? { wh_type: '2', wh_content: VekApi.getJson(VekApi.getJson(data).keyword1).value } : undefined;
}
