import { type RequestResult, type ServerRecord, VekApi } from 'core';
import { request, rowsOf, text } from 'kit';

const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DemandReturn_QueryDetail';

interface Asked {
  department_id: string;
  /** 1: the store wants more of the goods; 2: it gives them back. */
  op_type: string;
  stycolver_id: string;
}

interface Marked {
  /** How many the store has marked of each SKU. */
  wanted: ServerRecord[];
  /** The store's stock of these SKUs. */
  stocks: ServerRecord[];
}

export const skuIdOf = (sku: ServerRecord): string => text(sku, 'CLOTHING_ID');

/** The marked sizes of a style colour, with the store's stock. When one of them can't be read, answers the failed reply. */
export async function askMarked(asked: Asked): Promise<Marked | RequestResult> {
  const [wanted, stocks] = await Promise.all([
    request((params) => VekApi.invoke(service, params, null, false), asked),
    request((params) => VekApi.stock.getStocks(params), { stycolver_id: asked.stycolver_id }),
  ]);
  const failure = [wanted, stocks].find(({ success }) => !success);
  return failure ?? { wanted: rowsOf(wanted.data), stocks: rowsOf(stocks.data) };
}
