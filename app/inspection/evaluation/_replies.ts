import type { RequestResult, ServerRecord } from 'core';
import { request } from 'kit';

/** Asks a service once for each month or day. A failure is asked for again. */
export function rememberReplies(service: Parameters<typeof request>[0]) {
  let replies = new Map<string, RequestResult>();
  return {
    /** What has come for a month or day; undefined before that. */
    of: (time: string): RequestResult | undefined => replies.get(time),

    async ask(time: string, params: ServerRecord): Promise<RequestResult> {
      // What comes only after `forget` may be old.
      const kept = replies;
      const result = kept.get(time) ?? (await request(service, params));
      if (result.success) kept.set(time, result);
      return result;
    },

    forget: () => void (replies = new Map()),
  };
}
