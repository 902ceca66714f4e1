/*
 * Lets the user pick version, colour and size of a style and shows stock and sales for the choice.
 * A choice runs downwards: a version chooses a colour, a colour chooses a size, and a size redraws
 * the choices and loads the figures. The stock of the whole style is loaded separately and only
 * marks what is sold out. Replies can overtake each other, so each load of figures carries a
 * number and gives up once a newer one has started.
 */
import { $, Brel, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, money, number, PopUp, request, rowsOf, text } from 'kit';
import { awaitFigures, offerRetry, salesFields, showFigures, stockFields } from '../../_figures';

const { params } = device.page;
const { style = {}, style_id = '', depot_id = '', department_user_id = '' } = params;

export interface Sku {
  clothing_id: string;
  color_id: string;
  size_id: string;
}

/** How many pieces the store can give out of a colour, or of one size of it; undefined when that isn't known. */
type Available = (color_id: string, size_id?: string) => number | undefined;

let versions: ServerRecord[] = [];
let colors: ServerRecord[] = [];
let sizes: ServerRecord[] = [];
const chosen: { version?: ServerRecord; color?: ServerRecord; size?: ServerRecord } = {};
/**
 * Until the stock is known this returns undefined, so nothing is marked as sold out.
 */
let available: Available = () => undefined;
let lastLoad = 0;

/** The row that the opener has named, or else the first. */
const preset = (rows: ServerRecord[], field: string) => rows.find((row) => text(row, field) === text(params, field)) ?? rows[0];

function chosenSku(): Sku {
  const [color_id, size_id] = [text(chosen.color, 'color_id'), text(chosen.size, 'size_id')];
  // Empty unless both colour and size are known, which callers use as the test for a complete
  // choice. With style 'A1', colour '02', size 'M' and no version it is 'A102M'.
  const clothing_id = color_id && size_id && `${style_id}${color_id}${size_id}${text(chosen.version, 'stylever_id')}`;
  return { clothing_id, color_id, size_id };
}

function drawGoods(): void {
  const pictures = rowsOf(Vek.getVal(style, 'imgList', '1')).filter((one) => text(one, 'image'));
  // The chosen colour's picture, or the first one there is when that colour has none.
  const picture = pictures.find((one) => text(one, 'color_id') === chosenSku().color_id) ?? pictures[0];
  draw('.goods', 'goods', style, () => ({ picture: text(picture, 'image'), price: money(number(style, 'style_jprice')) }));
}

function drawChoices(): void {
  // An undefined count becomes 1 through the default, so unknown stock looks available. Only a
  // known count of 0 or less gives sold-out.
  const state = (row: ServerRecord, current?: ServerRecord, count = 1) => ({
    state: `${row === current ? 'checked' : ''} ${count <= 0 ? 'sold-out' : ''}`,
  });
  const { color_id } = chosenSku();
  draw('#versions', 'version', versions, (row) => state(row, chosen.version));
  draw('#colors', 'color', colors, (row) => state(row, chosen.color, available(text(row, 'color_id'))));
  // Sizes are counted within the chosen colour, so they must be redrawn whenever the colour
  // changes.
  draw('#sizes', 'size', sizes, (row) => state(row, chosen.size, available(color_id, text(row, 'size_id'))));
}

