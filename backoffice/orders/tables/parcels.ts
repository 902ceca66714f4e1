/*
 * Supplies the courier table and makes up consignees and parcel numbers for the demo's deals and
 * pick orders. The courier ids tie these together, since they also begin the parcel numbers.
 */
import type { Address } from '../../cashier/tables/addresses';
import { mobileNumber, personName } from '../../clerks/names';
import { tables } from '../../server/database';
import type { Random } from '../../server/random';

interface Courier {
  /** The courier's id, with which the numbers of its parcels begin. */
  id: string;
  name: string;
}

declare module '../../server/database' {
  interface Database {
    couriers: Courier[];
  }
}

export const couriers: Courier[] = [
  { id: 'SF', name: '顺丰速运' },
  { id: 'ZT', name: '中通快递' },
  { id: 'YT', name: '圆通速递' },
  { id: 'YD', name: '韵达快递' },
  { id: 'EM', name: '邮政EMS' },
];

// The database gets its own copy, so changes to its rows don't reach the exported list, which the
// parcel tracing reads directly.
tables({ couriers: () => structuredClone(couriers) });

const streets = [
  ['浙江省', '杭州市', '拱墅区', '莫干山路'],
  ['浙江省', '宁波市', '鄞州区', '中兴路'],
  ['江苏省', '苏州市', '姑苏区', '干将东路'],
  ['安徽省', '合肥市', '蜀山区', '潜山路'],
  ['福建省', '厦门市', '思明区', '湖滨南路'],
  ['湖南省', '长沙市', '岳麓区', '金星中路'],
] as const;

/**
 * The room number joins floor, "0" and flat: floor 15 and flat 2 give 1502.
 */
export function someConsignee(chance: Random): Address {
  const [province, city, district, road] = chance.pick(streets);
  return {
    contact: personName(chance, '2'),
    tel: mobileNumber(chance, chance.between(5000, 9000)),
    province,
    city,
    district,
    street: `${road}${chance.between(12, 480)}号${chance.between(1, 12)}幢${chance.between(2, 18)}0${chance.between(1, 4)}室`,
  };
}

/**
 * The id must come first, because `answerCourier` recognizes the courier by how the number begins.
 */
export const someParcelNumber = (chance: Random, courierId: string) => `${courierId}${chance.between(1e11, 9e11)}`;
