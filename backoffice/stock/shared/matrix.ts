import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';

/** The code of the service that returns the sizes of a style. The column heads of every kind of bill contain this code. */
export const sizesCode = 'B343';

/** The column heads of a bill's size matrix. */
export const matrixHeads = () => ({
  LIST: [
    { HEAD_CODE: 'COLOR_NAME', HEAD_NAME: '颜色', HEAD_EXTVALUE: '' },
    { HEAD_CODE: 'NUMS', HEAD_NAME: '数量', HEAD_EXTVALUE: '' },
    { HEAD_CODE: 'NUM_', HEAD_NAME: '尺码', HEAD_EXTVALUE: sizesCode },
  ],
});

export const skusOfVersion = (db: Database, styleId: string, versionId: string) =>
  db.skus.filter((sku) => sku.styleId === styleId && sku.versionId === versionId);

/** A row for each colour of the style that the call names. It has a field for each size of the colour. */
export function colorRows({ db, text }: Ask, quantityOf: (skuId: string) => number) {
  const skus = skusOfVersion(db, text('style_id'), text('stylever_id'));
  return [...new Set(skus.map(({ colorId }) => colorId))].map((colorId) => {
    const sizes = skus
      .filter((sku) => sku.colorId === colorId)
      .map(({ id, sizeId }) => [`NUM_${sizeId}`, quantityOf(id)] as const);
    return {
      COLOR_ID: colorId,
      COLOR_NAME: `[${colorId}]${byId(db.colors, colorId)!.name}`,
      NUMS: sizes.reduce((sum, [, quantity]) => sum + quantity, 0),
      ...Object.fromEntries(sizes),
    };
  });
}

/** The SKU that a call names, either by its id or by style, colour, size and version. */
export const skuAsked = ({ db, text }: Ask) =>
  byId(db.skus, text('clothing_id') || text('style_id') + text('color_id') + text('size_id') + text('stylever_id'));
