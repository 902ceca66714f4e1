// The days on which an inspector did something at a store.
import { listIn, type RequestResult, type ServerRecord } from 'core';
import { rowsOf, text, worded } from 'kit';

export const failure = '获取签到记录失败';

/** Asks for the days of a month, `query_date`, for the calendar, and remembers what was done on each. */
export function createDays(service: string) {
  const done = new Map<string, ServerRecord>();
  return {
    on: (day: string): ServerRecord | undefined => done.get(day),

    async load(query: ServerRecord): Promise<RequestResult> {
      const result = await worded(service, failure)(query);
      if (!result.success) return result;
      // Forgets the month's former days, because some may have been deleted.
      for (const day of done.keys()) if (day.startsWith(query.query_date)) done.delete(day);
      for (const one of rowsOf(listIn(result.data))) done.set(text(one, 'date_time'), one);
      return { ...result, data: [...done.keys()] };
    },
  };
}
