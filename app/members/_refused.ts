import type { RequestResult, ServerRecord } from 'core';
import { request } from 'kit';

/**
 * How `save` looks up a change that rules out another, which was still possible before: it has arrived when this service
 * refuses the other by now.
 */
export const refusedNow = (service: string, params: ServerRecord) => ({
  async service(): Promise<RequestResult<boolean>> {
    const { success, unanswered } = await request(service, params);
    return { success: !unanswered, msg: '', data: !success };
  },
  found: ({ data }: RequestResult): boolean => data,
});
