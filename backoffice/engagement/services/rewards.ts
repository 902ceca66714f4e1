import { day, now } from '../../server/days';
import { Refusal, service } from '../../server/service';

/** Gold for what is claimed once a member or article; where none is named, once a day. */
const rules: Record<string, number> = { '1006': 2, '1009': 5, '1010': 5, '1011': 5 };

service(
  'mira-service-mobile/api/mobile/getgoldreward/get',
  { form: 'microservice POST', keys: 'ref_id type sub_type' },
  ({ db, user, text }) => {
    const [reason, refId] = [text('type'), text('ref_id')];
    const change = rules[reason];
    if (!change) throw new Refusal('暂无可领取的奖励');
    const isSame = (at: string) => refId !== '' || at.startsWith(day());
    if (db.gold.some((one) => one.userId === user.id && one.reason === reason && one.refId === refId && isSame(one.at))) {
      throw new Refusal('已领取过奖励，无法再次领取');
    }
    db.gold.push({ id: db.newId(), userId: user.id, reason, subReason: text('sub_type'), refId, change, at: now() });
    return { remind: `恭喜获得${change}金币` };
  },
);
