import {
  $,
  bindNumber,
  definePage,
  getStyleOrClothingByCode,
  type NumberRule,
  openScanner,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, draw, money, number, oneAtATime, PopUp, rowsOf, save, text } from 'kit';
import { depot_id, ofBill, readByCode } from '../../_sale';

const { giftdata } = device.page.params;
const quantityRule: NumberRule = { default: 1, min: 1 };
const atLeastOne = (value: unknown) => Math.max(1, Vek.getFloatValue(value));
const box = () => $('#searchKey');

/** The gifts on the bill, once they were read. */
let gifts: ServerRecord[] | undefined;
let lastReading = 0;
let isAdding = false;

/** False after a failure, which is shown. */
async function addGift(sku: string, sku_num: number): Promise<boolean> {
  return Boolean(await save({ service: 'B9L1', params: { ...ofBill(), sku, sku_num }, failed: '添加赠品失败' }));
}

async function removeGift(gift: ServerRecord): Promise<boolean> {
  const params = { ...ofBill(), billsub_id: text(gift, 'BILLSUB_ID') };
  return Boolean(await save({ service: 'B6BX', params, failed: '删除赠品失败', repeatable: true }));
}

/** The SKU that a code stands for. For a style's code the clerk chooses the SKU, and may change the quantity. */
async function findSku(code: string, num: number): Promise<{ clothing_id: string; nums: number } | undefined> {
  const meaning = await covered(getStyleOrClothingByCode(code));
  if (!meaning) return undefined;
  const id = meaning.id || code;
  box().val(id);
  if (meaning.type === 0) return { clothing_id: id, nums: num };
  if (meaning.type !== 1) return void VekApiUI.showToast(meaning.msg || '没有找到该商品');
  const chosen = await VekApiUI.chooseClothing({ style_id: id, department_id: depot_id, num }, (sku, failure) => {
    if (!sku) void VekApiUI.showToast(failure);
  });
  return typeof chosen === 'string' ? { clothing_id: chosen, nums: num } : chosen || undefined;
}

/** The gifts that come with a sale. Answers "1" to go on with them, and "0" when the clerk gives up. */
const page = definePage({
  ready() {
    PopUp.open();
    if (VekApi.appConfig().channel === 'ruvo') box().attr('placeholder', '输入商品代码');
    bindNumber($<HTMLInputElement>('.sku-num')[0], quantityRule);
    page.showGiftInfo([]);
    void page.refresh();
  },

  /** Shows how many gifts, and of what value, the bill may still have beside these. */
  showGiftInfo(given: ServerRecord[]) {
    const left = (allowed: string, field: string) =>
      Vek.getFloatValue(given.reduce((rest, gift) => rest - number(gift, field), number(giftdata, allowed)));
    quantityRule.max = left('V_GIFTNUMS', 'BILLSUB_NUMS');
    $('#gifnums').text(quantityRule.max);
    $('#giftsums').text(money(left('V_GIFTSUMS', 'XSUMS')));
  },

  /** Answers the gifts; undefined after a failure, which is shown. */
  async refresh(): Promise<ServerRecord[] | undefined> {
    const own = ++lastReading;
    const found = await readByCode('B9KY', ofBill(), '获取赠品列表失败');
    if (own !== lastReading) return found && rowsOf(found);
    if (!found) return void (gifts || draw('.list', 'failed'));
    gifts = rowsOf(found);
    page.showGiftInfo(gifts);
    if (gifts.length) draw('.list', 'gift', gifts, (gift) => ({ amount: money(text(gift, 'XSUMS')) }));
    else draw('.list', 'empty');
    return gifts;
  },

  scan: () => void openScanner(page.getScanner),
  getScanner: (code: string): Promise<void> => page.doAddGifts(code),
  add: (): Promise<void> => page.doAddGifts(),

  async doAddGifts(given?: string) {
    const code = (given || String(box().val())).trim();
    if (!code) return void VekApiUI.showToast('请先输入商品货号', 1000).then(() => box().val() || box().val('').trigger('focus'));
    if (isAdding) return;
    isAdding = true;
    const sku = await findSku(code, atLeastOne($('.sku-num').val()));
    if (sku?.clothing_id) {
      if (await addGift(sku.clothing_id, atLeastOne(sku.nums))) $('.sku-num').val(1);
      await page.refresh();
    }
    isAdding = false;
  },

  /** Removes gifts one after the other, up to the first failure. False after a failure. */
  async doDelGift(lines: ServerRecord[]): Promise<boolean> {
    for (const line of lines) if (!(await removeGift(line))) return false;
    return true;
  },

  async remove(gift: ServerRecord) {
    await page.doDelGift([gift]);
    await page.refresh();
  },

  confirm: () => void (isAdding || PopUp.answer('1')),

  /** Removes all gifts from the bill. The list is read anew first, because it may lack some. */
  giveUp: oneAtATime(async (): Promise<void> => {
    const all = await page.refresh();
    if (all && (await page.doDelGift(all))) PopUp.answer('0');
    else if (all) await page.refresh();
  }),
});
