/** An omni-channel order has two families of services: one treats it as a pick order, the other as a sub-order. */
export const ofPickOrder = 'Hux.ECKelo.API.dll/Hux.ECKelo.API';
export const ofSubOrder = 'Vek.Q71.API.dll/Vek.Q71.API';

/** The event that tells the list to read its orders anew, even when no page has answered it. */
export const orderChanged = 'onPickOrderChanged';