/** Stock and sales of a style, by version, colour and size. */
export const page = definePage({
  async ready() {
    PopUp.open();
    drawGoods();
    // Has to come before the choices are loaded, since loading them may already start the first
    // figures.
    awaitFigures();
    if (!(await page.loadChoices())) return;
    // With no SKU chosen, loadFigures() doesn't run, so the waiting figures are settled here.
    if (!chosenSku().clothing_id) showFigures({ ...stockFields, ...salesFields });
    await page.loadStyleStock();
  },

  close: PopUp.close,
  leave: PopUp.leave,

  async loadChoices(): Promise<boolean> {
    const { success, data } = await request('MiraBrelService.clothing.QueryClothingColorAndSizeService', { style_id });
    [versions, colors, sizes] = ['styleverList', 'colorList', 'sizeList'].map((name) =>
      success ? rowsOf(Vek.getVal(data, name, '1')) : [],
    );
    // A failed request leaves all lists empty and ends up here too, as does a style without sizes.
    // Each retry asks again from the start; giving up closes the page.
    if (!sizes.length) {
      if (await VekApiUI.confirmPop({ msg: '获取商品尺码列表失败，是否重试?', sureText: '重试', cancelText: '返回' }))
        return page.loadChoices();
      PopUp.close();
      return false;
    }
    $('.versions').toggleClass('dn', versions.length < 2);
    $('.filter').toggleClass('dn', !versions.length);
    // Sets off the whole chain down to the figures. Without versions nothing is chosen yet.
    if (versions.length) page.chooseVersion(versions[0]);
    return true;
  },

  /** Loads the style's stock. What the user has chosen meanwhile stays chosen. */
  async loadStyleStock(): Promise<void> {
    const found = await page.getStyleStock();
    if (found) {
      // Only the counts are replaced and the choices redrawn; chosen isn't touched.
      available = found;
      drawChoices();
    } else if (await VekApiUI.confirmPop({ msg: '获取库存信息失败，是否重试?', sureText: '重试', cancelText: '取消' }))
      await page.loadStyleStock();
  },

  /** The back office counts only the whole style, and not its colours and sizes. Undefined after a failure. */
  async getStyleStock(): Promise<Available | undefined> {
    const stock = await Brel.style.getStock({ department_id: depot_id, style_id });
    if (!stock) return undefined;
    // Once a SKU is chosen, its own figures are shown by loadFigures(), and those of the whole
    // style must not overwrite them.
    if (!chosenSku().clothing_id) {
      showFigures(stockFields, stock);
      $('.nation').addClass('asked');
    }
    // A function, not undefined: the request succeeded, but no counts by colour or size are known.
    return () => undefined;
  },

  chooseVersion(version: ServerRecord) {
    chosen.version = version;
    // Prefers the colour that the opener named, so its choice holds when the version changes.
    page.chooseColor(preset(colors, 'color_id'));
  },

  chooseColor(color: ServerRecord) {
    chosen.color = color;
    drawGoods();
    page.chooseSize(preset(sizes, 'size_id'));
  },

  chooseSize(size: ServerRecord) {
    chosen.size = size;
    drawChoices();
    if (chosenSku().clothing_id) void page.loadFigures();
  },

  async loadFigures() {
    // After two quick taps the loads are numbered 1 and 2. When the reply to 1 arrives, lastLoad
    // is 2, isCurrent() is false and the reply is dropped.
    const [own, sku] = [++lastLoad, chosenSku()];
    const isCurrent = () => own === lastLoad;
    awaitFigures();
    offerRetry();
    const query = { department_id: depot_id || VekApi.getLoginUser().DEPARTID, clothing_id: sku.clothing_id };
    const [sales, stock] = await Promise.all([Brel.style.getSales(query), Brel.style.getStock(query)]);
    if (!isCurrent()) return;
    showFigures(salesFields, sales);
    showFigures({ depot_stock: 'DEPOT_STOCK', company_stock: 'DEALER_STOCK' }, stock);
    // Must follow the figures above, because it may replace some of them with more exact ones.
    const hasStock = await page.showSkuStock(sku, isCurrent);
    // A retry is offered if the sales or the SKU's stock couldn't be loaded, and only for the
    // choice still shown.
    if (isCurrent() && !(sales && hasStock)) offerRetry(page.loadFigures);
  },

  /** Shows the SKU's stock in place of the figures that came before. False after a failure. */
  async showSkuStock({ clothing_id }: Sku, isCurrent: () => boolean): Promise<boolean> {
    const stock = await Brel.style.getStock({ department_id: depot_id, clothing_id });
    // The choice may have changed during the request, and older stock must not cover the newer
    // figures.
    if (!isCurrent()) return false;
    showFigures(stockFields, stock);
    $('.nation').addClass('asked');
    return Boolean(stock);
  },

  showCompanyStock() {
    Brel.style.toDealerDepotStock({
      department_id: depot_id,
      department_user_id,
      style_id,
      style_name: text(style, 'style_name'),
      ...chosenSku(),
      color_name: text(chosen.color, 'color_name'),
      size_name: text(chosen.size, 'size_name'),
    });
  },
});
