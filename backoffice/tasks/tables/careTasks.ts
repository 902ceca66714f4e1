import { purchases } from '../../reports/figures';
import { tables, type Database } from '../../server/database';
import { day, dayText } from '../../server/days';
import { random } from '../../server/random';
import type { Member } from '../../members/tables/members';

/** A task to contact certain members. */
export interface CareTask {
  id: string;
  title: string;
  text: string;
  /** "0" care, "1" new clerks for the members of one who left, "2" birthdays of the month, "3" members who stay away. */
  kind: string;
  begin: string;
  end: string;
  /** Members who buy something in this period count as having bought again. */
  rebuyBegin: string;
  rebuyEnd: string;
}

/** A member's place in a task. The clerk who looks after the member is stored in the member's own record. */
export interface TaskMember {
  taskId: string;
  memberId: string;
  /** "0" the clerk has to confirm, "1" confirmed, "2" the member was contacted or has got a new clerk. */
  state: string;
  /** The day on which the state became "2"; if it is missing, that counts as today. */
  doneOn?: string;
}

declare module '../../server/database' {
  interface Database {
    careTasks: CareTask[];
    taskMembers: TaskMember[];
  }
}

export const reassignment = '1';

const occasions = [
  ['新品到店邀约', '秋冬新品已到店，请邀约名单上的会员到店试穿。\n每位会员至少联系一次，并记录结果。'],
  ['老客回访', '请回访近期没有到店的会员，了解穿着感受。\n会员提出的问题请当天反馈给店长。'],
  ['积分到期提醒', '名单上的会员有积分即将到期，请提醒她们到店使用。'],
  ['高价值会员关怀', '请以电话问候名单上的会员，并预约专属搭配服务。'],
] as const;

/**
 * A care task begins every week and runs for three weeks. The first began two and a half months ago, the last begins next week.
 */
const careTasks = (): CareTask[] =>
  Array.from({ length: 12 }, (_, at) => ({
    id: String(7201 + at),
    title: occasions[at % 4]![0],
    text: occasions[at % 4]![1],
    kind: '0',
    begin: day(at * 7 - 74),
    end: day(at * 7 - 54),
    rebuyBegin: day(at * 7 - 74),
    rebuyEnd: day(at * 7 - 44),
  }));

function otherTasks(): CareTask[] {
  const today = new Date();
  const first = dayText(new Date(today.getFullYear(), today.getMonth(), 1));
  const last = dayText(new Date(today.getFullYear(), today.getMonth() + 1, 0));
  const handOver = '导购已离职，请为其专属会员安排新的导购。';
  const tasks: [id: string, kind: string, title: string, text: string, begin: string, end: string][] = [
    ['7213', '2', '本月生日会员维护', '请在会员生日前送上祝福，并告知生日礼遇。', first, last],
    ['7214', '3', '休眠会员唤醒', '名单上的会员已很久没有消费，请联系并邀请到店。', first, last],
    ['7215', reassignment, '离职导购会员交接', handOver, day(-4), day(10)],
    ['7216', reassignment, '上月离职导购会员交接', handOver, day(-40), day(-20)],
  ];
  return tasks.map(([id, kind, title, text, begin, end]) => ({
    id,
    title,
    text,
    kind,
    begin,
    end,
    rebuyBegin: begin,
    rebuyEnd: end,
  }));
}

/** The members who belong to a task. */
function membersOf(db: Database, { kind, id }: CareTask, at: number): Member[] {
  if (kind === '0') return db.members.filter((_, nth) => nth % 7 === (at * 3) % 7);
  if (kind === '2') return db.members.filter(({ birthday }) => birthday.slice(5, 7) === day().slice(5, 7));
  if (kind === '3') {
    const bought = purchases(db.bills);
    return db.members.filter((member) => (bought.get(member.id)?.last ?? day()) < day(-150));
  }
  // The running task has all members without a clerk. Each task also has a few members who have just got a new one.
  const isRunning = id === '7215';
  return db.members.filter(({ clerkId }, nth) => (clerkId ? nth % 61 === at : isRunning));
}

tables({
  careTasks: () => [...careTasks(), ...otherTasks()],

  taskMembers(db) {
    const chance = random('taskMembers');
    const pastDays = Array.from({ length: 80 }, (_, ago) => day(-ago));
    return db.careTasks.flatMap((task, at) => {
      const { id: taskId, kind, begin, end } = task;
      const workingDays = pastDays.filter((date) => date >= begin && date <= end);
      return membersOf(db, task, at).flatMap(({ id: memberId, clerkId, storeId }) => {
        // Every store has done a third of the care tasks, whether they are running or have ended.
        const isStoreDone = kind === '0' && workingDays.length > 0 && (Number(storeId) + at) % 3 === 0;
        if (!clerkId) return isStoreDone ? [] : { taskId, memberId, state: '0' };
        const isDone = isStoreDone || kind === reassignment || chance.chance(end < day() ? 0.7 : 0.3);
        if (isDone && workingDays.length) return { taskId, memberId, state: '2', doneOn: chance.pick(workingDays) };
        // The monthly tasks need no confirmation by the clerk.
        return { taskId, memberId, state: kind === '0' && chance.chance(0.5) ? '0' : '1' };
      });
    });
  },
});
