/*
 * Registers the services that report on new members, sales, repeat purchases and lost members for
 * the stores in a call. The handlers turn the call into a scope, find the members behind one kind
 * of figure and derive counts, sums and shares from them. Comparisons repeat the calculation for
 * the nation scope and subtract the result. Nothing is kept between calls.
 */
import { round } from '../../../reports/figures';
import { service, type Ask } from '../../../server/service';
import { byCardType, sumOf } from '../../analysis/behind';
import { behind, growthOf, keysOf, type Kind, membersIn, nation, type Scope, scopeOf, shareOf } from '../figures';

const path = 'MiraBrelService.vip_analysis';
const takes = { form: 'invoke', keys: keysOf('beg_date end_date date_type') } as const;

service(`${path}.QueryNewVipAnalysisService`, { form: 'invoke', keys: keysOf('beg_date end_date') }, (ask) => {
  const scope = scopeOf(ask);
  const members = membersIn(ask, scope);
  // Held in a variable because it is both returned and compared: a growth of 12.5 against 10 for
  // the nation gives a `compare_rate` of 2.5.
  const growth = growthOf(ask, scope);
  return {
    new_vip: members.filter(({ joinedOn }) => ask.during(joinedOn)).length,
    all_vip: members.length,
    grow_rate: growth,
    compare_rate: round(growth - growthOf(ask, nation(ask))),
  };
});

/** How many percentage points a figure lies above that of all stores. */
const comparison = (ask: Ask, kind: Kind, own: number) => round(own - shareOf(ask, kind, nation(ask)));

/** Purchases in these stores by members of other stores. */
function ofOthers(ask: Ask, kind: Kind, scope: Scope) {
  const own = new Set(scope.stores.map(({ id }) => id));
  // The store a member belongs to decides here: with stores A and B in scope, a buyer who belongs
  // to C is counted, and one who belongs to B is not.
  const others = behind(ask, kind, scope).filter(([{ storeId }]) => !own.has(storeId));
  return { other_people: others.length, other_data: sumOf(others) };
}

function purchases(ask: Ask, kind: Kind, scope: Scope) {
  // The same list goes on to `shareOf`, so the share rests on the very members that are counted
  // and summed.
  const found = behind(ask, kind, scope);
  return { people_count: found.length, return_data: sumOf(found), data_zb: shareOf(ask, kind, scope, found) };
}

service(`${path}.QueryVipSaleService`, takes, (ask) => {
  const scope = scopeOf(ask);
  const sold = purchases(ask, 'sale', scope);
  return { ...sold, compare_rate: comparison(ask, 'sale', sold.data_zb), ...ofOthers(ask, 'sale', scope) };
});

// The real server takes long for these figures, so the page asks for each of them separately.
service(`${path}.QueryVipRebuyService`, takes, (ask) => purchases(ask, 'rebuy', scopeOf(ask)));
service(`${path}.QueryVipRebuyOtherService`, takes, (ask) => ofOthers(ask, 'rebuy', scopeOf(ask)));
// `nation_zb` is a difference, not the nation's share: 30 here against 25 for all stores gives 5,
// and a lower own share gives a negative number.
service(`${path}.QueryVipRebuyNationService`, takes, (ask) => ({
  nation_zb: comparison(ask, 'rebuy', shareOf(ask, 'rebuy', scopeOf(ask))),
}));

service(`${path}.QueryVipLossService`, takes, (ask) => {
  const scope = scopeOf(ask);
  const lost = behind(ask, 'loss', scope);
  const loss_rate = shareOf(ask, 'loss', scope, lost);
  return { loss_vip: lost.length, loss_rate, compare_rate: comparison(ask, 'loss', loss_rate) };
});

for (const [name, kind] of [
  ['QueryVipSaleCardTypeService', 'sale'],
  ['QueryVipRebuyCardTypeService', 'rebuy'],
  ['QueryVipLossCardTypeService', 'loss'],
] as const)
  service(`${path}.${name}`, takes, (ask) => {
    const found = behind(ask, kind, scopeOf(ask));
    // `zb_sum` is set rather than added up from the rows: 100 as soon as one member is found,
    // otherwise 0.
    return {
      cardTypeList: byCardType(ask.db, found).map(({ id, name: viptype_name, value, share, people }) => ({
        viptype_id: id,
        viptype_name,
        viptype_data: value,
        card_zb: share,
        people_count: people,
      })),
      data_sum: sumOf(found),
      people_sum: found.length,
      zb_sum: found.length ? 100 : 0,
    };
  });
