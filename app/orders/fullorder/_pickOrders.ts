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
