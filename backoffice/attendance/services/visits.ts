/*
 * Records when the caller arrives at a store and leaves it, and shows these times again. A user
 * has one line per store and day in db.storeVisits, and both clocks fill fields of that line. All
 * three services find their lines through ownVisits, which takes the user from the call's login
 * and not from the sent user_id.
 */
import { day, now } from '../../server/days';
import { type Ask, Refusal, service } from '../../server/service';
import { askedStore } from '../../stores/staff';
import { distanceTo, hourOf, notLeftYet } from '../rows';

const visits = 'com.kelo.app.service_ckdepot';

/** The caller's visits to the asked store on a day, or in a month. */
function ownVisits(ask: Ask, period: string) {
  // Settles the store before the search, so the filter compares with one fixed id.
  const { id } = askedStore(ask);
  return ask.db.storeVisits.filter(
    ({ userId, storeId, date }) => userId === ask.user.id && storeId === id && date.startsWith(period),
  );
}

service(`${visits}.VqQueryDepotInfoService`, { form: 'invoke', keys: 'depot_id user_id loc_x loc_y' }, (ask) => {
  const store = askedStore(ask);
  // Before the first clock of the day there is no visit, so the fields below have to cope with
  // undefined.
  const [visit] = ownVisits(ask, day());
  return {
    loc_x: store.lng ?? '',
    loc_y: store.lat ?? '',
    department_add: store.address,
    distances: distanceTo(ask, store),
    in_date: hourOf(visit?.arrivedAt),
    out_date: hourOf(visit?.leftAt) || notLeftYet,
  };
});

service(`${visits}.VqAddUserLogClockinService`, { form: 'invoke', keys: 'depot_id user_id type' }, (ask) => {
  // The sent type chooses the field to fill. Another text finds no field and is refused before
  // anything is read or written.
  const field = ({ 到店: 'arrivedAt', 离店: 'leftAt' } as const)[ask.text('type')];
  if (!field) throw new Refusal('未知的打卡类型');
  const [begun] = ownVisits(ask, day());
  // Leaving without having arrived also starts a line; its arrivedAt then stays empty.
  const visit = begun ?? { userId: ask.user.id, storeId: askedStore(ask).id, date: day(), arrivedAt: '', leftAt: '' };
  // A filled field is never overwritten, so a second clock of the same type on one day is refused.
  if (visit[field]) throw new Refusal(`今日已打过${ask.text('type')}卡`);
  visit[field] = now();
  // A visit found by ownVisits is the stored object itself, so setting its field is enough.
  // Pushing it again would list the visit twice.
  if (!begun) ask.db.storeVisits.push(visit);
  return hourOf(visit[field]);
});

// Gives the full stored times, not just the hour, and leaves a missing one empty.
service(`${visits}.VQQueryUserSignedService`, { form: 'invoke', keys: 'user_id depot_id queryDate' }, (ask) =>
  ownVisits(ask, ask.text('queryDate')).map(({ arrivedAt, leftAt }) => ({
    in_date: arrivedAt,
    out_date: leftAt,
    depot_name: askedStore(ask).name,
  })),
);
