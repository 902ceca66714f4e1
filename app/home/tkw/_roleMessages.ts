import { definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime, text } from 'kit';
import { isLoggedIn } from '../_viewer';

const told = new Set<string>();

/** Tells a clerk when the company has given her another role. */
export const roleMessages = definePage({
  /** Checks once for a new message. While a message is open there are no checks, because a second message would cover it. */
  ZWJS: oneAtATime(async () => {
    if (!isLoggedIn()) return;
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/show/rolemsg', {}, null, false);
    const id = text(data, 'MSG_ID');
    if (!id || told.has(id)) return;
    told.add(id);
    const name = 'index_my_tkw_gold_award';
    const params = { eventName: `${name}_eventName_${Date.now()}`, data: text(data, 'MSG_REMARK') };
    await VekApiUI.ask({ url: 'html/common/gold_award', name, params });
  }),

  async checkRoleMsg() {
    await roleMessages.ZWJS();
    setTimeout(roleMessages.checkRoleMsg, 10_000);
  },
});
