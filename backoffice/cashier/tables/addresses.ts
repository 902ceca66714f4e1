import { tables } from '../../server/database';

/** The receiver of goods, and the address. */
export interface Address {
  contact: string;
  tel: string;
  province: string;
  city: string;
  district: string;
  street: string;
}

/** How the goods of a bill reach the customer when other stores send them. */
export interface Delivery extends Address {
  /** "0" by courier, "1" picked up at the bill's store, "2" at another one. */
  mode: string;
  /** The one who pays the courier: "0" the sender, "1" the receiver, "-1" not recorded. */
  freightPayer: string;
  pickupContact: string;
  pickupTel: string;
  pickupStoreId: string;
  remark: string;
}

export interface ReceivingAddress extends Address {
  id: string;
  /** Empty: a walk-in customer's address, which belongs to the bill for which it was entered. */
  memberId: string;
  billId: string;
}

declare module '../../server/database' {
  interface Database {
    receivingAddresses: ReceivingAddress[];
  }
}

const streets = ['文华路18号3幢502室', '人民路200号A座1106'];

tables({
  receivingAddresses: (db) =>
    db.members.slice(0, 36).flatMap(({ id: memberId, name: contact, mobile: tel, province, city, district }, at) =>
      streets.slice(at < 12 ? 0 : 1).map((street, nth) => ({
        id: `5${memberId}${nth}`,
        memberId,
        billId: '',
        contact,
        tel,
        province,
        city,
        district,
        street,
      })),
    ),
});
