import { Brel, type ServerRecord, VekApi } from 'core';
import { rowsOf, save, text } from 'kit';
import type { Care } from './care';

// One edition writes to members through its platform, with a template that the clerk chooses. Each function answers what was
// sent, or undefined when nobody got it.

/**
 * The platform's own functions tell the clerk how it went. If no answer came, the clerk is asked before the same message is sent
 * again.
 */
const send = (service: Parameters<typeof save>[0]['service'], params: ServerRecord) =>
  save({ service, params, failed: () => '', unsure: () => {} });

/** `receivers` says to whom the platform writes: card numbers, or a record that has more than these. */
export async function sendSmsByPlatform(receivers: (template: ServerRecord) => string | ServerRecord): Promise<Care | undefined> {
  const template = await Brel.chooseSmsTemplate();
  if (!template) return undefined;
  const message = { receivers: receivers(template), content: template.content };
  const sent = await send(({ receivers: to, content }) => Brel.sms!.sendSms(to, content), message);
  const isTaken = rowsOf(sent?.data).some(({ messageId }) => messageId);
  return isTaken ? { wh_type: '1', wh_content: template.content } : undefined;
}

/** `reached` has the WeChat ids of the members whose message the platform has accepted. */
export async function sendWxByPlatform(
  open_id: string,
  fields: ServerRecord = {},
): Promise<{ care: Care; reached: string[] } | undefined> {
  const template = await Brel.chooseWxMsgTemplate();
  if (!template) return undefined;
  const { template_id, data } = template;
  const message = { ...fields, ...template, template_id, data, open_id };
  const sent = await send(() => Brel.wx!.sendTemplateMessage(message), message);
  return (
    sent && {
      care: { wh_type: '2', wh_content: VekApi.getJson(VekApi.getJson(data).keyword1).value },
      reached: rowsOf(sent.data).map((one) => text(one, 'open_id')),
    }
  );
}
