import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import type { CareRecord } from './careRecords';

/** A step of the 365 care: made, or still to be made. Who has any is in that care. */
export interface YearCareRecord extends CareRecord {
  taskName: string;
}

declare module '../../../server/database' {
  interface Database {
    yearCareRecords: YearCareRecord[];
  }
}

/** Days from today, name, way and what was said. */
const steps = [
  [-75, '购后三天回访', '3', '尺码合适，已告知洗涤和保养方法'],
  [-20, '换季搭配建议', '2', '发了三套搭配图，顾客想周末来试'],
  [-2, '购后三月关怀', '1', ''],
  [0, '新品到店邀约', '3', ''],
] as const;

tables({
  // Every other one of those who come often.
  yearCareRecords: (db) =>
    db.members
      .filter(({ id, f, clerkId, joinedOn }) => f >= 3 && clerkId && joinedOn < day(-80) && Number(id) % 24 > 11)
      .flatMap(({ id: memberId, clerkId, storeId }) =>
        steps.map(([days, taskName, way, content], at) => ({
          id: `73${memberId}${at}`,
          memberId,
          clerkId,
          storeId,
          taskName,
          way,
          content,
          remark: '',
          laterRemarks: at === 1 ? ['周六下午已到店，试穿了两套'] : [],
          dueAt: `${day(days)} 10:00:00`,
          doneAt: content && `${day(days)} 15:20:00`,
          callSeconds: content && way === '3' ? 95 : 0,
          done: content !== '',
          late: false,
          expired: false,
          taskId: '',
        })),
      ),
});
