// The lists of what a store sends and receives: each shows what is still to be done, and what was done before.
import { $, datesOf, definePage, openScanner, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, type List, list, nextYear, onPull, request, stateLook, text } from 'kit';
import markup from './_list.html';

type Params = Record<string, unknown>;

interface Tab {
  name: string;
  code: string;
  /** The parameters that only this tab's service takes. */
  more?: Params;
  open: (p0670_id: string) => unknown;
}

interface Asked {
  search: string;
  /** The style that was scanned, or "". */
  style: string;
  start: string;
  end: string;
}

interface Options {
  tabs: [open: Tab, history: Tab];
  /** The parameters that the services of both tabs take, without the paging. */
  query: (asked: Asked) => Params;
  fields: (bill: ServerRecord) => ServerRecord;
  placeholder: string;
}

const pageSize = 10;
const presets = { 1: '今日', 2: '本周', 3: '本月', 5: '本年', 4: '自定义' };

export function showBills({ tabs, query, fields, placeholder }: Options) {
  let bills: List<ServerRecord>;
  let tab = tabs[0];
  const nothing = { style: '', list: '' };
  /** The scanned style, and the list for which it was scanned. It doesn't count any more once another list is shown. */
  let scanned = nothing;

  const page = definePage({
    /** Starts the list anew, without the scanned style. */
    doSearch() {
      scanned = nothing;
      bills.reload();
    },

    async onDateBtnClick() {
      const items = [1, 2, 3, 5, 4].map((type) => ({ name: presets[type as 1], type: String(type), value: String(type) }));
      const enddate = `${nextYear()}-12-31`;
      const chosen = await VekApiUI.chooseDateType({ items, enddate, range: '1', position: 'topRight', marginRight: 8 });
      if (chosen) $('.period').text(chosen.name);
    },

    scan: () => void covered(openScanner(page.getScanner)),

    async getScanner(key: string) {
      scanned = { style: await VekApi.style.getInfoByClothingID(key), list: listNow() };
      bills.reload();
    },

    openBill: (bill: ServerRecord) => tab.open(text(bill, 'P0670_ID')),
  });

  const listNow = () => [$('.vektab.active').attr('val'), VekApiUI._d_begdate, VekApiUI._d_enddate].join();

  $(document.body).append(markup);
  $('.input-con .ipt').attr('placeholder', placeholder);
  VekApiUI.initLayout({ bindInputSlide: false });
  const { start, end } = datesOf('5', true);
  Object.assign(VekApiUI, { _d_chooseDateType: '5', _d_begdate: start, _d_enddate: end });
  onPull(() => page.doSearch());
  // A tap on the open tab drops the scanned style too. The tab reads its list at once, so this must come first.
  $('.tabs')[0]!.addEventListener('click', () => void (scanned = nothing), true);
  bills = list({
    row: 'bill',
    tabs: { [tabs[0].name]: 0, [tabs[1].name]: 1 },
    pageSize,
    service: (params) => request(tab.code, params),
    query({ tab: chosen, search, dates, page: pageIndex, size, start: before, end: upTo }) {
      tab = tabs[Number(chosen)] ?? tabs[0];
      if (scanned.list !== listNow()) scanned = nothing;
      const common = query({ search, style: scanned.style, start: dates.start, end: dates.end });
      return { pageIndex, pageSize: size, ...common, ...tab.more, start: before, end: upTo };
    },
    fields: (bill) => ({ look: stateLook(text(bill, 'STATE_NAME')), ...fields(bill) }),
  });
  return page;
}
