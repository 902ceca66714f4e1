/*
 * Shows the new styles in a list that is filled in one of two ways: by a search with a condition,
 * or by the goods of a scanned code. Both share one list, whose service looks at `clothingKey` at
 * each request, so handlers change the state first and then reload.
 */
import {
  definePage,
  doShareStyle,
  getParameter,
  onLoginListener,
  onVekOpClick,
  type RequestResult,
  type ServerRecord,
  Vek,
  VekApiUI,
} from 'core';
import { type List, oneOrMany, onPull, recordOf, request, text } from 'kit';
import { styleOperations } from '../../../shared/buttons';
import { scanCode } from '../../../shared/searchBox';
import { arrivalsService, listArrivals, takeKey } from '../../_arrival';
import { ownStore } from '../../_asking';
import { drawOptions, type Option } from '../../_searchBar';

/**
 * The position is the code that is sent as `query_type`: 1 stands for "有库存的商品".
 */
const conditions = ['全部', '有库存的商品', '我关注过的商品'];

let arrivals: List<ServerRecord>;
let filter_condition = 0;
/** The scanned code whose goods replace the list until the next search. */
let clothingKey = '';

/**
 * Brings the reply, whose goods lie one level deeper in `data.data`, into the form that the list
 * reads.
 */
async function lookUp(clothing_id: string): Promise<RequestResult> {
  const service = 'keloBrelService.service.clothing.ClothingIdIstureQueryService';
  const result = await request(service, { depot_id: ownStore(), clothing_id, pageindex: 1, pagesize: 8 });
  return { ...result, data: oneOrMany(result.data?.data) };
}

/** The new styles that the store's clerks are to recommend. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    onPull(() => page.doSearch());
    // Set before the chips and the list are made, since both read it.
    filter_condition = Vek.getFloatValue(getParameter('filter_condition'));
    drawOptions(conditions.map((name, code) => ({ name, val: String(code), isChosen: code === filter_condition })));
    arrivals = listArrivals('0', {
      service: (params) => (clothingKey ? lookUp(clothingKey) : request(arrivalsService, params)),
      query: ({ page: pageindex, size: pagesize, search }) => ({
        pageindex,
        pagesize,
        depot_id: ownStore(),
        queryName: search,
        query_type: filter_condition,
      }),
    });
  },

  // Also run by a pull and by a change of condition, without a key. Each of them therefore ends
  // the display of a scanned code.
  doSearch(key?: string) {
    takeKey(key);
    clothingKey = '';
    arrivals.reload();
  },

  chooseOption({ val }: Option, chip: HTMLElement) {
    onVekOpClick(chip);
    filter_condition = Number(val);
    page.doSearch();
  },

  scan: () => scanCode(page.getScanner),

  // The condition and the search text aren't sent with a scanned code; they count again from the
  // next search.
  getScanner(code: string) {
    clothingKey = code;
    arrivals.reload();
  },

  onStyleOpClick: styleOperations({ share: (goods) => doShareStyle(text(goods, 'stycolver_id')), stockTitle: '补货/退货' }),

  /** Called by the share button, to learn what is shared. */
  async getStyleInfo(stycolver_id: string, callback: (goods?: ServerRecord) => void) {
    VekApiUI.loader.show();
    const { success, data } = await request('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StyleColorListDetail', {
      stycolver_id,
    });
    // Called after a failure too, with undefined, so that the share button gets an answer either
    // way.
    callback(success ? recordOf(data) : undefined);
  },
});
