/*
 * Builds the descriptive part of the answers about goods by joining a style colour or an SKU with
 * the tables it refers to. skuRow extends styleColorRow, so a field added there shows up in SKU
 * rows as well.
 */
import type { User } from '../clerks/tables/people';
import type { Sku, StyleColor } from './tables/goods';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';

/**
 * Style, colour, version and brand must exist for the style colour, as a missing one throws. The
 * user matters for user_concern alone. The style's tag price and the style colour's own are
 * separate values.
 */
export function styleColorRow(db: Database, styleColor: StyleColor, user: User) {
  const style = byId(db.styles, styleColor.styleId)!;
  return {
    stycolver_id: styleColor.id,
    style_id: style.id,
    style_name: style.name,
    color_id: styleColor.colorId,
    color_name: byId(db.colors, styleColor.colorId)!.name,
    stylever_id: styleColor.versionId,
    stylever_name: byId(db.versions, styleColor.versionId)!.name,
    stycolver_img: styleColor.picture,
    clothing_img: styleColor.picture,
    stycolver_jprice: styleColor.tagPrice,
    clothing_jprice: styleColor.tagPrice,
    style_jprice: style.tagPrice,
    style_sprice: style.salePrice,
    brand_id: style.brandId,
    brand_name: byId(db.brands, style.brandId)!.name,
    style_year: style.yearCode,
    user_concern: styleColor.followerIds.includes(user.id) ? 1 : 0,
  };
}

/**
 * The SKU's style colour and size must exist too.
 */
export const skuRow = (db: Database, sku: Sku, user: User) => ({
  ...styleColorRow(db, byId(db.styleColors, sku.styleColorId)!, user),
  clothing_id: sku.id,
  barcode: sku.barcode,
  size_id: sku.sizeId,
  size_name: byId(db.sizes, sku.sizeId)!.name,
  sprice: sku.price,
});
