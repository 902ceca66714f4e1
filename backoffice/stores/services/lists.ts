/*
 * Answers three paged lists of stores: all shops, those visible to the user, and the user's
 * favourites. One helper filters by name and code before it cuts the page, so pages hold only
 * matches.
 */
import { visibleStores } from '../../server/ask';
import { storeRow } from '../rows';
import { service, type Ask } from '../../server/service';
import type { Store } from '../tables/places';

const find = (ask: Ask, stores: Store[]) =>
  ask.page(stores.filter((store) => ask.matches(store.name, store.code)).map((store) => storeRow(ask.db, store)));

const common = 'MiraBrelService.drp.background.common';
service(`${common}.QueryDeportService`, { form: 'invoke', keys: 'pageIndex pageSize serch_key' }, (ask) =>
  find(
    ask,
    ask.db.stores.filter((store) => store.kind === 'store'),
  ),
);
service(`${common}.QueryUserPowerDepotService`, { form: 'invoke', keys: 'pageIndex pageSize serch_key' }, (ask) =>
  find(ask, visibleStores(ask.db, ask.user)),
);

// A favourite is listed only while its store is among the user's visible ones.
service('MiraBrelService.depot.QueryUserCollectionDepotService', { form: 'invoke', keys: 'pageIndex pageSize user_id' }, (ask) =>
  find(
    ask,
    visibleStores(ask.db, ask.user).filter((store) => store.favouriteOf.includes(ask.user.id)),
  ),
);
