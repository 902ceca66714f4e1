import { Dates, type RequestResult } from 'core';
import { request } from 'kit';

/** A service whose failures have these words where the server gives none. */
export const failingWith =
  (words: string, service: string) =>
  async (params: Record<string, unknown>): Promise<RequestResult> => {
    const result = await request(service, params);
    return { ...result, msg: result.msg || words };
  };

/** The day of a time as "yyyy-MM-dd"; empty when it is none. */
export function dayOf(time: string | Date): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'yyyy-MM-dd') : '';
}

export const today = (): string => dayOf(new Date());
