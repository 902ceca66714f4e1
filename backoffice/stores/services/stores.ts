import { visibleStores } from '../../server/ask';
import { byId } from '../../server/lookup';
import { storeRow } from '../rows';
import { Refusal, service } from '../../server/service';

for (const name of [
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DepotPartialMessage',
  'miraBillsService.archives.QueryDepotInfoServiceService',
]) {
  service(name, ({ db, store }) => {
    if (!store) throw new Refusal('店铺不存在');
    return [storeRow(db, store)];
  });
}

service('MiraBrelService.depot.CheckUserBandingDepotService', (ask) =>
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

service('MiraBrelService.depot.UpdateDepotCollectionStatusService', ({ db, user, text }) => {
  const store = byId(db.stores, text('depot_id'));
  if (!store) throw new Refusal('店铺不存在');
  store.favouriteOf = store.favouriteOf.filter((id) => id !== user.id);
  if (text('status') === '0') store.favouriteOf.push(user.id);
});

service('MiraBrelService.depot.CheckUserBandingDealerService', (ask) => {
  const own = new Set(visibleStores(ask.db, ask.user).map((store) => store.companyId));
  // The company chooser's search comes beside an empty `checkName`.
  const word = String(ask.params.check_name || ask.text('checkName'))
    .trim()
    .toLowerCase();
  const companies = ask.db.companies.filter(
    ({ id, name, code }) => own.has(id) && `${name} ${code}`.toLowerCase().includes(word),
  );
  const rows = companies.map(({ id, code, name }) => ({
    dealer_id: id,
    dealer_user_id: code,
    dealer_name: name,
    is_collect: '0',
  }));
  return ask.text('is_page') === '0' ? rows : ask.page(rows);
});

service('MiraBrelService.depot.QueryDepotManageTypeService', ({ db }) =>
  db.manageTypes.map(({ id, name }) => ({ manage_typeid: id, manage_type: id, manage_name: name })),
);

service('keloBrelService.service.wechatshop.QueryDepotVipUrlService', (ask) => {
  const store = byId(ask.db.stores, ask.text('depotId'));
  return store?.hasShop ? [{ wechat_vipurl: `${ask.origin}/shop/api/qr.php?`, pubaccount_id: `gh_${store.companyId}` }] : [];
});
