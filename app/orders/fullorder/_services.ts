/** An omni-channel order has two families of services: one knows it as a pick order, the other as a sub-order. */
export const ofPickOrder = 'Hux.ECKelo.API.dll/Hux.ECKelo.API';
export const ofSubOrder = 'Vek.Q71.API.dll/Vek.Q71.API';

/** Tells the list that an order may not be as it shows it, though no page has answered. */
export const orderChanged = 'onPickOrderChanged';
