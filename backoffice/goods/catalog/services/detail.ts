/*
 * Answers the calls behind the detail view of goods: a style colour with its texts, the colours,
 * sizes and versions of a style, pictures, matching styles, and following. Most calls find a style
 * or style colour by the id sent and shape it with the shared row builders; selling points come
 * from the style's sheet. Only the last service changes data, the list of followers kept on each
 * style colour.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { styleColorRow } from '../../rows';
import { findGoods } from '../../shelves';
import type { Style } from '../../tables/goods';
import { askedStyleColor, procedures, propertiesRow, withEntities } from '../rows';

service(
  `${procedures}Mobile_Output_StyleColorListDetail`,
  { form: 'invoke', keys: 'stycolver_id style_id? color_id? stylever_id?' },
  ({ db, user, text }) => {
    const goods = byId(db.styleColors, text('stycolver_id'));
    // An unknown id gives an empty list here, whereas the detail service that uses askedStyleColor
    // refuses the call.
    if (!goods) return [];
    // The outer fallback covers a style without a sheet, the defaults a sheet that lacks one of
    // the fields.
    const { sellingPoints = '', video = '' } = byId(db.styleSheets, goods.styleId) ?? {};
    // The same selling points go out twice, once as stored and once escaped for markup.
    const texts = { fab_data: sellingPoints, fab_summary: withEntities(sellingPoints), video_data: video };
    return [inCapitals({ ...styleColorRow(db, goods, user), ...texts })];
  },
);

service(`${procedures}Mobile_Output_ColorListByStyle`, { form: 'invoke', keys: 'style_id stylever_id' }, ({ db, user, text }) =>
  db.styleColors
    .filter(({ styleId, versionId }) => styleId === text('style_id') && versionId === text('stylever_id'))
    .map((goods) => inCapitals(styleColorRow(db, goods, user))),
);

// With code type "1" the code is the id of a style colour and gives its one picture. With another
// type it is a style's id and gives the pictures of all its colours.
service('keloBrelService.service.clothing.ClothingPictureStyQueryService', { form: 'invoke', keys: 'code code_type' }, (ask) =>
  ask.db.styleColors
    .filter(({ id, styleId }) => (ask.text('code_type') === '1' ? id : styleId) === ask.text('code'))
    .map(({ picture }) => picture),
);

service('com.kelo.app.service.clothing.QueryClothingDetailService', { form: 'invoke', keys: 'stycolver_id' }, (ask) => {
  const { db } = ask;
  const { styleId } = askedStyleColor(ask);
  const fab_summary = withEntities(byId(db.styleSheets, styleId)?.sellingPoints ?? '');
  return [{ ...propertiesRow(db, byId(db.styles, styleId)!), fab_summary }];
});

/** Styles that go with the one that the call names: others of the same brand and season, in the same colour. */
function matchesOf({ db, user, text }: Ask) {
  const goods = byId(db.styleColors, text('stycolver_id'));
  if (!goods) return [];
  const style = byId(db.styles, goods.styleId)!;
  // Asking for another class also leaves out the style itself, which would otherwise match its own
  // brand and season.
  const isMatch = ({ brandId, seasonCode, classCode }: Style) =>
    brandId === style.brandId && seasonCode === style.seasonCode && classCode !== style.classCode;
  return db.styleColors
    .filter(({ styleId, colorId }) => colorId === goods.colorId && isMatch(byId(db.styles, styleId)!))
    .map((match) => styleColorRow(db, match, user));
}

// The first eight in table order; the paged service below offers the rest.
service('com.kelo.app.service_style.QueryStycolverAllotService', { form: 'invoke', keys: 'stycolver_id' }, (ask) =>
  matchesOf(ask).slice(0, 8),
);

service(
  'com.kelo.app.service_style.QueryStycolverAllotPageService',
  { form: 'invoke', keys: 'stycolver_id param pageindex pagesize', search: 'param' },
  (ask) => {
    // The search text may also be a code that leads to a SKU. Its style colour is then found by
    // id, but only if it is among the matches; without a SKU this is undefined and only the text
    // search counts.
    const scanned = findGoods(ask.db, ask.text('param'))?.sku?.styleColorId;
    const found = matchesOf(ask).filter(
      ({ stycolver_id, style_name }) => stycolver_id === scanned || ask.matches(stycolver_id, style_name),
    );
    return ask.page(found);
  },
);

service(
  'MiraBrelService.clothing.QueryClothingDetailService',
  { form: 'invoke', keys: 'style_id user_id depot_ids' },
  ({ db, text }) => {
    const style = byId(db.styles, text('style_id'));
    if (!style) return {};
    const imgList = db.styleColors
      .filter(({ styleId }) => styleId === style.id)
      .map(({ colorId, picture }) => ({ color_id: colorId, image: picture }));
    return { ...propertiesRow(db, style), imgList };
  },
);

service('MiraBrelService.clothing.QueryClothingSummaryService', { form: 'invoke', keys: 'style_id' }, ({ db, text }) => ({
  data_content: withEntities(byId(db.styleSheets, text('style_id'))?.sellingPoints ?? ''),
}));

service('MiraBrelService.clothing.QueryClothingColorAndSizeService', { form: 'invoke', keys: 'style_id' }, ({ db, text }) => {
  const skus = db.skus.filter(({ styleId }) => styleId === text('style_id'));
  // Filtering the full list, not the SKUs, names each entry once and keeps the list's order,
  // however many SKUs share it. The spelling makes the field names: "color" gives color_id and
  // color_name.
  const listOf = (all: { id: string; name: string }[], field: 'versionId' | 'colorId' | 'sizeId', spelt: string) =>
    all
      .filter(({ id }) => skus.some((sku) => sku[field] === id))
      .map(({ id, name }) => ({ [`${spelt}_id`]: id, [`${spelt}_name`]: name }));
  return {
    styleverList: listOf(db.versions, 'versionId', 'stylever'),
    colorList: listOf(db.colors, 'colorId', 'color'),
    sizeList: listOf(db.sizes, 'sizeId', 'size'),
  };
});

service(
  `${procedures}Mobile_Input_ClothingConcern`,
  { form: 'invoke', keys: 'style_id user_id color_id data_state' },
  ({ db, user, text }) => {
    // The loop goes on after a hit, because one style and colour can occur in several versions,
    // and following applies to them all.
    for (const goods of db.styleColors) {
      if (goods.styleId !== text('style_id') || goods.colorId !== text('color_id')) continue;
      // Taking the user out first keeps the list free of duplicates when somebody follows twice.
      // State "0" then adds the user again, and any other state leaves them out.
      goods.followerIds = goods.followerIds.filter((id) => id !== user.id);
      if (text('data_state') === '0') goods.followerIds.push(user.id);
    }
  },
);
