// A clerk's sales against her target. Pages import `_sales.css`.
import { $, getNumberString, recordOf, type ServerRecord, Vek, VekApi } from 'core';
import { number, text, worded } from 'kit';
import markup from './_achievement.html';
import { period, recordOfPeriod } from './_period';
import { failure } from './_sales';

export const procedure = (name: string) => worded(`Vek.Mobile.API.dll/Vek.Mobile.API/${name}`, failure);

export const clerkKeys = (clerk_id: string) => (): ServerRecord => ({
  clerk_id,
  plan_date: period().value,
  department_id: VekApi.getLoginUser().DEPARTID,
});

/** A place such as "TOP3". From the eleventh place on it is only the number. */
function placeOf(row: unknown): string {
  const place = text(row, 'RANK');
  if (!Vek.isNumber(place)) return place;
  const rounded = Vek.getFloatValue(place, 0);
  return rounded ? `${rounded <= 10 ? 'TOP' : ''}${rounded}` : '';
}

interface Achievement {
  service: ReturnType<typeof procedure>;
  query: () => ServerRecord;
  title: string;
  /** The label of the target; `member` is the field of the reply that holds the target. */
  aim: string;
  member: string;
}

export function showAchievement({ service, query, title, aim, member }: Achievement): void {
  $('.period-bar').after(markup);
  $('.achievement-title').text(title);
  recordOfPeriod({
    service,
    query,
    at: '.achievement',
    row: 'achievement',
    empty: '暂无数据',
    fields(reply) {
      const [standing, sums] = ['RANK', member].map((name) => recordOf(Vek.getVal(reply, name, '1')));
      const [target, sold] = [number(sums, 'TARGET'), number(sums, 'COMPLETE')];
      return {
        aim,
        place: placeOf(standing),
        rate: number(standing, 'COMPLETE_RATE'),
        width: Math.max(0, number(standing, 'COMPLETE_RATE')),
        target: getNumberString(target, '元'),
        sold: getNumberString(sold, '元'),
        gap: getNumberString(target - sold, '元'),
      };
    },
  });
}
