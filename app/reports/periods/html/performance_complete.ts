import { definePage, type ServerRecord, VekApiUI } from 'core';
import { recordOf, text, worded } from 'kit';
import { dayIn, showDays } from '../_days';
import { showOrders } from '../_orders';
import { askAs, failure } from '../_sales';

const { params } = device.page;
/** The parameters that the page of all channels has used. */
const datas = recordOf(params.datas) ?? {};
const channels: Record<string, string> = { 0: '门店', 1: '会员商城' };

const ask = (what: string) => (asked: ServerRecord) => {
  const service = worded(`mira-service-mobile/api/mobile/allchannelsperfor/sub/${what}`, failure);
  return askAs(text(datas, 'roleId'), (roleId) => service({ ...asked, roleId }));
};

/** The sales of one channel: the orders of a day, or the days of a longer period. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const orders = { service: ask('saleinfo'), query: { ...datas, pageSize: 1000, pageIndex: 1 } };
    const days = { service: ask('completion/sub'), query: { ...datas, pageSize: 366, pageIndex: 1 } };
    // Both requests are sent, but the page shows only one of the replies.
    if (text(datas, 'dateType') === '1') {
      void days.service(days.query);
      return showOrders({ ...orders, goods: 'clothingList', decimals: 2 });
    }
    void orders.service(orders.query);
    showDays({
      title: `${text(datas, 'roleId') === '0' ? '导购' : '本店'}${channels[text(datas, 'queryType')] ?? 'NC订单'}`,
      ...days,
      decimals: 2,
      rate: 'percent',
    });
  },

  toDaySaleDetail(row: ServerRecord) {
    const date = dayIn(row);
    VekApiUI.openWindow('base', `channel_performance${date}`, {
      title: '日目标明细',
      content: 'html/channel_performance',
      date,
      roleId: text(params, 'roleId'),
      dateType: '1',
    });
  },
});
