// The pick orders again, for pages that a store message opens: their calls name an order by the id of its sub-order.
import { type Handler, Refusal, service } from '../../server/service';
import { finishPicking, isInStock, openStates, pickLineRows, pickOrderOf, scanPiece, stateNames, sumOf } from '../picking';
import { addressOf, courierName } from '../rows';
import type { PickOrder, PickState } from '../tables/pickOrders';

/**
 * Puts the common path and the `billsub_id` key in front, so each call below names only the keys
 * it adds.
 */
const answer = (name: string, keys: string, handler: Handler) =>
  service(`Vek.Q71.API.dll/Vek.Q71.API/${name}`, { form: 'invoke', keys: `billsub_id ${keys}` }, handler);

/**
 * The `Record` type makes the compiler demand a number for a new state. Shipped and collected
 * orders share 3, so only `STATE_NAME` tells them apart.
 */
const steps: Record<PickState, number> = { toAccept: 0, toPick: 1, toShip: 2, shipped: 3, collected: 3, rejected: -1 };

const consigneeRow = ({ consignee }: PickOrder) => ({
  CLIENT_NAME: consignee.contact,
  CLIENT_MOBILE: consignee.tel,
  CLIENT_ADDRESS: addressOf(consignee),
});

answer('Q71_Output_FCOrderDetails', '', (ask) => {
  const order = pickOrderOf(ask);
  // The answer is a list even though it holds one order. The reject reason is kept on the lines,
  // and the first speaks for the order because a rejection writes the same text to each; an order
  // without lines would fail here.
  return [
    {
      BILLSUB_STATE: steps[order.state],
      PICKSUB_ID: order.id,
      STATE_NAME: stateNames[order.state],
      ORDER_CODE: order.orderCode,
      ORDER_DATE: order.orderedAt,
      SOURCE_NAME: order.source,
      SUMPRICE: sumOf(order),
      BILL_ORDER_REMARK: order.orderRemark,
      BILL_CLIENT_REMARK: order.clientRemark,
      LOGISTICS_ID: order.courierId,
      LOGISTICS_NAME: courierName(ask.db, order.courierId),
      SHIP_ID: order.courierNo,
      REJECT_REASON: order.lines[0]!.rejectReason,
      ...consigneeRow(order),
    },
  ];
});

answer('Q71_Output_FCOrderStyleList', '', (ask) => ({ data: pickLineRows(ask) }));
answer('Q71_Output_OrderUserInfo', '', (ask) => consigneeRow(pickOrderOf(ask)));
answer('Q71_Output_FCScanAcceptOrders', 'pageIndex pageSize', (ask) => ask.page(pickLineRows(ask), 0));

answer('Q71_Updtae_FCScanOrder', 'clothing_id', (ask) =>
  scanPiece(ask.db, pickOrderOf(ask, 'toAccept'), ask.text('clothing_id')),
);

/** The clerk has checked the goods by scanning every piece, so picking is finished too. */
answer('Q71_Input_FCScanAcceptOrders', '', (ask) => {
  const order = pickOrderOf(ask, 'toAccept');
  // All lines are checked before anything changes, so one missing piece refuses the whole order
  // and no part of it is accepted.
  if (!order.lines.every((line) => isInStock(ask.db, order, line))) throw new Refusal('有商品无库存，不能接单');
  finishPicking(order);
});

answer('Q71_Update_OrderReject', 'reject_reason', (ask) => {
  const order = pickOrderOf(ask, ...openStates);
  // The reason goes on every line, as the order itself has no field for it.
  // `Q71_Output_FCOrderDetails` relies on this when it reads only the first line.
  for (const line of order.lines) line.rejectReason = ask.text('reject_reason');
  order.state = 'rejected';
});
