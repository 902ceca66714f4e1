/*
 * Keeps the list of styles that clerks have to recommend, with one call that sets or clears
 * entries by clerk and another that removes them by store.
 */
import { byId } from '../../server/lookup';
import { service } from '../../server/service';

service(
  'MiraBrelService.clothing.UpdateMainStyleService',
  { form: 'invoke', keys: 'user_ids style_ids type status depot_ids' },
  ({ db, text, list }) => {
    const [clerkIds, styleIds, kind] = [list('user_ids'), list('style_ids'), text('type') || '0'];
    // Matching entries go first in either case, so setting the same style again leaves no
    // duplicate.
    db.featured = db.featured.filter(
      (one) => !(clerkIds.includes(one.clerkId) && styleIds.includes(one.styleId) && one.kind === kind),
    );
    // Only status "0" adds entries; any other ends with the removal above.
    if (text('status') !== '0') return;
    for (const clerkId of clerkIds) {
      // The clerk's own store counts. `depot_ids` is of no use: head office sends its own id there, which isn't a store.
      const storeId = byId(db.users, clerkId)?.storeId ?? '';
      for (const styleId of styleIds) db.featured.push({ clerkId, styleId, kind, storeId });
    }
  },
);

service(
  'MiraBrelService.clothing.DeleteMainStyleService',
  { form: 'invoke', keys: 'user_id style_ids depot_ids' },
  ({ db, list }) => {
    const [storeIds, styleIds] = [list('depot_ids'), list('style_ids')];
    // An entry goes only if both its store and its style are listed, whatever its clerk or kind.
    db.featured = db.featured.filter((one) => !storeIds.includes(one.storeId) || !styleIds.includes(one.styleId));
  },
);
