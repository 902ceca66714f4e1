/*
 * Lists the promotions eight at a time and opens the goods of the one that is tapped. The search
 * text and the chip go into each query, so a change of the chip only needs another `load`. A
 * record's `TYPE` chooses its label and the page to open; for a code other than the two known ones
 * the row shows the server's own type name, and a tap opens nothing.
 */
import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';

const ofStore = '0';
const ofMall = '1';

/**
 * Gives an empty text where there is no date, which is how `periodOf` notices a missing end.
 */
function dayText(promotion: ServerRecord, name: string): string {
  const date = Dates.getDate(text(promotion, name));
  return date ? Dates.format(date, 'yyyy/MM/dd') : '';
}

/** The promotion's days. Some promotions have no end. */
function periodOf(promotion: ServerRecord): string {
  const [begin, end] = ['PROMOTIONS_BEGDATE', 'PROMOTIONS_ENDDATE'].map((name) => dayText(promotion, name));
  // From 2024/03/01 to 2024/03/31 gives "2024/03/01 ~ 2024/03/31", without the end "2024/03/01 起",
  // and without both an empty text.
  return end ? `${begin} ~ ${end}` : begin && `${begin} 起`;
}

const typeNames: Record<string, string> = { [ofStore]: '促销', [ofMall]: '商场' };

/** The promotions of the user's store, including those of the mall. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.load();
  },

  load() {
    list({
      service: 'keloBrelService.salespromotionservice.SalesPromotionQueryService',
      pageSize: 8,
      query: ({ page: pageindex, size: pagesize, search }) => ({
        promotions_name: search.trim(),
        depot_id: VekApi.getLoginUser().DEPARTID,
        pageindex,
        pagesize,
        query_type: $('.running').hasClass('checked') ? '1' : '0',
      }),
      fields: (promotion) => {
        const type = text(promotion, 'TYPE');
        const [name, mode] = [text(promotion, 'PROMOTIONS_NAME'), text(promotion, 'MODE_NAME')];
        return {
          type_name: typeNames[type] ?? text(promotion, 'TYPE_NAME'),
          promotion: name === mode ? '' : name,
          period: periodOf(promotion),
        };
      },
    });
  },

  onQueryTypeClick(_record: unknown, chip: HTMLElement) {
    // The class has to change before `load`, because the query reads it to choose between '1' and
    // '0'.
    $(chip).toggleClass('checked');
    page.load();
  },

  onMyListItemClick(promotion: ServerRecord) {
    const mode_type = text(promotion, 'TYPE');
    const mode_name = text(promotion, 'MODE_NAME');
    const ofItem = { item_id: text(promotion, 'P0742_ID'), mode_type, remark: text(promotion, 'REMARK') };
    const open = (content: string, params: object) =>
      VekApiUI.openWindow('base', 'promotion_detail', { title: mode_name, content, ...params });
    if (mode_type === ofStore)
      open('html/promotion/detail', { ...ofItem, mode_name, promotions_id: text(promotion, 'PROMOTIONS_ID') });
    // Gets no `mode_name`, so each goods row there takes the name from its own record.
    if (mode_type === ofMall) open('html/promotion/s_detail', ofItem);
  },
});
