import type { RequestResult, ServerRecord } from 'core';
import { request } from 'kit';

/** Asks a service only once for each month or day. After a failure it asks again. */
export function rememberReplies(service: Parameters<typeof request>[0]) {
  let replies = new Map<string, RequestResult>();
  return {
    /** The reply for a month or day; undefined until it has come. */
    of: (time: string): RequestResult | undefined => replies.get(time),

    async ask(time: string, params: ServerRecord): Promise<RequestResult> {
      // A reply that comes only after `forget` may be old, so it isn't kept with the new ones.
      const kept = replies;
      const result = kept.get(time) ?? (await request(service, params));
      if (result.success) kept.set(time, result);
      return result;
    },

    forget: () => void (replies = new Map()),
  };
}
