import { definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { header, storeId } from './_facts';
import { allLines, isShort, type Line, lines } from './_lines';

const known = new Map<string, ServerRecord[]>();

/** What the stores have of the goods on the bill, and what goes with them. */
export const stock = definePage({
  /** Whose stock counts; `seller` is the store that was chosen to sell the bill. */
  stockStore: (_seller: string): string => storeId(),

  async getAllStocks(bill_id: string) {
    if (!allLines().length) return;
    const { success, data } = await VekApi.Pos.getBillStocks(bill_id, stock.stockStore(header.seller), null);
    if (!success || !data.length) return void VekApiUI.showToast('获取库存数据失败');
    for (const line of allLines()) {
      const found = data.getStock(line.sku);
      if (!found) continue;
      const wasShort = isShort(line);
      const [free, onHand, allChannels] = [found.ava_nums, found.nums, found.organ_nums].map((number) => Vek.getFloatValue(number));
      line.stock = { free, onHand, allChannels };
      // A row that is drawn anew under the finger loses the tap.
      if (line.isOpen || isShort(line) !== wasShort) lines.redraw(line);
    }
  },

  /** Opens a line's details, and closes them again. */
  async onLineTap(line: Line) {
    line.isOpen = !line.isOpen;
    lines.redraw(line);
    if (!line.isOpen) return;
    lines.showLine(line.id);
    if (line.matches) return;
    line.matches = await stock.getStyleAllots(line.styleColor);
    if (!line.matches.length) return;
    lines.redraw(line);
    lines.showLine(line.id);
  },

  /** Styles that go with a style colour; none after a failure. */
  async getStyleAllots(stycolver_id: string): Promise<ServerRecord[]> {
    const found = known.get(stycolver_id);
    if (found) return found;
    const { success, data } = await VekApi.invoke('com.kelo.app.service_style.QueryStycolverAllotService', { stycolver_id });
    const rows = success && Array.isArray(data) ? data : [];
    if (success) known.set(stycolver_id, rows);
    return rows;
  },

  toViewAllots({ styleColor: stycolver_id }: Line) {
    if (!stycolver_id) return;
    VekApiUI.openWindow('base', `styleAllots${stycolver_id}`, {
      title: '搭配款式', content: 'html/style/style_allots', stycolver_id, department_id: storeId(),
    });
  },
});
