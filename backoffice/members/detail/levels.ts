import type { Ask } from '../../server/service';
import { byId } from '../../server/lookup';
import { billsOf, memberOf } from './member';
import { salesRow } from './spending';

/** The member's first card, and each better card that a purchase earned, up to the present card; the latest first. */
export function levelChanges(ask: Ask) {
  const { cardTypes } = ask.db;
  const { cardTypeId, joinedOn } = memberOf(ask);
  const held = byId(cardTypes, cardTypeId)!;
  const changes = [{ type: cardTypes[0]!, date: joinedOn, points: 0 }];
  let spent = 0;
  for (const bill of billsOf(ask).reverse()) {
    spent += salesRow([bill]).bill_fsums;
    const type = cardTypes.filter(({ from }) => from <= Math.min(spent, held.from)).at(-1);
    if (type && type.from > changes.at(-1)!.type.from) changes.push({ type, date: bill.soldAt, points: Math.floor(spent) });
  }
  // A card that no purchase explains was given to the member, so she has had it from the start.
  const history = changes.at(-1)!.type === held ? changes : [{ ...changes[0]!, type: held }];
  return history
    .map(({ type, date, points }, at) => ({
      viptype_name: type.name,
      old_viptype_name: history[at - 1]?.type.name ?? '',
      op_date: date,
      vip_score: points,
    }))
    .reverse();
}
