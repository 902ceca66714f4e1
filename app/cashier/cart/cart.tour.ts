/*
 * Supplies the openings with which a tour shows the cart's pop-up pages, once for a shop sale and
 * once for a presale. inBothFolders turns each short page name into two addresses and calls its
 * builder with the mode of the folder. Where a page needs a bill, the builder fills one in the
 * tour's records and passes on its id.
 */
import { cashierLine } from '../../../backoffice/cashier/bills/lines';
import type { Ask } from '../../../backoffice/server/service';
import type { Opening, Openings, Records } from '../../../tools/tour';
import { filledBill } from '../tour';

/** The same opening for a sale's page and a presale's. */
export function inBothFolders(pages: Record<string, (mode: number) => Opening | Opening[]>): Openings {
  const folders = { shop: 0, presale: 2 };
  // With keep_order this gives html/shop/keep_order built with mode 0 and html/presale/keep_order
  // built with mode 2.
  return Object.fromEntries(
    Object.entries(folders).flatMap(([folder, mode]) =>
      Object.entries(pages).map(([name, open]) => [`html/${folder}/${name}`, open(mode)]),
    ),
  );
}

/** A bill's lines as the server sends them. */
export const linesOf = (db: Records, bill: Records['bills'][number]) =>
  bill.lines.map((line) => cashierLine({ db, user: db.users[0] } as Ask, bill, line));

export const openings = inBothFolders({
  keep_order: (mode) => ({
    params(db) {
      // Mode 0 is falsy, so the shop's bill gets the first member and the presale's bill an empty
      // memberId.
      const bill = Object.assign(filledBill(db, mode), { memberId: mode ? '' : db.members[0].id });
      return { bill_id: bill.id, department_id: '101' };
    },
  }),
  keep_order_list: () => ({ title: '取单', params: { department_id: '101' } }),
  select_shop_activity: () => ({
    params: ({ mallActivities }) => ({
      shop_activities: mallActivities.slice(0, 3).map(({ id, name }) => ({ P0320_ID: id, ACTION_NAME: name })),
    }),
  }),
  bindShopActivity: (mode) => ({
    params(db) {
      const bill = filledBill(db, mode);
      return { skus: linesOf(db, bill), bill_id: bill.id, department_id: '101' };
    },
  }),
  // The codes come from the position: '' for the prompt, then '11', '12' and '13'. The default
  // '12' is therefore 偏小, and inputVal has to name the same entry.
  select_rate_or_return: () => ({
    params: {
      textTitle: '打折退货原因明细',
      textData: ['请选择', '偏大', '偏小', '袖长不合适'].map((dict_name, at) => ({ dict_code: at ? `1${at}` : '', dict_name })),
      textDefault: '12',
      inputVal: '偏小',
      valueName: 'dict_code',
      valueTextName: 'dict_name',
      modalOpacity: 0.5,
    },
  }),
});
