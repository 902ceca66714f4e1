import { $, addPosSku, createRows, definePage, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, failureBlock, number, onNewDay, request, rowsOf, text } from 'kit';
import { outsideQueue, type Params } from './_asking';

interface SkuTableOptions {
  service: string;
  query: Params;
  /** The rows of a reply. */
  rows: (result: RequestResult) => unknown;
  /** The fields of the total row, each with the field of the sizes that is added up for it. */
  totals: Record<string, string>;
  /** Called when sizes have been drawn. */
  drawn?: () => void;
}

interface SkuTable {
  /** Shows a style colour. Only one that hasn't been shown before is asked for. */
  show(stycolver_id: string): Promise<void>;
  /** Reads the shown style colour anew, and the others when they are shown again. If that fails, the table stays as it is. */
  refresh(): Promise<void>;
}

/** The sizes of a style colour in the page's `<div class="skus"></div>`, by the templates "sku" and "sku-total". */
export function skuTable({ service, query, rows, totals, drawn }: SkuTableOptions): SkuTable {
  const known = new Map<string, ServerRecord[]>();
  const place = $('.skus');
  let lastLoad = 0;
  let shown = '';

  definePage({ addToBill: (sku: ServerRecord) => void addPosSku(text(sku, 'clothing_id')) });

  function drawSizes(skus: ServerRecord[]): void {
    if (!skus.length) return void place.html('<div class="nodata">暂无数据</div>');
    const sum = (field: string) => Vek.getFloatValue(skus.reduce((all, sku) => all + number(sku, field), 0));
    const total = Object.fromEntries(Object.entries(totals).map(([name, field]) => [name, sum(field)]));
    draw(place, 'sku', skus, (sku) => ({ isForSale: number(sku, 'DEPOT_STOCK_NUM') > 0 || text(sku, 'ADD_POS') === '0' }));
    place.append(createRows(VekApiUI.getTemplateByID('sku-total'), [{ ...total, SKU_NUM: skus.length }]));
    drawn?.();
  }

  async function show(stycolver_id: string): Promise<void> {
    const own = ++lastLoad;
    const isSame = shown === stycolver_id;
    shown = stycolver_id;
    if (known.has(stycolver_id)) return drawSizes(known.get(stycolver_id)!);
    // The former colour's figures must not stand below another colour's head.
    if (!isSame) place.html('<div class="load-more loading">正在加载</div>');
    const result = await request(outsideQueue(service), { stycolver_id, ...query });
    if (own !== lastLoad) return;
    if (!result.success) {
      const msg = result.msg || '获取库存信息失败';
      if (isSame && !place.find('.loading, .nodata').length) return void VekApiUI.showToast(msg);
      return void place.empty().append(failureBlock('nodata failed', { msg }, () => show(stycolver_id)));
    }
    const skus = rowsOf(rows(result));
    if (skus.length) known.set(stycolver_id, skus);
    drawSizes(skus);
  }

  function refresh(): Promise<void> {
    known.clear();
    return show(shown);
  }

  // On a new day the figures beside the table are read anew too.
  onNewDay(refresh);
  return { show, refresh };
}
