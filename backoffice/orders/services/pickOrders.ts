import { pageOf } from '../../server/paging';
import { storeClerks } from '../../cashier/bills/clerks';
import { stockOf } from '../../goods/shelves';
import { byId } from '../../server/lookup';
import { type Ask, type Handler, Refusal, service } from '../../server/service';
import { finishPicking, handOver, openStates, pickLineRows, pickOrderOf, scanPiece, stateNames, sumOf } from '../picking';
import { addressOf, courierName } from '../rows';
import type { PickOrder } from '../tables/pickOrders';

const answer = (name: string, keys: string, handler: Handler) =>
  service(`Hux.ECKelo.API.dll/Hux.ECKelo.API/${name}`, { form: 'invoke', keys }, handler);

const isOpen = ({ state }: PickOrder) => openStates.includes(state);
const yes = (is: boolean) => (is ? '1' : '0');

function orderRow(ask: Ask, order: PickOrder) {
  const { state, consignee } = order;
  const isAccepted = state === 'toPick' || state === 'toShip';
  return {
    PICKSUB_ID: order.id,
    ORDER_CODE: order.orderCode,
    STATE_NAME: stateNames[state],
    ORDER_DATE: order.orderedAt,
    LIMIT_DATE: isOpen(order) ? order.dueAt : '',
    source_name: order.source,
    sumprice: sumOf(order),
    CLIENT_NAME: consignee.contact,
    CLIENT_MOBILE: consignee.tel,
    CLIENT_ADDRESS: addressOf(consignee),
    BILL_ORDER_REMARK: order.orderRemark,
    bill_client_remark: order.clientRemark,
    LOGISTICS_ID: order.courierId,
    LOGISTICS_NAME: courierName(ask.db, order.courierId),
    SHIP_ID: order.courierNo,
    IS_ACCPET: yes(state === 'toAccept'),
    IS_PRINTORDER: yes(state === 'toPick'),
    IS_PRINTKD: yes(state === 'toShip' && !order.isWaybillPrinted),
    IS_CHECK: yes(state === 'toPick'),
    IS_SEND: yes(state === 'toShip'),
    IS_REJECT: yes(state === 'toAccept'),
    IS_RETUTNKF: yes(isAccepted),
    ALLOW_EDITLOGISTICS: yes(isOpen(order) && !order.isCourierFixed),
    SUBLIST: pickLineRows(ask, order),
  };
}

answer('EC_Output_DepotPickList', 'pageIndex pageSize department_id state=-1 logistics=-1', (ask) => {
  const orders = ask.db.pickOrders
    .filter(({ storeId, state }) => storeId === ask.text('department_id') && state !== 'rejected')
    .sort((one, other) => Number(isOpen(other)) - Number(isOpen(one)) || other.orderedAt.localeCompare(one.orderedAt));
  return pageOf(ask, orders, (order) => orderRow(ask, order), 0);
});

service(
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotSkuStockInfo',
  { form: 'invoke', keys: 'department_id clothing_id' },
  (ask) => ({
    stocknums: stockOf(ask.db, ask.text('department_id'), ask.text('clothing_id')).onHand,
  }),
);

answer('EC_Upd_DepotPickAccpet', 'picksub_id', (ask) => void (pickOrderOf(ask, 'toAccept').state = 'toPick'));
answer('EC_Upd_DepotPickPrintOrder', 'picksub_id', (ask) => void (pickOrderOf(ask).isOrderPrinted = true));

answer('EC_Output_DepotPickClothingById', 'department_id picksub_id', (ask) => pickLineRows(ask));

answer('EC_Upd_DepotPickClothingScan', 'picksub_id clothing_id scan_nums=1 cut_nums', (ask) => {
  const order = pickOrderOf(ask, 'toPick');
  scanPiece(ask.db, order, ask.text('clothing_id'));
  order.parcels = ask.number('cut_nums') || 1;
});

answer('EC_Upd_DepotPickScanSure', 'picksub_id', (ask) => {
  const order = pickOrderOf(ask, 'toPick');
  finishPicking(order);
  return [orderRow(ask, order)];
});

answer('EC_Upd_DepotPickPrintLogistics', 'picksub_id logistics_id ship_id', (ask) => {
  pickOrderOf(ask, 'toShip').isWaybillPrinted = true;
});

answer('EC_Output_DepotPickLogistics', 'picksub_id', (ask) => {
  const { courierNo, clerkId } = pickOrderOf(ask);
  return [{ SHIP_ID: courierNo, SEND_USER_ID: clerkId }];
});

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_ClertListByDepot', { form: 'invoke', keys: 'department_id' }, ({ db, text }) =>
  storeClerks(db, text('department_id')).map(({ id, name }) => ({ CLERK_ID: id, CLERK_NAME: name })),
);

answer('EC_Output_LogisticsList', 'depot_id', ({ db }) =>
  db.couriers.map(({ id, name }) => ({ LOGISTICS_ID: id, LOGISTICS_NAME: name })),
);

function chosenCourier({ db, text }: Ask): string {
  const courier = byId(db.couriers, text('logistics_id'));
  if (!courier) throw new Refusal('请先选择物流公司');
  return courier.id;
}

answer('EC_Upd_DepotPickLogistics', 'picksub_id logistics_id', (ask) => {
  const order = pickOrderOf(ask, ...openStates);
  if (order.isCourierFixed) throw new Refusal('顾客已指定物流公司，不能修改');
  order.courierId = chosenCourier(ask);
});

answer('EC_Upd_DepotPickSendSure', 'picksub_id ship_id logistics_id send_user_id', (ask) => {
  const order = pickOrderOf(ask, 'toShip');
  const courierId = chosenCourier(ask);
  handOver(ask.db, order, ask.text('send_user_id'), 'shipped');
  Object.assign(order, { courierId, courierNo: ask.text('ship_id') });
});

service(
  'mira-service-bills/api/bills/omnichannel/lading/submit',
  { form: 'microservice POST JSON', keys: 'clerk_id picksub_id depot_id client_name client_tel remark' },
  (ask) => {
    const order = pickOrderOf(ask, 'toShip');
    handOver(ask.db, order, ask.text('clerk_id'), 'collected');
    const pickup = { name: ask.text('client_name'), tel: ask.text('client_tel'), remark: ask.text('remark') };
    Object.assign(order, { pickup, courierNo: '' });
  },
);

answer('EC_Output_OrderDtlByPicksubId', 'department_id picksub_id', (ask) => pickLineRows(ask));
answer('EC_Output_PickCancelRemark', 'department_id picksub_id', ({ db }) =>
  db.rejectReasons.map((name) => ({ CANCEL_NAME: name })),
);

answer('EC_Upd_BackTodoByPickDtl', 'department_id picksub_id data_json{ BILL_ID CLOTHING_ID DEPOT_ID REJECT_REASON }', (ask) => {
  const order = pickOrderOf(ask, ...openStates);
  const entries: Record<string, string>[] = ask.json('data_json');
  const reasons = order.lines.map(({ skuId }) => entries.find((entry) => entry.CLOTHING_ID === skuId)?.REJECT_REASON);
  if (reasons.includes(undefined)) throw new Refusal('配货单只能整单退回');
  order.lines.forEach((line, at) => (line.rejectReason = reasons[at]!));
  order.state = 'rejected';
});
