import { $, createRows, definePage, onSlideIcoClick, type ServerRecord, Vek, VekApiUI } from 'core';
import { failureBlock, form, number, request, rowsOf, text } from 'kit';
import { loadMatrix } from '../../../../shared/matrix';
import { colorOf, lineFields } from '../../../_colorLine';
import { companyStock, isOfColor, type StockPane, storeStock } from '../../../_stocks';
import { keysOf } from '../../../_styleLines';

const stocks = [companyStock(() => form.value('set_department_id')), storeStock];
const recordIn = (line: HTMLElement): ServerRecord => $(line).data('record');

/** Fills a column with the stock of the line's colour. If there is none, the next call asks again. */
async function loadStock(line: HTMLElement, { service, query, failed, takes = () => true }: StockPane, column: number) {
  const place = $(line).find('.sizes');
  if (place.data(service)) return;
  place.data(service, true);
  const { id, name } = colorOf(recordIn(line));
  const { success, msg, data } = await request(service, query(keysOf(recordIn(line))));
  if (!success) void VekApiUI.showToast(msg || failed);
  const stock = success && rowsOf(data).find((row) => takes(row) && isOfColor(row, id, `[${id}]${name}`));
  if (!stock) return void place.removeData(service);
  for (const size of place.children().get())
    $(size)
      .find('.stock')
      .eq(column)
      .text(text(stock, size.getAttribute('key')!));
}

/** For lines of a request that stand for a style in one colour. Each line opens into its sizes, with a row for each. */
const template = definePage({
  toggleColor: (_: ServerRecord, button: HTMLElement) => onSlideIcoClick(button, template.onShowStyleDetails),

  async onShowStyleDetails(isOpen: boolean, icon: JQuery) {
    if (!isOpen) return;
    const line = icon.closest('.line')[0]!;
    if (!$(line).find('.sizes > [key]').length && !(await template.drawSizes(line))) return;
    stocks.forEach((stock, column) => void loadStock(line, stock, column));
  },

  async drawSizes(line: HTMLElement): Promise<boolean> {
    const record = recordIn(line);
    const keys = { p0670_id: text(device.page.params, 'p0670_id'), ...keysOf(record) };
    const matrix = await loadMatrix(keys, { heads: 'B7R5', colors: 'B7R4' }, '获取申请单商品列表失败');
    const place = $(line).find('.sizes').empty();
    if (typeof matrix === 'string') {
      const retry = () => template.onShowStyleDetails(true, place);
      place.append(failureBlock('nodata failed', { msg: matrix }, retry));
      return false;
    }
    const { id: COLOR_ID, name: COLOR_NAME } = colorOf(record);
    const color = matrix.rows.find((row) => text(row, 'COLOR_ID') === COLOR_ID);
    // The sizes get the line's fields, because a quantity is saved with the keys of the line.
    const sizes = [...matrix.columns].map(([key, size]) => ({ ...record, ...size, COLOR_ID, COLOR_NAME, key }));
    const file = await VekApiUI.getTemplates({ file: 'html/order/replenishment/tmpl1', tmpl: 'tmpl' });
    const rows = createRows(file!.tmpl_item!, sizes, ({ key }) => ({
      isEditable: Vek.isNumber(text(color, key)),
      shown: number(color, key) || '',
    }));
    place.append(rows);
    return true;
  },
});

VekApiUI.defineTemplate('tmpl', { callback: lineFields });
