import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number, rowsOf, text } from 'kit';
import { bill_id, depot_id, read } from '../_sale';
import { allLines, isShort, type Line, lines } from './_lines';

const known = new Map<string, ServerRecord[]>();

/** What the stores have of the goods on the bill, and what goes with them. */
export const stock = definePage({
  /** Whose stock counts; `seller` is the store that was chosen to sell the bill. */
  stockStore: (_seller: string): string => depot_id,

  /** Answers the SKUs that are short. The clerk goes on meanwhile, so no loading overlay is raised for it. */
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
        // A row that is drawn anew under the finger loses the tap.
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
  async onLineTap(line: Line) {
    line.isOpen = !line.isOpen;
    lines.redraw(line);
    if (!line.isOpen) return;
    lines.showLine(line.id);
    if (!line.matches?.length) stock.setStyleAllots(await stock.getStyleAllots(line.styleColor), line);
  },

  setStyleAllots(matches: ServerRecord[], line: Line) {
    if (!matches.length) return;
    line.matches = matches;
    lines.redraw(line);
    lines.showLine(line.id);
  },

  /** Styles that go with a style colour; none after a failure. */
  async getStyleAllots(stycolver_id: string): Promise<ServerRecord[]> {
    const found = known.get(stycolver_id);
    if (found) return found;
    const { success, data } = await VekApi.invoke('com.kelo.app.service_style.QueryStycolverAllotService', { stycolver_id });
    const rows = success ? rowsOf(data) : [];
    if (success) known.set(stycolver_id, rows);
    return rows;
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
