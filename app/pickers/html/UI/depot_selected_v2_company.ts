/*
 * The chip and the footer work on the list that `ready` creates, so it has to run before either of
 * them is tapped. The companies ticked at the start come from the comma-separated `dealer_ids`,
 * and the answer goes back under the same name.
 */
import { $, Brel, definePage, VekApiUI, type ServerRecord } from 'core';
import { pickList, type PickList } from '../../_pick';
import { join } from '../../_record';
import { answerWindow } from '../../_opener';

const { params } = device.page;

let companies: PickList<ServerRecord>;

/** Asks for retail companies. If none is chosen, the answer stands for all of them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    companies = pickList({
      service: (query) => Brel.getDepotCompany(query),
      query: ({ page, size, search }) => ({ pageIndex: page, pageSize: size, check_name: search }),
      pageSize: 1000,
      id: 'dealer_id',
      name: 'dealer_name',
      multi: true,
      chosen: String(params.dealer_ids ?? '')
        .split(',')
        .filter(Boolean)
        .map((dealer_id) => ({ dealer_id })),
      // The first condition keeps an empty list from looking fully chosen: 0 of 0 leaves the chip
      // unchecked, 3 of 3 checks it.
      changed: (count, total) =>
        $('.pick-all .vek-op')
          .toggleClass('checked', count > 0 && count >= total)
          .next()
          .text(count ? `已选 ${count} 家` : `共 ${total} 家`),
    });
  },

  async chooseAll(_record: unknown, chip: HTMLElement) {
    // An empty array is truthy and so clears the selection, whereas a missing result of `all`
    // leaves it as it was.
    const chosen = chip.classList.contains('checked') ? [] : await companies.all();
    if (chosen) companies.choose(chosen);
  },

  /** Called by the footer's button. */
  onDepotCompanyChoosed() {
    answerWindow({ dealer_ids: join(companies.chosen(), 'dealer_id') });
  },
});
