// The stocks of a style, shown beside the quantities of a request: what can be had, and what is there already.
import { type ServerRecord } from 'core';
import { text } from 'kit';
import type { LineKeys } from '../shared/matrix';
import type { Params } from '../shared/changes';
import { ownStore } from './_user';

/** A place whose stock of a style can be looked up: the service's code, and its parameters for a style. */
export interface StockPane {
  name: string;
  service: string;
  query: (line: Pick<LineKeys, 'style_id' | 'stylever_id'>) => Params;
  /** The message when that fails without a reason. */
  failed: string;
  /** Whether a row of the reply counts. All rows do unless told otherwise. */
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

/** Whether a row of stocks belongs to a colour. Some rows have only the colour's name, with or without its code in brackets. */
export const isOfColor = (stock: ServerRecord, id: string, name: string): boolean =>
  text(stock, 'COLOR_ID') ? text(stock, 'COLOR_ID') === id : plain(text(stock, 'COLOR')) === plain(name);
