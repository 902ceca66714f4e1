/*
 * Asks for an action in a popover and carries it out on a batch of styles. Removal is sent at
 * once, while the two kinds in `types` first need a clerk to be chosen. Giving up at either
 * question yields false before anything is saved.
 */
import { Brel, VekApiUI } from 'core';
import { because, save } from 'kit';

const types: Record<string, string> = { style_main_day: '0', style_main_month: '2' };

const send = async (service: Parameters<typeof save>[0]['service'], params: Record<string, unknown>) =>
  Boolean(await save({ service, params, failed: because('设置失败'), repeatable: true }));

/** Asks which clerks of a store are to recommend these styles, and for how long. True when something has changed. */
export async function feature(styleIds: string[], depot_id: string): Promise<boolean> {
  const action = await VekApiUI.ask<string>({
    url: 'html/popover/style_index_batch',
    name: 'StyleBatchOpChoose',
    eventName: 'onStyleBatchOpChoose',
  });
  const style_ids = styleIds.join();
  if (action === 'style_main_del') return send(Brel.style.setNotStyleMain, { style_ids, depot_ids: depot_id });
  // No answer, or one that `types` lacks, ends in undefined. '0' is a non-empty string, so the
  // day's kind passes the test that follows.
  const type = types[action ?? ''];
  if (!type) return false;
  const eventName = 'onstyleChooseClerkChoosed';
  const chosen = await Brel.chooseClerk({ eventName, choose_type: 'style_main', multi: '1', depot_id, type });
  if (!chosen?.clerk_id) return false;
  return send(Brel.style.setStyleMain, { type, style_id: style_ids, clerk_id: chosen.clerk_id, status: 0 });
}
