/*
 * Answers the calls of the member tab: the list, its count, the sort orders and the choice of
 * receivers for a waiting group message. List, count and message share the conditions of the tab,
 * so they go through the same helpers.
 */
import { addReceivers, waitingMessage } from '../../../promotions/sms/waiting';
import { service } from '../../../server/service';
import { tabQuery } from '../../keys';
import { inTab, testOf } from '../inTab';
import { audience, inOrder, isFound, orderNames, pageOf } from '../listing';

service('keloBrelService.service.vip.VipNewHomePageQueryService', { form: 'invoke', keys: `${tabQuery} role_id?` }, (ask) => {
  return pageOf(ask, inOrder(ask, inTab(ask)));
});

service(
  'keloBrelService.service.vip.QueryVipHomePageNumsService',
  { form: 'invoke', keys: 'depot_id vip_extend_id menu_type query_type query_type_sub role_id?' },
  (ask) => audience(ask).filter(testOf(ask)).length,
);

// A sort code is the name's position in `orderNames`, so moving a name there changes its code.
service('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort', { form: 'invoke', keys: '' }, () =>
  orderNames.map((sort_name, code) => ({ sort_code: String(code), sort_name, sort_type: '1' })),
);

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_SendMsgVipByCond',
  { form: 'invoke', keys: 'msg_id clerk_id cond keyf_word', whose: { msg_id: 'groupMessages' } },
  (ask) => {
    // The condition comes in `cond` here. The receivers are worked out from it and the search on
    // the server; the page sends no member ids.
    const isKind = testOf(ask, ask.text('cond'));
    const found = audience(ask).filter((member) => isFound(ask, member) && isKind(member));
    addReceivers(
      waitingMessage(ask),
      found.map(({ id }) => id),
    );
  },
);
