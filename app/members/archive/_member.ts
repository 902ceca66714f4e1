import { type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { readFirst, recordOf, request, save } from 'kit';
import type { FieldValue } from '../shared/fieldRows';

/** The member whom the archive is about. */
export const vip_id = String(device.page.params.vip_id ?? '');

/** How some services want to be told who she is. */
export const aboutMember = () => ({ vipcode: vip_id, vip_id, depot_id: VekApi.getLoginUser().DEPARTID });

/** Opens a page about her that tells this page when it has changed something. */
export const openEntry = (window: string, title: string, content: string, more?: ServerRecord): void =>
  VekApiUI.openWindow('base', window, {
    title,
    content,
    wName: device.page.window,
    fName: device.page.frame,
    vip_id,
    ...more,
  });

/** Such a page's events go to the page that opened it. */
export const onEntryChange = (event: string, call: () => void) =>
  VekApiUI.addEventCallback(event, call, device.page.window, device.page.frame);

interface FieldChange {
  service: string;
  params: ServerRecord;
  value: string;
  /** What the field had when it was read. */
  known: string;
  /** Where the field is read, and what it has in the record that is found there. */
  kept: { service: string; params: ServerRecord; read(record: ServerRecord): FieldValue };
  failure: string;
  /** Why it failed stands that long. */
  time: number;
}

/** A day is written in two ways. */
const isSame = (one: string, other: string): boolean => one.trim().replaceAll('.', '-') === other.trim().replaceAll('.', '-');

/** Asks before a save replaces what a colleague has written in the field since it was read. */
export async function mayReplace(known: string, now: FieldValue, value: string): Promise<boolean> {
  if (isSame(now.value, known) || isSame(now.value, value)) return true;
  const msg = `同事刚把这一项改为“${now.shown || '未填写'}”，仍要保存吗？`;
  return (await VekApiUI.confirmPop({ msg, sureText: '仍要保存' })) === true;
}

/** Saves one field, if it can be read and the person means to replace what stands there by now. */
export async function saveField(change: FieldChange): Promise<RequestResult | undefined> {
  const { service, params } = change.kept;
  const result = await readFirst(() => request(service, params), change.failure);
  if (!result) return undefined;
  const now = change.kept.read(recordOf(result.data) ?? {});
  return (await mayReplace(change.known, now, change.value)) ? writeField(change) : undefined;
}

/** Saves it without a look at what stands there. */
export const writeField = ({ service, params, value, kept, failure, time }: Omit<FieldChange, 'known'>) =>
  save({
    service,
    params,
    lookUp: { ...kept, found: ({ data }) => isSame(kept.read(recordOf(data) ?? {}).value, value) },
    repeatable: true,
    failed(reason) {
      void VekApiUI.showToast(reason || failure, time);
      return '';
    },
  });
