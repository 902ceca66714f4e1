import { answer } from '../../runtime/callbacks';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { getPosBillID, pageStore } from './openBill';
import { readCode, registerCode, registerOnOpenBill } from '../goods/codes';
import { style } from '../goods/styles';

/** The conditions of a sale, besides the goods. */
interface Terms {
  /** 1: the goods are a gift. */
  free?: number | string;
  /** The floor or counter group where the customer bought the goods. */
  location_id?: string;
  department_id?: string;
}

interface SkuOptions extends Terms {
  style_id?: string;
  /** The version and colour that the page shows, which the picker lists first. */
  stylever_id?: string;
  color_id?: string;
  /** The quantity that the picker shows at first. */
  num?: number | string;
  /** The versions, colours and sizes, if the page has loaded them already. */
  datas?: { stylevers: ServerRecord[]; colors: ServerRecord[]; sizes: ServerRecord[]; stocks?: ServerRecord[] };
}

type Chosen = { clothing_id: string; nums: number } | string;
/** Called with the result; or with false, for a style also its id, and the reason. */
type Told<T> = ((value: T | false, detail?: any, msg?: string) => unknown) | null;

/**
 * The line that was added. False: failed, and the user or callback has been told. Null: no answer came, so the line may
 * have been added. Undefined: the user has cancelled.
 */
type Added = Promise<ServerRecord | false | null | undefined>;

const quantityOf = (value: unknown) => Math.max(1, VekApi.isNumber(value) ? VekApi.getFloatValue(Number(value)) : 1);

/** The versions, colours and sizes of a style, or the reason why there are none. */
async function loadSkus({ style_id, department_id }: SkuOptions): Promise<Required<SkuOptions>['datas'] | string> {
  let result!: RequestResult;
  const info = await style.getInfoByStyleID(style_id!, department_id ?? '', (_, answered) => {
    result = answered;
  });
  if (!result.success) return '获取款式商品列表失败';
  const isWhole = info.stylevers.length && info.colors.length && info.sizes.length;
  return isWhole ? { ...info, stocks: [] } : '加载商品颜色尺码信息失败';
}

/** Moves the row with this id to the front, because the picker marks the first row as chosen. */
const beginningWith = (id: string | undefined, field: string, rows: ServerRecord[]): ServerRecord[] => {
  const isWanted = (row: ServerRecord) => String(VekApi.getVal(row, field, '1') ?? '') === id;
  return id ? [...rows.filter(isWanted), ...rows.filter((row) => !isWanted(row))] : rows;
};

async function askForSku(options: SkuOptions): Promise<Chosen | { failure: string } | undefined> {
  if (!options.style_id) return { failure: '款式编号不能为空' };
  const found = options.datas ?? (await loadSkus(options));
  if (typeof found === 'string') return { failure: found };
  const datas = {
    ...found,
    stylevers: beginningWith(options.stylever_id, 'stylever_id', found.stylevers),
    colors: beginningWith(options.color_id, 'color_id', found.colors),
  };
  return ask<Chosen>({ url: 'html/UI/choose_clothing_pop', eventName: 'choose_clothing', params: { ...options, datas } });
}

const isFailure = (chosen: unknown): chosen is { failure: string } => VekApi.isObject(chosen) && 'failure' in chosen;

/** Lets the user choose colour, size and quantity of a style. */
export async function chooseClothing(options: SkuOptions, callback?: Told<Chosen>): Promise<Chosen | false | undefined> {
  const chosen = await askForSku(options ?? {});
  if (isFailure(chosen)) {
    answer(callback, false, chosen.failure);
    return false;
  }
  if (chosen) answer(callback, chosen);
  return chosen;
}

/** Like `chooseClothing`, and adds the chosen goods to the open bill. */
export async function chooseClothingToPos(
  options: SkuOptions,
  callback?: Told<ServerRecord>,
  fail?: ((failed: false, msg: string) => unknown) | null,
): Added {
  const chosen = await askForSku(options ?? {});
  if (chosen === undefined) return undefined;
  if (isFailure(chosen)) {
    void VekApiUI.showToast(chosen.failure);
    answer(fail, false, chosen.failure);
    return false;
  }
  const { clothing_id, nums } = typeof chosen === 'string' ? { clothing_id: chosen, nums: 1 } : chosen;
  const { free, location_id, department_id } = options;
  return addPosSku(clothing_id, '', callback, '', nums, free, location_id, department_id);
}

