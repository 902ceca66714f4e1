import { $, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, number, rowsOf } from 'kit';
import { fill } from '../_box';

/** What stands in a search box, as it is sent and then shown. */
export function searchKeyOf(selector: string): string {
  const [box] = $<HTMLInputElement>(selector);
  fill(box, box.value.trim().toUpperCase());
  return box.value;
}

/** Lists the stores that a service finds by these filters. Answers what searches anew, with the filters as they are then. */
export function listStores(service: string, filters: () => object): () => void {
  let searched = filters();
  const stores = list({
    pageSize: 15,
    query: ({ page, size }) => ({ pageIndex: page, pageSize: size, ...searched }),
    async service(params) {
      const result = await VekApi.invokeV3JavaPage(`miraBillsOmniChannelService.Presale.${service}`, params);
      // A paged call has the reply's own data inside its counts.
      const data = Vek.getJson(result.data?.data);
      const v1 = Array.isArray(data.v1) ? rowsOf(data.v1) : [];
      // The count in the rows is the better one.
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
