/*
 * Answers which choices a filter can offer, taken from the goods that exist and not from fixed
 * lists. The styles of the asked brands, or of the store's brands, are turned into one dictionary
 * per trait. Some services return these as a list of named groups, others as one object with a
 * field per name. Colours and sizes take a way of their own through the SKUs.
 */
import type { Database } from '../../../server/database';
import { type Ask, service } from '../../../server/service';
import { dictionary, kindFilter, styleFilter, type Trait } from '../../traits';

/** The styles of these brands; without brands, all styles. */
const stylesOf = (db: Database, brandIds: string[] = []) =>
  db.styles.filter(({ brandId }) => !brandIds.length || brandIds.includes(brandId));

/**
 * The keys of traits become the names in the answer, the values say which trait is read. Undefined
 * brandIds take the default of stylesOf, so a call without a known store gets the choices of all
 * styles.
 */
const groups = (db: Database, brandIds: string[] | undefined, traits: Record<string, Trait>) =>
  Object.entries(traits).map(([name, trait]) => ({ name, list: dictionary(db, stylesOf(db, brandIds), trait) }));

/**
 * The traits are fixed when a service is registered, the ask arrives with each call. That lets two
 * services share the code under different field names.
 */
const listsOfBrand = (traits: Record<string, Trait>) => (ask: Ask) =>
  Object.fromEntries(groups(ask.db, ask.list('brand_id'), traits).map(({ name, list }) => [name, list]));

service('keloBrelService.clothing.QueryClothingStyleFilterService', { form: 'invoke', keys: 'depot_id' }, ({ db, store }) =>
  groups(db, store?.brandIds, styleFilter),
);

// Brands named in the call take precedence over those of the store.
service(
  'keloBrelService.clothing.QueryKindClassFilterService',
  { form: 'invoke', keys: 'depot_id brand_ids' },
  ({ db, store, list }) => groups(db, list('brand_ids').length ? list('brand_ids') : store?.brandIds, kindFilter),
);

service(
  'com.kelo.app.service.digest.QueryDigestFilterService',
  { form: 'invoke', keys: 'brand_id' },
  listsOfBrand({ year: 'year', newTop: 'season', sex: 'sex', category: 'category', sort: 'sort', styleClassSubList: 'subClass' }),
);

service(
  'com.kelo.app.service.stock.StockCheckService',
  { form: 'invoke', keys: 'brand_id' },
  listsOfBrand({
    year_CodeList: 'year',
    month_CodeList: 'season',
    sex: 'sex',
    category: 'category',
    sort: 'sort',
    style_kind_CodeList: 'kind',
    style_Class_CodeList: 'styleClass',
    style_Subclass_CodeList: 'subClass',
  }),
);

// One loop registers both services. The const assertion keeps the names as literal types, so that
// db[table] and sku[field] can be checked.
for (const [name, list, table, field] of [
  ['StockCheckColorService', 'colorList', 'colors', 'colorId'],
  ['StockCheckSizeService', 'sizeList', 'sizes', 'sizeId'],
] as const) {
  service(`com.kelo.app.service.stock.${name}`, { form: 'invoke', keys: 'brand_id' }, (ask) => {
    const styleIds = new Set(stylesOf(ask.db, ask.list('brand_id')).map(({ id }) => id));
    // The way leads from brands to styles to SKUs to the ids in use. Filtering the table by these
    // ids keeps the table's order, names each entry once and leaves out colours or sizes that no
    // SKU of the brands has.
    const ids = new Set(ask.db.skus.filter(({ styleId }) => styleIds.has(styleId)).map((sku) => sku[field]));
    return { [list]: ask.db[table].filter(({ id }) => ids.has(id)).map((one) => ({ DICT_CODE: one.id, DICT_NAME: one.name })) };
  });
}

service('keloBrelService.service.clothing.DepotByBrandGroupQueryService', { form: 'invoke', keys: 'depot_id' }, ({ db, store }) =>
  dictionary(db, stylesOf(db, store?.brandIds), 'brandGroup').map(({ DICT_CODE, DICT_NAME }) => ({
    group_code: DICT_CODE,
    group_name: DICT_NAME,
  })),
);
