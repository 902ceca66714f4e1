import { Vek, VekApi } from 'core';

// A clerk may leave the page in the middle of an SMS to choose more members, and then comes to a new page. So the phone keeps
// the texts of a message until it is sent.

const storeKey = 'sms_draft';

/** The typed texts by the id of their template. A new template has the id "". */
export type Draft = Record<string, string>;

export function readDraft(msg_id: string): Draft {
  const kept = Vek.getJson(VekApi.storage(storeKey));
  return kept.msg_id === msg_id ? (kept.texts ?? {}) : {};
}

export const keepDraft = (msg_id: string, texts: Draft): void => void VekApi.storage(storeKey, JSON.stringify({ msg_id, texts }));

export const dropDraft = (): void => void VekApi.storage(storeKey, '');
