import { Vek, VekApi } from 'core';

// Whoever writes an SMS may leave the page to choose more members, and comes back to a new one. What was written
// belongs to the message until that is sent.

const storeKey = 'sms_draft';

/** Texts by the id of their template; that of a new one is "". */
export type Draft = Record<string, string>;

export function readDraft(msg_id: string): Draft {
  const kept = Vek.getJson(VekApi.storage(storeKey));
  return kept.msg_id === msg_id ? (kept.texts ?? {}) : {};
}

export const keepDraft = (msg_id: string, texts: Draft): void => void VekApi.storage(storeKey, JSON.stringify({ msg_id, texts }));

export const dropDraft = (): void => void VekApi.storage(storeKey, '');
