/*
 * Adds counts for message types 1006 and 1010 to the shared `counters`, for store users only, with
 * the ids that `who()` gives.
 */
import { getYearsRange, isStoreUser } from 'core';
import { request } from 'kit';
import { counters, who } from './_counts';

const mobile = 'mira-service-mobile/api/mobile';

Object.assign(counters, {
  '1006': {
    isFor: isStoreUser,
    // Without a range of years nothing is asked, and the count is reported as failed, with an
    // empty message.
    async load() {
      const years = await getYearsRange();
      if (!years) return { success: false, msg: '', data: undefined };
      const { depot_id: depotId, user_id: userId } = who();
      const params = { date: years.join(','), depotId, userId, whStatus: '0', content_type: 'application/json' };
      return request(`${mobile}/vip365/index/count`, params);
    },
  },
  '1010': {
    isFor: isStoreUser,
    load: () => request(`${mobile}/vipwh/count`, { depotId: who().depot_id, clerkId: who().user_id }),
  },
} satisfies typeof counters);
