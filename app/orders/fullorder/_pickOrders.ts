import type { ServerRecord } from 'core';
import { type LookUp, request, rowsOf, text } from 'kit';
import { ownStore } from '../_user';
import { ofPickOrder } from './_services';

/** The pick orders of the user's store, in all states and with all couriers. The server counts its pages from 0. */
export const pickOrders = {
  service: `${ofPickOrder}/EC_Output_DepotPickList`,
  pageSize: 10,
  query: (page: number) => ({ pageIndex: page - 1, pageSize: 10, department_id: ownStore(), state: -1, logistics: -1 }),
};

export const linesOfPickOrder = (picksub_id: string) => ({
  service: `${ofPickOrder}/EC_Output_OrderDtlByPicksubId`,
  query: { department_id: ownStore(), picksub_id },
});

/** Looks for an order in the list, which no longer has it once it was handed back. */
const finding = (picksub_id: string, found: (order?: ServerRecord) => boolean | undefined): LookUp => ({
  async service() {
    for (let page = 1; ; page++) {
      const result = await request(pickOrders.service, pickOrders.query(page));
      const orders = rowsOf(result.data);
      const order = orders.find((one) => text(one, 'PICKSUB_ID') === picksub_id);
      if (!result.success || order || orders.length < pickOrders.pageSize) return { ...result, data: order };
    }
  },
  found: ({ data }: { data?: ServerRecord }) => found(data),
});

/**
 * Finds out whether a step was taken that has got no answer: then it is no longer offered. What has become of an order that
 * has gone nobody can tell: a colleague may have handed it back.
 */
export const hasTaken = (picksub_id: string, step: 'IS_ACCPET' | 'IS_CHECK' | 'IS_SEND'): LookUp =>
  finding(picksub_id, (order) => order && text(order, step) !== '1');

/** The same for an order that the store hands back. One that can't be handed back any more was sent meanwhile. */
export const isHandedBack = (picksub_id: string): LookUp => finding(picksub_id, (order) => !order);
