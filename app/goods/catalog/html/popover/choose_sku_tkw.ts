import { $, Brel, changePage, type ServerRecord, Vek } from 'core';
import { number, recordOf, text } from 'kit';
import { showFigures } from '../../_figures';
import { askPlatform } from '../../_platform';
import type { page } from './choose_sku';

const { style_id = '', department_user_id: storeNo = '' } = device.page.params;

/** The platform sends the stock by SKU id, and as rows in `_items_`. An empty reply doesn't mean that the shelf is empty. */
const getLiveStock = (color_id = '', size_id = '') =>
  new Promise<ServerRecord | undefined>((resolve) => {
    const sku = { department_user_id: storeNo, style_id, color_id, size_id };
    void Brel.style.getPlatformStock!(sku, (stock, { unanswered }) => resolve(unanswered ? undefined : stock));
  });

$('[name="nation_stock_text"]').text('O2O');

/** This edition's stock is the outside platform's, and its third figure is that of the web shop. */
changePage<typeof page>({
  async getStyleStock() {
    const rows: ServerRecord[] | undefined = (await getLiveStock())?._items_;
    if (!rows) return undefined;
    return (color_id, size_id) =>
      rows
        .filter((row) => text(row, 'colorNo') === color_id && (!size_id || text(row, 'sizeNo') === size_id))
        .reduce((sum, row) => sum + number(row, 'availableNum'), 0);
  },

  async showSkuStock({ clothing_id, color_id, size_id }, isCurrent) {
    const stock = await getLiveStock(color_id, size_id);
    if (!isCurrent()) return false;
    showFigures({ depot_stock: 'ava_nums', company_stock: 'dealer_nums' }, stock && (stock[clothing_id] ?? {}));
    if (!stock) return false;
    const skuNos = JSON.stringify([{ storeNo, GoodsNO: style_id, ColorNO: color_id, SizeNO: size_id }]);
    const { success, data } = await askPlatform({ storeNo, skuNos, action: 'getO2OStock' });
    if (!isCurrent()) return false;
    showFigures({ nation_stock: 'Nums' }, success && (recordOf(Vek.getVal(Vek.getJson(data), 'skuNos', '1')) ?? {}));
    $('.nation').addClass('asked');
    return success;
  },
});
