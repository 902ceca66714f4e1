import { clerkRole } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import { reportWriter } from '../writing';

/** A clerk's report of a day. There is one for each day. It can be handed in more than once. */
export interface ClerkReport {
  id: string;
  userId: string;
  storeId: string;
  date: string;
  text: string;
  /** Stored paths. */
  photos: string[];
  /** Empty: the report is only saved, and nobody else can see it. */
  submittedAt: string;
}

declare module '../../../server/database' {
  interface Database {
    clerkReports: ClerkReport[];
  }
}

const remarks = [
  '羽绒服试穿的顾客多，M码缺货，已申请调货。',
  '老会员带朋友来店，约好周末再来试新款。',
  '下午客流少，整理了仓库和陈列，给十位会员发了新品。',
  '有顾客反映裤长偏长，已登记改衣，后天来取。',
  '橱窗换了新陈列，问大衣的人明显多了。',
];

tables({
  clerkReports(db) {
    const chance = random('clerk reports');
    const write = reportWriter(db);
    const clerks = db.users.filter(
      (user) => user.type === '2' && user.roleIds.includes(clerkRole) && user.enabled && !user.hasLeft,
    );
    const reports: ClerkReport[] = [];
    for (let ago = 1; ago <= 30; ago++) {
      for (const { id: userId, storeId, code } of clerks) {
        // Clerks have one day off a week, and now and then one forgets her report. The demo clerk hasn't handed in yesterday's
        // yet.
        const isWaiting = code === 'clerk' && ago === 1;
        if (!isWaiting && ((ago + Number(userId)) % 7 === 0 || chance.chance(0.08))) continue;
        const date = day(-ago);
        const photos = Array.from(
          { length: chance.pick([0, 0, 1, 2, 3]) },
          (_, at) => `DepotDisplay/Original/r${userId}${ago}${at}.svg`,
        );
        const minute = String(chance.between(0, 59)).padStart(2, '0');
        reports.push({
          id: String(460001 + reports.length),
          userId,
          storeId,
          date,
          text: `${write(userId, date)}\n${chance.pick(remarks)}`,
          photos: isWaiting ? [`DepotDisplay/Original/r${userId}.svg`] : photos,
          submittedAt: isWaiting ? '' : `${date} ${chance.pick(['20', '21', '22'])}:${minute}:00`,
        });
      }
    }
    return reports;
  },
});
