/*
 * Registers two reports on how members spread over the card types. Both take their member lists
 * from a single `countsOf` call, which applies the role and the period, and then group them by
 * card type.
 */
import { service } from '../../../server/service';
import { share } from '../../analysis/behind';
import type { Member } from '../../tables/members';
import { countsOf } from '../sixRates';

const takes = { form: 'invoke', keys: 'user_id depot_id timetype role_id' } as const;

/** The card type that most members hold. */
service('com.kelo.app.service.vipLdv.VipLdvTopQueryService', takes, (ask) => {
  const all = countsOf(ask)[12];
  // The sort is stable, so of two types with equal counts the earlier one in `cardTypes` wins. The
  // table must hold at least one type.
  const [top] = ask.db.cardTypes
    .map(({ id, name }) => ({ name, count: all.filter(({ cardTypeId }) => cardTypeId === id).length }))
    .sort((a, b) => b.count - a.count);
  return {
    cardtype_name: top!.name,
    card_count: top!.count,
    vipzh_count: all.length,
    baifenbi: `${share(top!.count, all.length)}%`,
  };
});

service('com.kelo.app.service.vipLdv.VipLdvDataQueryService', takes, (ask) => {
  const counts = countsOf(ask);
  // Looking members up by identity works because the lists of `countsOf` hold the same objects.
  const asleep = new Set(counts[11]);
  return ask.db.cardTypes.map(({ id, name }) => {
    const holds = ({ cardTypeId }: Member) => cardTypeId === id;
    const [before, now] = [counts[10].filter(holds), counts[12].filter(holds)];
    // With 40 members before the period, 10 of them asleep, and 50 now, `baoliu` is the share of
    // 30 in 40 and `zeng` that of 10 in 40.
    return {
      viptype_id: id,
      viptype_name: name,
      chu_vipcount: before.length,
      not_180: now.filter((member) => asleep.has(member)).length,
      mo_vipcount: now.length,
      baoliu: `${share(before.filter((member) => !asleep.has(member)).length, before.length)}%`,
      zeng: `${share(now.length - before.length, before.length)}%`,
    };
  });
});
