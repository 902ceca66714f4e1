/*
 * Lists users to choose from: a store's clerks with their member and style counts, colleagues
 * within a chosen range, and the clerks who are to recommend a style. Each service filters
 * db.users in memory and builds its rows with userRow; the first two also search and page.
 */
import { isRecommended } from '../../goods/tables/wishes';
import { storeScope } from '../../stores/keys';
import { byId } from '../../server/lookup';
import type { User } from '../tables/people';
import { userRow } from '../rows';
import { service } from '../../server/service';

const canBeChosen = (user: User) => user.enabled && !user.hasLeft && user.passwordHash !== '';

/** The clerks of some stores, with the number of members that each clerk looks after and of styles that she features. */
service(
  'MiraBrelService.Vip.QueryClerkListService',
  { form: 'invoke', keys: `pageIndex pageSize check_name ${storeScope} order_column type?` },
  (ask) => {
    const { db, text } = ask;
    const stores = new Set(ask.stores().map(({ id }) => id));
    // Counts once and returns a lookup, so that the tables aren't scanned again for each clerk.
    // With ids 7, 7, 9 the lookup gives 2 for user 7 and 0 for user 8.
    const count = (ids: string[]) => {
      const sums = new Map<string, number>();
      for (const id of ids) sums.set(id, (sums.get(id) ?? 0) + 1);
      return ({ id }: User) => sums.get(id) ?? 0;
    };
    const members = count(db.members.map(({ clerkId }) => clerkId));
    // Without a type, entries of every kind are counted.
    const styles = count(db.featured.filter(({ kind }) => !text('type') || kind === text('type')).map(({ clerkId }) => clerkId));
    const clerks = db.users.filter(
      (user) =>
        user.type === '2' &&
        canBeChosen(user) &&
        stores.has(user.storeId) &&
        ask.matches(user.name, user.code, user.jobNo, user.mobile),
    );
    // Sorting comes before the mapping because the counters take a User, and before paging so that
    // the order runs across pages.
    return ask.page(
      ask.sorted(clerks, { '1': members, '2': styles }).map((user) => ({
        ...userRow(db, user),
        vip_sum: members(user),
        style_num: styles(user),
      })),
    );
  },
);

/** Users of a store, of its company, or of the head office. */
service(
  'MiraBrelService.Common.QueryUserListService',
  { form: 'invoke', keys: 'pageIndex pageSize user_id search user_types user_range department_id?' },
  (ask) => {
    const { db, store, text } = ask;
    const range = text('user_range');
    // The filters apply only for certain values: user_types 0 keeps users of type 0, range 0 keeps
    // the caller's store, and range 1 keeps its company, including users who have that company in
    // companyIds. Other values restrict nothing.
    return ask.page(
      db.users
        .filter(
          (user) =>
            canBeChosen(user) &&
            (text('user_types') !== '0' || user.type === '0') &&
            (range !== '0' || user.storeId === store?.id) &&
            (range !== '1' ||
              byId(db.stores, user.storeId)?.companyId === store?.companyId ||
              user.companyIds.includes(store?.companyId ?? '')) &&
            ask.matches(user.name, user.code, user.jobNo, user.mobile),
        )
        .map((user) => userRow(db, user)),
    );
  },
);

/** The clerks who are to recommend a style. */
service(
  'MiraBrelService.clothing.QueryMainStyleUserService',
  { form: 'invoke', keys: 'style_id user_id depot_ids? type' },
  ({ db, text, list }) => {
    // A kind other than 0 or 2 matches both, and an empty list of stores matches all stores.
    const [styleId, kind, storeIds] = [text('style_id'), text('type'), list('depot_ids')];
    // The set keeps a clerk who features the style in several entries from being listed twice.
    const ids = new Set(
      db.featured
        .filter(isRecommended(db))
        .filter(
          (one) =>
            one.styleId === styleId &&
            (!['0', '2'].includes(kind) || one.kind === kind) &&
            (!storeIds.length || storeIds.includes(one.storeId)),
        )
        .map(({ clerkId }) => clerkId),
    );
    // The rows follow the order of db.users, not that of the featured entries.
    return db.users.filter(({ id }) => ids.has(id)).map((user) => userRow(db, user));
  },
);
