import { $, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, number, rowsOf } from 'kit';
import { fill } from '../_box';

/** The text in a search box, trimmed and in capitals. The box then shows it like that too. */
export function searchKeyOf(selector: string): string {
  const [box] = $<HTMLInputElement>(selector);
  fill(box, box.value.trim().toUpperCase());
  return box.value;
}

/**
 * Lists the stores that a service finds by these filters. Answers a function that searches anew with the filters of that moment.
 */
export function listStores(service: string, filters: () => object): () => void {
  let searched = filters();
  const stores = list({
    pageSize: 15,
    query: ({ page, size }) => ({ pageIndex: page, pageSize: size, ...searched }),
    async service(params) {
      const result = await VekApi.invokeV3JavaPage(`miraBillsOmniChannelService.Presale.${service}`, params);
      // In the reply of a paged service the rows lie in an inner `data`, beside the counts.
      const data = Vek.getJson(result.data?.data);
      const v1 = Array.isArray(data.v1) ? rowsOf(data.v1) : [];
      // The count in the rows is more reliable than the reply's `total`.
      return { ...result, data: { v1, total: number(v1[0], 'querycount') || number(data, 'total') } };
    },
  });
  return () => {
    searched = filters();
    stores.reload();
  };
}

export function answerStore(store: ServerRecord): void {
  VekApiUI.answer(store);
  device.windows.close();
}