export const chooseSKUToPos = (
  style_id: string,
  stylever_id?: string,
  callback?: Told<ServerRecord>,
  fail?: ((failed: false, msg: string) => unknown) | null,
  free?: number | string,
  location_id?: string,
  depot_id?: string,
): Added => {
  const department_id = depot_id || pageStore();
  return chooseClothingToPos({ style_id, stylever_id, department_id, free, location_id }, callback, fail);
};

interface Goods extends Terms {
  clothing_id: string;
  /** The code that the line keeps in place of the SKU's id. */
  code?: string;
  /** The code by which the SKU was found, which is recorded on the bill. */
  foundBy?: string;
  nums: unknown;
}

/** Adds a line to a bill; undefined when the bill is no longer open. */
async function addLine(bill_id: string, goods: Goods): Promise<ServerRecord | undefined | false | null> {
  const { clothing_id, code, foundBy, nums, free, location_id, department_id } = goods;
  if (foundBy) registerCode(bill_id, foundBy, clothing_id);
  let isLost: boolean | undefined;
  const { status, msg, obj } = await VekApi.invokeOld(
    'B501',
    {
      bill_id,
      depot_id: department_id || pageStore(),
      clothing_id,
      barcode: code || clothing_id,
      code: code || clothing_id,
      nums: quantityOf(nums),
      free: String(free) === '1' ? 1 : 0,
      returned: 0,
      location_id,
      ...(VekApi._5066_ === '1' ? { clerk_id: VekApi.getLoginUser().USERID } : {}),
    },
    (_, { unanswered }) => (isLost = unanswered === true),
  );
  if (String(status) === '1') return obj || undefined;
  const isAboutReturn = msg?.includes('按单退换货不允许修改数量，');
  // The message may say that a colleague is checking out the bill, or that the customer is paying.
  const refusal = ['添加商品到购物车失败', msg].filter(Boolean).join('：');
  void VekApiUI.showToast(isAboutReturn ? msg : isLost ? '没有收到答复，请核对购物车' : refusal);
  return isLost ? null : false;
}

async function add(goods: Goods, bill_id: string | undefined, callback: Told<ServerRecord> | undefined): Added {
  VekApiUI.loader.show();
  const bill = bill_id || (await getPosBillID(null, true));
  if (!bill) {
    VekApiUI.loader.hide(0);
    return false;
  }
  let line = await addLine(bill, goods);
  if (line === undefined) {
    const renewed = await getPosBillID(null, true);
    if (!renewed) return false;
    VekApi.storage('posNums', 0);
    line = await addLine(renewed, goods);
  }
  if (line === undefined) {
    VekApiUI.sendEvent('posNums', { num: 0 });
    void VekApiUI.showToast('零售单号失效，请重新获取');
  }
  if (!line) return line === undefined ? false : line;
  VekApiUI.sendEvent('posNums', { addNum: 1 });
  void VekApiUI.showToast('添加商品到购物车成功', 1000);
  answer(callback, line, goods.clothing_id);
  return line;
}

/**
 * Adds goods to the open bill, by a SKU's id or by a typed or scanned code. For a style the user first chooses colour
 * and size. The callback gets the new line and the SKU; if the SKUs of a style can't be loaded, it gets false, the
 * style and the reason. Any other failure is shown to the user, and the callback isn't called.
 */
export async function addPosSku(
  clothing_id: string,
  code?: string | Told<ServerRecord>,
  callback?: Told<ServerRecord>,
  bill_id?: string,
  nums?: unknown,
  free?: number | string,
  location_id?: string,
  depot_id?: string,
): Added {
  if (typeof code === 'function') return addPosSku(clothing_id, '', code, bill_id, nums, free, location_id, depot_id);
  const terms = { nums, free, location_id, department_id: depot_id };
  if (clothing_id) return add({ clothing_id, code: code ?? undefined, ...terms }, bill_id, callback);
  if (!code) {
    void VekApiUI.showToast('商品条码不能为空');
    return false;
  }
  const meaning = await readCode(code);
  if ('refused' in meaning || meaning.type === '') {
    void VekApiUI.showToast(('refused' in meaning ? meaning.refused : meaning.msg) || '没有找到该商品');
    return false;
  }
  const id = meaning.id || code;
  if (meaning.type === 0) return add({ clothing_id: id, foundBy: meaning.id && code, ...terms }, bill_id, callback);
  if (meaning.id) registerOnOpenBill(code, id);
  return chooseSKUToPos(id, '', callback, (_, msg) => answer(callback, false, id, msg), free, location_id, depot_id);
}
