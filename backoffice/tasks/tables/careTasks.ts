import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** A task to look after a set of members. */
export interface CareTask {
  id: string;
  title: string;
  text: string;
  /** "0" care, "1" new clerk for a leaver's members, "2" birthdays of the month, "3" dormant members. */
  kind: string;
  begin: string;
  end: string;
  /** Members who buy in this time count as bought again. */
  rebuyBegin: string;
  rebuyEnd: string;
}

export interface TaskMember {
  taskId: string;
  memberId: string;
  /** Empty: nobody looks after this member yet. */
  clerkId: string;
  /** "0" the clerk has to confirm, "1" confirmed, "2" looked after. */
  state: string;
}

declare module '../../server/database' {
  interface Database {
    careTasks: CareTask[];
    taskMembers: TaskMember[];
  }
}

const titles = ['新品到店邀约', '休眠会员唤醒', '生日会员关怀', '高价值会员回访'];

tables({
  // Four a month, from two months ago to the next one.
  careTasks: () =>
    Array.from({ length: 16 }, (_, at) => ({
      id: String(7201 + at),
      title: titles[at % 4]!,
      text: '请在期限内联系名单上的会员，并记录结果。',
      kind: ['0', '3', '2', '0'][at % 4]!,
      begin: day(at * 7 - 80),
      end: day(at * 7 - 60),
      rebuyBegin: day(at * 7 - 80),
      rebuyEnd: day(at * 7 - 50),
    })),

  taskMembers(db) {
    const chance = random('taskMembers');
    return db.careTasks.flatMap(({ id: taskId, begin, end }, at) =>
      db.members
        .filter((_, nth) => nth % 48 === at * 3)
        .map(({ id: memberId, clerkId }) => {
          const isOver = end < day();
          const state = begin > day() ? '0' : chance.chance(isOver ? 0.8 : 0.3) ? '2' : chance.pick(['0', '1']);
          return { taskId, memberId, clerkId, state: clerkId ? state : '0' };
        }),
    );
  },
});
