/*
 * Defines the contact record and fills the `careRecords` table with 2500 demo rows. The steps of
 * the 365 care use the same type, so a changed field concerns both tables. The rows take their
 * member, clerk and store from `db.members`.
 */
import { tables } from '../../../server/database';
import { day, now } from '../../../server/days';
import { random } from '../../../server/random';

/** A contact with a member, planned or made. */
export interface CareRecord {
  id: string;
  memberId: string;
  clerkId: string;
  storeId: string;
  /** 1 SMS, 2 WeChat, 3 phone, 4 talk, 5 visit to the store. */
  way: string;
  content: string;
  remark: string;
  laterRemarks: string[];
  dueAt: string;
  doneAt: string;
  callSeconds: number;
  done: boolean;
  late: boolean;
  expired: boolean;
  /**
   * Empty when the contact belongs to no task, as in all demo rows.
   */
  taskId: string;
}

declare module '../../../server/database' {
  interface Database {
    careRecords: CareRecord[];
  }
}

const texts = ['新品到店，为您留了合适的尺码', '生日快乐，本月到店有礼', '上次的大衣穿着还合身吗？', '周末会员专场，期待您来'];

tables({
  careRecords(db) {
    const chance = random('careRecords');
    // Each record needs a clerk, so members without one are left out.
    const members = db.members.filter(({ clerkId }) => clerkId);
    return Array.from({ length: 2500 }, (_, at) => {
      // Squaring moves the choice towards the front of the list: with 1000 members, a draw of 0.5
      // gives index 250 instead of 500. Some members thus get a long history.
      const { id: memberId, clerkId, storeId } = members[Math.floor(chance.next() ** 2 * members.length)]!;
      const way = String(chance.between(1, 5));
      const date = day(-chance.between(0, 200));
      const done = chance.chance(0.85);
      const doneAt = `${date} ${chance.between(10, 20)}:15:00`;
      return {
        id: String(710001 + at),
        memberId,
        clerkId,
        storeId,
        way,
        content: way === '3' ? '' : chance.pick(texts),
        remark: at % 7 ? '' : '顾客偏爱素色，周末有空',
        laterRemarks: at % 5 ? [] : ['已按约定留货'],
        dueAt: `${date} 10:00:00`,
        // A contact that was made today can't be later than now.
        doneAt: done ? [doneAt, now()].sort()[0]! : '',
        callSeconds: way === '3' ? chance.between(20, 400) : 0,
        done,
        late: chance.chance(0.1),
        expired: !done && chance.chance(0.5),
        taskId: '',
      };
    });
  },
});
