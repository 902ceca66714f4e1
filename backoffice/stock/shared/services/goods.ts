/*
 * Registers the lookups that bills of several kinds share: sizes, names and versions of a style,
 * goods categories, a bill's lines and its stock check. The style lookups read the tables
 * directly. The last two services know no kind of bill themselves: they ask the kinds registered
 * through `showLines` and `checkStock`, and refuse the call if none of them answers.
 */
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { checkOf } from '../checking';
import { sizesCode, skusOfVersion } from '../matrix';
import { linesToShow } from '../viewing';

service(sizesCode, { form: 'invokeOld', keys: 'p0670_id style_id stylever_id sell_code' }, ({ db, text }) => {
  // Several colours can share a size. Filtering the size table by a set lists each size once, in
  // the table's order.
  const sizeIds = new Set(skusOfVersion(db, text('style_id'), text('stylever_id')).map(({ sizeId }) => sizeId));
  return db.sizes.filter(({ id }) => sizeIds.has(id)).map(({ id, name }) => ({ SIZE_ID: id, SIZE_NAME: name }));
});

const ofStyle = ['style_id p0670_id', 'style_id P0670_ID'];

service('B345', { form: 'invokeOld', keys: ofStyle }, ({ db, text }) => {
  const style = byId(db.styles, text('style_id'));
  if (!style) throw new Refusal('没有找到该款式');
  return { STYLE_ID: style.id, STYLE_NAME: style.name };
});

service('B340', { form: 'invokeOld', keys: ofStyle }, ({ db, text }) => {
  const versionIds = new Set(
    db.styleColors.filter(({ styleId }) => styleId === text('style_id')).map(({ versionId }) => versionId),
  );
  return db.versions.filter(({ id }) => versionIds.has(id)).map(({ id, name }) => ({ STYLEVER_ID: id, STYLEVER_NAME: name }));
});

/** The goods categories of a store. Most bills store the name of a category, stock-takes store its code. */
service('BB4C', { form: 'invokeOld', keys: ['depot_id', ''] }, ({ db }) =>
  db.goodsCategories.map(({ code, name }) => ({ DICT_CODE: code, DICT_NAME: name })),
);

service('com.kelo.service.comment.QueryBillDetailedService', { form: 'invoke', keys: 'depot_id p0670_id bill_id' }, (ask) => {
  // An empty list is truthy, so a bill without lines is returned as such; only undefined leads to
  // the refusal.
  const lines = linesToShow(ask);
  if (!lines) throw new Refusal('单据不存在');
  return lines;
});

service(
  'miraBillsBusinessService.Bill.CheckStock',
  { form: 'invokeV3Java', keys: ['v1{ p0670_id check_type }', 'v1{ depot_id p0670_id check_type=0 }'] },
  (ask) => {
    const kind = checkOf(ask);
    if (!kind) throw new Refusal('单据不存在');
    // The check reports insufficient stock by throwing, so returning without a value means that it
    // passed.
    kind.check(ask);
  },
);
