import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import type { CareRecord } from './careRecords';

/** A step of the 365 care, a programme of contacts over a year. Each member in it goes through all steps. */
interface YearCareTask {
  id: string;
  name: string;
  /** Texts that a clerk can send to the member. */
  texts: string[];
}

/** A member's step, done or still to do; `taskId` is the id of a `YearCareTask`. Only members in the 365 care have any. */
export type YearCareRecord = CareRecord;

declare module '../../../server/database' {
  interface Database {
    yearCareTasks: YearCareTask[];
    yearCareRecords: YearCareRecord[];
  }
}

/** The demo steps: days from today, way of contact, and what the clerk wrote. */
const steps = [
  [-75, '3', '尺码合适，已告知洗涤和保养方法'],
  [-20, '2', '发了三套搭配图，顾客想周末来试'],
  [-2, '1', '您好，换季了，您的大衣可以带来店里免费护理。'],
  [0, '3', '已约好周六下午到店'],
] as const;

tables({
  yearCareTasks: () => [
    { id: '7301', name: '购后三天回访', texts: ['您好，前几天选购的衣服穿着还合适吗？洗护上有任何问题，随时联系我。'] },
    { id: '7302', name: '换季搭配建议', texts: ['您好，换季了，我按您的风格搭了三套，方便的时候来店里试试？'] },
    {
      id: '7303',
      name: '购后三月关怀',
      texts: [
        '您好，您的大衣穿了一季，可以带来店里免费护理和熨烫。',
        '您好，好久不见！您常穿的品牌到了新款，给您留了合适的尺码。',
      ],
    },
    {
      id: '7304',
      name: '新品到店邀约',
      texts: ['您好，本周新品到店，有两件特别适合您，周末有空来看看吗？', '您好，您的尺码我先留好了，随时欢迎来试穿。'],
    },
  ],

  // Half of the members who buy often are in the 365 care. Some wait for two steps, some for one, and some for none.
  yearCareRecords: (db) =>
    db.members
      .filter(({ id, f, clerkId, joinedOn }) => f >= 3 && clerkId && joinedOn < day(-80) && Number(id) % 24 > 11)
      .flatMap(({ id: memberId, clerkId, storeId }) => {
        const open = (Math.floor(Number(memberId) / 24) + 1) % 3;
        return steps.map(([days, way, content], at) => {
          const done = at < steps.length - open;
          return {
            id: `73${memberId}${at}`,
            memberId,
            clerkId,
            storeId,
            taskId: db.yearCareTasks[at]!.id,
            way,
            content: done ? content : '',
            remark: '',
            laterRemarks: at === 1 ? ['周六下午已到店，试穿了两套'] : [],
            dueAt: `${day(days)} 10:00:00`,
            doneAt: done ? `${day(Math.min(days, -1))} 15:20:00` : '',
            callSeconds: done && way === '3' ? 95 : 0,
            done,
            late: false,
            expired: false,
          };
        });
      }),
});
