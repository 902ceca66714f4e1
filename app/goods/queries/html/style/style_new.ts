/*
 * Lists the new styles of the user's store, narrowed by search text and brand groups. A pull, a
 * changed sort order, the filter button and a scanned code all go through doSearch, which takes
 * the key, turns the checked chips into brand_id and reloads the list. The list's query reads
 * brand_id when it runs, so it has to be set before the reload.
 */
import { $, definePage, getParameter, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type List, onPull, sortBar, text } from 'kit';
import { styleOperations } from '../../../shared/buttons';
import { onAreaStock } from '../../../shared/goodsRow';
import { scanCode } from '../../../shared/searchBox';
import { arrivalsService, listArrivals, takeKey } from '../../_arrival';
import { ownStore } from '../../_asking';
import { loadOptions, type Option } from '../../_searchBar';

const all = '全部';
/**
 * Looked up anew at each call, because the chips are loaded while the page is open.
 */
const chips = () => $('.input-con .vek-op');
const isAll = (_: number, chip: HTMLElement) => chip.getAttribute('val') === all;

let arrivals: List<ServerRecord>;
/** The brand groups of the rows that are shown. What is chosen in the panel counts from the next search on. */
let brand_id = '';

/** The new styles of the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => page.doSearch());
    sortBar({
      heads: { 默认: '0', 可配库存: '1', 吊牌价: '2', 本店销量: '3' },
      keptAs: 'index_newStyle_order',
      changed: () => page.doSearch(),
    });
    // Not done through doSearch, which would reload a list that doesn't exist yet.
    takeKey(getParameter('key'));
    arrivals = listArrivals('1', {
      service: arrivalsService,
      query: ({ page: pageindex, size: pagesize, sort, search }) => ({
        pageindex,
        pagesize,
        order_col: sort.by,
        order_type: sort.raise,
        depot_id: ownStore(),
        brand_id,
        query_type: 0,
        user_id: VekApi.getLoginUser().USERID,
        queryName: search,
      }),
    });
  },

  doSearch(key?: string) {
    takeKey(key);
    const chosen = chips().filter('.checked');
    // Chips A and B give "A,B". The "all" chip gives an empty brand_id, and so does a panel with
    // nothing checked.
    brand_id = chosen.is(isAll) ? '' : Array.from(chosen, (chip) => chip.getAttribute('val')).join();
    arrivals.reload();
  },

  onLoadStyleQueryFilterList(isOpen: string) {
    if (isOpen !== '1') return;
    void loadOptions('keloBrelService.service.clothing.DepotByBrandGroupQueryService', { depot_id: ownStore() }, (groups) => [
      { val: all, name: all, isChosen: true },
      ...groups.map((group) => ({
        val: text(group, 'group_code'),
        name: text(group, 'group_name'),
        isChosen: text(group, 'selected') === '1',
      })),
    ]);
  },

  /** "All" and single groups exclude each other. */
  chooseOption({ val }: Option, chip: HTMLElement) {
    // Choosing "all" unchecks each other chip, choosing a group unchecks only "all". Unchecking a
    // chip leaves the others alone, so it can happen that none is checked.
    onVekOpClick(
      chip,
      (isChosen) => isChosen && (val === all ? chips().not(chip) : chips().filter(isAll)).removeClass('checked'),
    );
  },

  doStyleFilter: () => page.doSearch(),

  scan: () => scanCode(page.getScanner),
  getScanner: async (code: string): Promise<void> => page.doSearch(await VekApi.style.getInfoByClothingID(code)),

  onStyleOpClick: styleOperations(),
  onAreaStock,
});
