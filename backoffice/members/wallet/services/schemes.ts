/*
 * Shows the top-up schemes in three ways: the scheme with percentage tiers, the paged list of
 * schemes with fixed amounts, and the texts of a single scheme. The first two start from
 * `offered`, so they respect dates, store and card type, and then pick by whether `tiers` or
 * `amounts` is filled.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import type { TopUpScheme } from '../tables/schemes';

const topic = 'MiraBrelService.vip_purse';

/** The top-up schemes that the store offers today to holders of the member's card. */
const offered = ({ db, text }: Ask): TopUpScheme[] =>
  db.topUpSchemes.filter(
    ({ begin, end, exceptStoreIds, cardTypeIds }) =>
      begin <= day() &&
      day() <= end &&
      !exceptStoreIds.includes(text('department_id')) &&
      (!cardTypeIds.length || cardTypeIds.includes(text('viptype_id'))),
  );

const schemeRow = ({ id, title, cover, begin, end }: TopUpScheme) => ({
  scheme_id: id,
  title,
  cover_img: cover,
  beg_date: begin,
  end_date: end,
});

service(`${topic}.QueryVipChargeFreeService`, { form: 'invoke', keys: 'department_id viptype_id' }, (ask) => {
  // Only one tiered scheme is shown, the first in table order. Schemes with fixed amounts have
  // empty `tiers` and are passed over.
  const scheme = offered(ask).find(({ tiers }) => tiers.length);
  // Having no such scheme is a normal answer, not a refusal.
  if (!scheme) return {};
  return {
    ...schemeRow(scheme),
    recharge_remark: scheme.topUpText,
    use_remark: scheme.useText,
    subs: scheme.tiers.map(({ id, above, upTo, percent }) => ({
      detail_id: id,
      amount_in_beg: above,
      amount_in_end: upTo,
      amount_in_ratio: percent,
    })),
  };
});

// `price` is what the member pays and `amount` what the wallet gets: paying 300 for a credit of
// 320 gives `price` 300 and `amount` 320.
service(
  `${topic}.QueryVipChargeSchemeListService`,
  { form: 'invoke', keys: 'department_id viptype_id pageIndex pageSize' },
  (ask) =>
    ask.page(
      offered(ask)
        .filter(({ amounts }) => amounts.length)
        .map((scheme) => ({
          ...schemeRow(scheme),
          subList: scheme.amounts.map(({ id, price, credited }) => ({ detail_id: id, amount: credited, price })),
        })),
    ),
);

service(
  `${topic}.QueryVipChargeSchemeRemarkService`,
  { form: 'invoke', keys: 'scheme_id', whose: { scheme_id: 'anybody: all stores have the same schemes' } },
  ({ db, text }) => {
    // Looks in the whole table, so a scheme that has ended or that excludes the store still shows
    // its texts.
    const scheme = byId(db.topUpSchemes, text('scheme_id'));
    if (!scheme) throw new Refusal('充值方案已不存在');
    return { COVER_IMG: scheme.cover, RECHARGE_REMARK: scheme.topUpText, USE_REMARK: scheme.useText };
  },
);
