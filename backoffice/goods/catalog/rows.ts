/*
 * Holds what several goods services share: the prefix of procedure names, the escaping of texts
 * for markup, the lookup of the style colour that a call names, and the row of a style's
 * properties.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Style, StyleColor } from '../tables/goods';
import { traits } from '../traits';

export const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API/';

/**
 * The ampersand must be replaced first. Otherwise "<" would become "&lt;" and then "&amp;lt;".
 */
export const withEntities = (markup: string) =>
  markup.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

export function askedStyleColor({ db, text }: Ask): StyleColor {
  const found = byId(db.styleColors, text('stycolver_id'));
  if (!found) throw new Refusal('没有找到该商品');
  return found;
}

/** A style's properties as texts. */
export function propertiesRow(db: Database, style: Style) {
  // The sheet has the same id as its style. Without one, the three fields read from it stay
  // undefined.
  const sheet = byId(db.styleSheets, style.id);
  return {
    style_id: style.id,
    style_name: style.name,
    style_jprice: style.tagPrice,
    brand_name: traits.brand(db, style).name,
    style_year: style.yearCode,
    style_month: traits.season(db, style).name,
    style_subclass: traits.subClass(db, style).name,
    style_sex: traits.sex(db, style).name,
    mianliao: style.fabric,
    style_technology: sheet?.process,
    style_washing: sheet?.washing,
    style_origin: sheet?.origin,
  };
}
