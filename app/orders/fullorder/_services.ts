import { type LookUp, recordOf, text } from 'kit';

/** An omni-channel order has two families of services: one knows it as a pick order, the other as a sub-order. */
export const ofPickOrder = 'Hux.ECKelo.API.dll/Hux.ECKelo.API';
export const ofSubOrder = 'Vek.Q71.API.dll/Vek.Q71.API';

/** Finds out by a sub-order's state what has become of a step without an answer: 0 waits to be accepted, 3 has left. */
export const subOrderIs = (billsub_id: string, isSuch: (state: string) => boolean): LookUp => ({
  service: `${ofSubOrder}/Q71_Output_FCOrderDetails`,
  params: { billsub_id },
  found({ data }) {
    const state = text(recordOf(data), 'BILLSUB_STATE');
    return state ? isSuch(state) : undefined;
  },
});

/** Tells the list that an order may not be as it shows it, though no page has answered. */
export const orderChanged = 'onPickOrderChanged';
