// The lines of a transfer to another store: its styles, each with its quantities by colour and size.
import { $, definePage, type ServerRecord, Vek } from 'core';
import { type List, list, number, onceInSight, text } from 'kit';
import { changeLines, read } from '../shared/changes';
import { whenLeft } from '../shared/fields';
import { piecesIn, showSizes, startSizes } from './_sizes';
import { bill, depot_id } from './_transferHead';

/**
 * Unset until the first `getOrderSubs`, which builds the list; later calls only refresh it.
 */
let shown: List<ServerRecord> | undefined;
/**
 * The pieces of the whole transfer, including lines that aren't loaded yet. It starts from the
 * server's figure and then follows each saved change.
 */
let total = 0;
/** The height of each line's sizes. While they are loaded anew, what stands below keeps its place. */
const heights = new Map<string, number>();

/**
 * The bill's key is read at each call, because it is empty until the transfer is created.
 */
const keysOf = (line: ServerRecord) => ({
  p0670_id: bill.p0670_id,
  style_id: text(line, 'STYLE_ID'),
  stylever_id: text(line, 'STYLEVER_ID'),
  sell_code: text(line, 'SELL_CODE'),
});
/**
 * A text, because a reload brings new record objects: the same four keys still find the height
 * that was kept.
 */
const idOf = (line: ServerRecord) => JSON.stringify(keysOf(line));
const lineIn = (element: HTMLElement): ServerRecord => $.data(element, 'record');

/**
 * Stores the converted total again, so the next change is added to the figure that is shown.
 */
const showTotal = () => void $('.total').text((total = Vek.getFloatValue(total, bill.decimals)));
const showPieces = (line: JQuery) => void line.find('.pieces').text(piecesIn(line[0], bill.decimals));

/**
 * Sizes take a request per line, so a line loads its own only when it comes into sight.
 */
const inSight = onceInSight((line) => lines.getStyleDetails(lineIn(line), line));

export const lines = definePage({
  getOrderSubs(): void {
    if (shown) return whenLeft('.list', shown.refresh);
    shown = list({
      row: 'line',
      service: (asked) => read('B834', asked),
      pageSize: 100,
      query({ size: pageSize, start, end }) {
        // Until lines are shown the total is unknown: 0 would tell a clerk who has just added goods that there are none.
        if (!$('.line').length) $('.total').text('-');
        return { depot_id, p0670_id: bill.p0670_id, pageSize, start, end };
      },
      fields: (line) => ({
        picture: text(line, 'stycolver_img', 'clothing_img'),
        name: text(line, 'style_name', 'style_id'),
        version: text(line, 'stylever_name'),
      }),
      empty: '暂无数据，点击重新获取',
      // Only the first page sets the total, from its first row. Later pages must not, or they
      // could overwrite changes saved since. The lines are matched by record object, so those of
      // earlier pages aren't observed again.
      loaded({ rows, page: index, list: place }) {
        $(place).children('.nodata').attr('tap', 'getOrderSubs');
        if (index === 1) total = number(rows[0], 'TOTAL_BILL_NUMS');
        showTotal();
        for (const line of $('.line').filter((_, one) => rows.includes(lineIn(one)))) {
          const height = heights.get(idOf(lineIn(line)));
          if (height) $(line).find('.sizes').css('min-height', height);
          inSight.observe(line);
        }
      },
    });
  },

  getStyleDetails(line: ServerRecord, element: HTMLElement) {
    const place = $(element).find('.sizes');
    // Runs only after the sizes are drawn. The old minimum height must go before measuring, or a
    // line that got shorter would keep its former height.
    void showSizes(place[0]!, keysOf(line), () => {
      place.css('min-height', '');
      heights.set(idOf(line), place[0]!.offsetHeight);
      showPieces($(element));
    });
  },

  async onDelStyleItem(line: ServerRecord) {
    const { p0670_id, style_id, stylever_id, sell_code } = keysOf(line);
    if (!style_id) return;
    const sent = { p0670_id, style_id, stylever_id, depot_id, sell_code };
    const texts = { confirm: '确定要删除该商品么?', failed: '删除商品失败' };
    await changeLines({ service: 'B82X', params: sent, ...texts, readAnew: lines.getOrderSubs });
  },
});

// Bound once for the whole list. `decimals` is a function because the bill's value may change
// after this runs.
startSizes('.list', {
  decimals: () => bill.decimals,
  readAnew: lines.getOrderSubs,
  // `change` is a difference: if a field goes from 3 to 5, a total of 12 becomes 14. The line's
  // pieces are summed anew from its fields.
  saved(field, change) {
    total += change;
    showTotal();
    showPieces($(field).closest('.line'));
  },
});
