import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, number, onceInSight, rowsOf, text } from 'kit';
import { bill_id, depot_id, read } from '../_sale';
import { allLines, isShort, type Line, lines, shownRow } from './_lines';

/** The styles that match a style colour. They are remembered, because a bill often has the colour in several sizes. */
const known = new Map<string, Promise<ServerRecord[]>>();

const inSight = onceInSight((picture) => stock.showMatches($.data(picture.closest('.line')!, 'record')));

/** The stores' stock of the goods on the bill, and the styles that match them. */
export const stock = definePage({
  /** The store whose stock counts. `seller` is the store that was chosen to sell the bill. */
  stockStore: (_seller: string): string => depot_id,

  /** Answers the SKUs that are short. No loading overlay is raised, so that the clerk can go on meanwhile. */
  async getAllStocks(): Promise<string[] | undefined> {
    if (!allLines().length) return [];
    const request = { department_id: stock.stockStore(read('S_DEPARTMENT_ID')), bill_id };
    const { success, data } = await VekApi.invoke(
      'Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo',
      request,
      null,
      false,
    );
    const rows = success ? rowsOf(data) : [];
    if (!rows.length) return void VekApiUI.showToast('获取库存数据失败');
    for (const row of rows) {
      for (const line of allLines().filter((one) => one.sku === text(row, 'CLOTHING_ID'))) {
        const wasShort = isShort(line);
        line.stock = {
          free: number(row, 'DEPOT_STOCKAVANUMS'),
          onHand: number(row, 'DEPOT_STOCKNUMS'),
          allChannels: number(row, 'ORGAN_STOCKNUMS'),
        };
        // Only changed rows are redrawn: a row that is redrawn under the clerk's finger loses the tap.
        if (line.isOpen || isShort(line) !== wasShort) lines.redraw(line);
      }
    }
    return [
      ...new Set(
        allLines()
          .filter(isShort)
          .map(({ sku }) => sku),
      ),
    ];
  },

  /** Opens a line's details, and closes them again. */
  onLineTap(line: Line) {
    line.isOpen = !line.isOpen;
    lines.redraw(line);
    if (line.isOpen) lines.showLine(line.id);
  },

  /**
   * Loads a line's matching styles when the line comes near the screen. Its picture is watched, because that stays the same when
   * the line is redrawn.
   */
  awaitLines() {
    for (const picture of $('.styles .row-pic')) inSight.observe(picture);
  },

  async showMatches(line: Line) {
    stock.setStyleAllots(await stock.getStyleAllots(line.styleColor), line);
  },

  setStyleAllots(matches: ServerRecord[], { id }: Line) {
    const strip = shownRow(id).find('.style-allot:empty');
    if (matches.length && strip.length) draw(strip.removeClass('dn'), 'match', matches);
  },

  /** The styles that match a style colour; none after a failure. */
  getStyleAllots(stycolver_id: string): Promise<ServerRecord[]> {
    const service = 'com.kelo.app.service_style.QueryStycolverAllotService';
    const asked =
      known.get(stycolver_id) ??
      VekApi.invoke(service, { stycolver_id }, null, false).then(({ success, data }) => {
        if (!success) known.delete(stycolver_id);
        return success ? rowsOf(data) : [];
      });
    known.set(stycolver_id, asked);
    return asked;
  },

  toViewAllots({ styleColor: stycolver_id }: Line) {
    if (!stycolver_id) return;
    VekApiUI.openWindow('base', `styleAllots${stycolver_id}`, {
      title: '搭配款式',
      content: 'html/style/style_allots',
      stycolver_id,
      department_id: depot_id,
    });
  },
});
