import { pageOf } from '../../server/paging';
import type { Bill, BillLine } from '../../cashier/tables/selling';
import { detailRow } from '../../community/photoshows/rows';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { courierName, saleDetail, saleRow, soldLineRow } from '../rows';
import { channelLineOf, findSale, newestFirst, waitsForChannel, waitsForStore } from '../sales';
import type { Deal } from '../tables/deals';

const shop = 'keloBrelService.service.wechatshop';

function dealOf({ db, text }: Ask): Deal {
  const deal = byId(db.deals, text('billId'));
  if (!deal) throw new Refusal('成交单不存在');
  return deal;
}

/** The bills of a clerk's deals, by `queryType`: "1" the clerk has to ship, "2" other stores have to ship, "3" all. */
function billsOf(ask: Ask, type: string): Bill[] {
  const { db, text } = ask;
  return db.deals
    .filter(({ clerkId, storeId }) => clerkId === text('clerkId') && storeId === text('depotId'))
    .filter((deal) => (type === '1' ? waitsForStore(db, deal) : type !== '2' || waitsForChannel(deal)))
    .map(({ id }) => byId(db.bills, id)!)
    .filter(({ code }) => ask.matches(code))
    .sort(newestFirst);
}

function dealLineRow(ask: Ask, bill: Bill, line: BillLine) {
  const deal = byId(ask.db.deals, bill.id);
  const byChannel = channelLineOf(deal, line);
  const { ordersub_nums: pieces, ordersub_ssum: amount, ...row } = soldLineRow(ask, bill, line);
  return {
    ...row,
    channelSubNum: byChannel ? pieces : 0,
    channelSubSsum: byChannel ? amount : 0,
    channelStateNote: byChannel ? (byChannel.parcel ? '已发货' : '待发货') : '',
    localSubNum: byChannel ? 0 : pieces,
    localSubSsum: byChannel ? 0 : amount,
    localState: byChannel ? '' : deal?.shipment ? '2' : '1',
    sendPlace: row.sent_name || row.department_name,
  };
}

const ofClerk = { form: 'invoke', keys: 'clerkId depotId invoiceId', search: 'invoiceId' } as const;

service(`${shop}.QueryClerkShareDealService`, { ...ofClerk, keys: `pageIndex pageSize queryType ${ofClerk.keys}` }, (ask) =>
  pageOf(ask, billsOf(ask, ask.text('queryType')), (bill) => ({
    ...saleRow(ask, bill, dealLineRow),
    bill_id: bill.id,
    photoshow_id: byId(ask.db.deals, bill.id)!.photoShowId,
  })),
);

service(`${shop}.QueryClerkShareDealNumsService`, ofClerk, (ask) => ({
  pendingNum: billsOf(ask, '1').length,
  channelPendingNum: billsOf(ask, '2').length,
  totalNum: billsOf(ask, '3').length,
}));

service(
  `${shop}.QueryClerkShareSaleDetailService`,
  {
    form: 'invoke',
    keys: 'orderId invoiceId',
    whose: { orderId: 'bill', invoiceId: 'anybody: it is searched for within the sale' },
  },
  (ask) => {
    const bill = findSale(ask.db, ask.text('orderId'));
    return bill ? saleDetail(ask, bill, dealLineRow) : { endanju: null };
  },
);

service(`${shop}.QueryDretailLogisticInfoService`, { form: 'invoke', keys: 'billId' }, (ask) => {
  const { id, consignee, remark, shipment } = dealOf(ask);
  return {
    billId: id,
    billCnee: consignee.contact,
    billCneeTel: consignee.tel,
    billCneeProvince: consignee.province,
    billCneeCity: consignee.city,
    billCneeArea: consignee.district,
    billCneeAddr: consignee.street,
    billCneeRemark: remark,
    billLogisticsCode: shipment?.courierId ?? '',
    billLogisticsName: courierName(ask.db, shipment?.courierId),
    billLogisticsBillid: shipment?.courierNo ?? '',
    billLogisticsRemark: shipment?.remark ?? '',
    billLogisticsPhoto: shipment?.photos.join() ?? '',
    commitDate: shipment?.shippedAt ?? '',
  };
});

service(
  `${shop}.UpdateWechatDretailInfoLogisticService`,
  {
    form: 'invoke',
    keys: 'billId billLogisticsBillid billLogisticsCode billLogisticsName billLogisticsRemark billLogisticsPhoto',
    whose: { billLogisticsBillid: 'anybody: it is the courier’s number' },
  },
  (ask) => {
    const deal = dealOf(ask);
    if (!waitsForStore(ask.db, deal)) throw new Refusal('该订单已处理');
    deal.shipment = {
      courierId: ask.text('billLogisticsCode'),
      courierNo: ask.text('billLogisticsBillid'),
      remark: ask.text('billLogisticsRemark'),
      photos: ask.list('billLogisticsPhoto'),
      shippedAt: now(),
    };
  },
);

service(
  'keloBrelService.service.photoshow.QueryPhotoShowForDretailService',
  { form: 'invoke', keys: 'photoshowId', whose: { photoshowId: 'anybody: customers see it too' } },
  ({ db, text }) => {
    const show = byId(db.photoShows, text('photoshowId'));
    if (!show) return {};
    const { photoes: PHOTOES, ...row } = detailRow(db, show);
    return { ...row, PHOTOES };
  },
);
