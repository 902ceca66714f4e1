/*
 * Answers calls about single stores, favourites, companies, manage types and the member shop.
 * Favourites are kept as user ids on the store itself: one service changes that list, and the list
 * of stores reads it for `is_collect`.
 */
import { visibleStores } from '../../server/ask';
import { byId } from '../../server/lookup';
import { storeRow } from '../rows';
import { Refusal, service } from '../../server/service';

const toAll = 'anybody: everybody may know where a store is and how to reach it';

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DepotPartialMessage',
  { form: 'invoke', keys: 'department_id', whose: { department_id: toAll } },
  ({ db, store }) => {
    if (!store) throw new Refusal('店铺不存在');
    return [storeRow(db, store)];
  },
);

/** The phone asks this for the channel of the user's store. For users without a store the answer is empty. */
service(
  'miraBillsService.archives.QueryDepotInfoServiceService',
  { form: 'invokeV3Java', keys: 'v1{ depot_id }', whose: { depot_id: toAll } },
  ({ db, user, store }) => {
    // Only users of type "2" must have a store; for others a missing one is normal and gives an
    // empty list.
    if (!store && user.type === '2') throw new Refusal('店铺不存在');
    return store ? [storeRow(db, store)] : [];
  },
);

service(
  'MiraBrelService.depot.CheckUserBandingDepotService',
  {
    form: 'invoke',
    keys: 'user_id dealer_ids depot_check_name manage_typeId pageIndex? pageSize? depot_order_column? depot_order_type?',
  },
  (ask) =>
    ask.page(
      ask
        .stores()
        .filter((store) => ask.matches(store.name, store.code))
        .map((store) => ({
          ...storeRow(ask.db, store),
          is_collect: store.favouriteOf.includes(ask.user.id) ? '1' : '0',
        })),
    ),
);

service(
  'MiraBrelService.depot.UpdateDepotCollectionStatusService',
  { form: 'invoke', keys: 'user_id depot_id status' },
  ({ db, user, text }) => {
    const store = byId(db.stores, text('depot_id'));
    if (!store) throw new Refusal('店铺不存在');
    // Removing the id first keeps it from being stored twice when a store is marked again. Status
    // "0" then adds it, and any other value leaves it removed, whereas `is_collect` shows a
    // favourite as "1".
    store.favouriteOf = store.favouriteOf.filter((id) => id !== user.id);
    if (text('status') === '0') store.favouriteOf.push(user.id);
  },
);

service(
  'MiraBrelService.depot.CheckUserBandingDealerService',
  { form: 'invoke', keys: 'user_id checkName is_page pageIndex? pageSize? check_name?' },
  (ask) => {
    // Companies are reached through the visible stores, so one without such a store is never
    // listed. The set holds each company once, however many of its stores are visible.
    const own = new Set(visibleStores(ask.db, ask.user).map((store) => store.companyId));
    // The page for choosing a company sends its search text as `check_name`, next to an empty `checkName`.
    const word = String(ask.params.check_name || ask.text('checkName'))
      .trim()
      .toLowerCase();
    // An empty search word is contained in every text, so it keeps all of the user's companies.
    const companies = ask.db.companies.filter(
      ({ id, name, code }) => own.has(id) && `${name} ${code}`.toLowerCase().includes(word),
    );
    const rows = companies.map(({ id, code, name }) => ({
      dealer_id: id,
      dealer_user_id: code,
      dealer_name: name,
      is_collect: '0',
    }));
    // With `is_page` "0" the caller gets the bare array of all rows instead of a page.
    return ask.text('is_page') === '0' ? rows : ask.page(rows);
  },
);

service('MiraBrelService.depot.QueryDepotManageTypeService', { form: 'invoke', keys: 'user_id' }, ({ db }) =>
  db.manageTypes.map(({ id, name }) => ({ manage_typeid: id, manage_type: id, manage_name: name })),
);

/** The keys that the phone also sends when a clerk shares a scheme. */
const shared = `userId userName scheme_id scheme_name scheme_begdate scheme_enddate scheme_state scheme_remark? cover_img?
  award_desc?`;
const shopKeys = ['depotId', `depotId ${shared}`];

service(
  'keloBrelService.service.wechatshop.QueryDepotVipUrlService',
  { form: 'invoke', keys: shopKeys, whose: { scheme_id: 'anybody: all stores have the same schemes' } },
  (ask) => {
    const store = byId(ask.db.stores, ask.text('depotId'));
    // An unknown store and one without a shop get the same empty list, not a refusal.
    return store?.hasShop ? [{ wechat_vipurl: `${ask.origin}/shop/api/qr.php?`, pubaccount_id: `gh_${store.companyId}` }] : [];
  },
);
