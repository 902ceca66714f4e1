import { api } from '../../runtime/api';
import { answer } from '../../runtime/callbacks';
import type { LegacyResult, RequestResult, ServerRecord } from '../../runtime/types';
import { showToast } from '../../ui/toast';

export type Callback<T> = ((value: T) => unknown) | null;
/** Called with true and the answer, or with false and the reason. */
export type Told<T = any> = ((success: boolean, value?: T | string) => unknown) | null;
/** Called with the answer, or with false and the reason. */
export type Given<T> = ((value: T | false, msg?: string) => unknown) | null;

/** The given store, or else the user's own. */
export const storeOf = (depot_id?: string | number | null) => String(depot_id || api.getLoginUser().DEPARTID || '');
export const isDone = ({ status }: { status: unknown }) => String(status) === '1';

export function tell(result: RequestResult, failure: string, callback?: Told): RequestResult {
  result.msg ||= result.success ? '' : failure;
  if (result.success) answer(callback, true, result.data);
  else if (callback === undefined) void showToast(result.msg);
  else answer(callback, false, result.msg);
  return result;
}

export function give<T>(result: RequestResult<T>, callback?: Given<T>): RequestResult<T> {
  if (result.success) answer(callback, result.data);
  else answer(callback, false, result.msg);
  return result;
}

/**
 * Usually every reply that doesn't say "no" counts as a success. Where money is involved, the server must say "yes":
 * otherwise the result is unknown.
 */
export function withVerdict<T>(result: RequestResult<T>): RequestResult<T> {
  const { data, _s_: reply = data }: RequestResult = result;
  const isSaid = (reply?.success ?? null) !== null || Number(reply?.status) > 0;
  return !result.success || isSaid ? result : { ...result, success: false, unanswered: true, msg: '没有收到答复' };
}

/** Turns the answer of an old service into a result. */
export const fromLegacy = (legacy: LegacyResult, data: unknown): RequestResult => ({
  success: isDone(legacy),
  msg: legacy.msg,
  unanswered: legacy.unanswered,
  data,
});

/** A refusal if the record lacks one of these fields; otherwise undefined. */
export function lacking(record: ServerRecord, fields: Record<string, string>): RequestResult | undefined {
  const missing = Object.keys(fields).find((field) => !record[field]);
  return missing ? { success: false, msg: fields[missing]!, data: undefined } : undefined;
}
