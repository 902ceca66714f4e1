/** An omni-channel order has two families of services: one knows it as a pick order, the other as a sub-order. */
export const ofPickOrder = 'Hux.ECKelo.API.dll/Hux.ECKelo.API';
export const ofSubOrder = 'Vek.Q71.API.dll/Vek.Q71.API';

/** The send dialog changes a courier on the server at once, also when nothing is sent after all. */
export const courierChanged = 'onPickOrderCourierChanged';
