import type { Ask } from '../../server/service';
import { byId } from '../../server/lookup';
import { billsOf, memberOf } from './member';
import { salesRow } from './spending';

/** The card that she began with, and each that a purchase earned her up to the one that she holds; the latest first. */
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
  // A card that was given, not earned, she has held from the start.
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
