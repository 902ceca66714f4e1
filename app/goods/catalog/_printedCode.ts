/*
 * Turns the code on a label into style, colour and size by asking the outside platform. `skuIn`
 * decides for both sides whether an answer counts: `judge` has one without a SKU logged as a
 * failure, and the reader then shows a toast.
 */
import { type RequestResult, Vek, VekApiUI } from 'core';
import { recordOf, text } from 'kit';
import { askPlatform } from './_platform';

export interface Sku {
  style_id: string;
  color_id: string;
  size_id: string;
}

/**
 * The length alone decides; the characters are not looked at.
 */
export const isPrintedCode = (code: string): boolean => code.length === 22;

function skuIn({ data }: RequestResult): Sku | undefined {
  const found = recordOf(data);
  const sku = { style_id: text(found, 'productNo'), color_id: text(found, 'colorNo'), size_id: text(found, 'sizeNo') };
  // One filled field is enough, so a SKU may have empty parts.
  return Object.values(sku).some(Boolean) ? sku : undefined;
}

function judge(result: RequestResult) {
  if (skuIn(result)) return undefined;
  const { resultCode, errorMessage, success = result.success } = Vek.getJson(result._s_ ?? result.data);
  return { state: '0', error: JSON.stringify({ resultCode, errorMessage, success }) } as const;
}

/** Reads the SKU from the code on a piece's label. When there is none, that is shown. */
export async function readPrintedCode(barcodes: string): Promise<Sku | undefined> {
  VekApiUI.loader.show();
  const result = await askPlatform({ barcodes, action: 'getSKUByBarcodes' }, judge);
  const sku = skuIn(result);
  if (!sku) void VekApiUI.showToast(result.success ? '系统无此条码信息' : '查询条码信息失败');
  return sku;
}
