// What can be had of a style, and what is there already: shown beside the quantities of a request.
import { type ServerRecord } from 'core';
import { text } from 'kit';
import type { LineKeys } from '../shared/matrix';
import type { Params } from '../shared/changes';
import { ownStore } from './_user';

/** Where the stock of a style can be looked up: a code, and what it is sent for one. */
export interface StockPane {
  name: string;
  service: string;
  query: (line: Pick<LineKeys, 'style_id' | 'stylever_id'>) => Params;
  /** What is said when that fails without a reason. */
  failed: string;
  /** Which rows of the reply count. */
  takes?: (row: ServerRecord) => boolean;
}

export const companyStock = (set_department_id: () => string): StockPane => ({
  name: '公司库存',
  service: 'BA7O',
  query: ({ style_id, stylever_id }) => ({
    style_id,
    stylever_id,
    department_id: ownStore(),
    set_department_id: set_department_id(),
  }),
  failed: '查询可补库存失败',
});

export const storeStock: StockPane = {
  name: '店铺库存',
  service: 'B7B3',
  query: ({ style_id, stylever_id }) => ({ style_id, stylever_id, get_department_id: ownStore() }),
  failed: '查询店铺库存失败',
  takes: (row) => text(row, 'SORT') === '总库存',
};

const plain = (name: string) => name.replace(/[[\]]/g, '');

/** Whether a row of stocks is that of a colour. Some rows tell only its name, with or without its code in brackets. */
export const isOfColor = (stock: ServerRecord, id: string, name: string): boolean =>
  text(stock, 'COLOR_ID') ? text(stock, 'COLOR_ID') === id : plain(text(stock, 'COLOR')) === plain(name);
