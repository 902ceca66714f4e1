import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** Something that inspectors evaluate in every store, without an inspection plan. */
interface EvaluationItem {
  id: string;
  name: string;
  takesPhoto: boolean;
  takesVideo: boolean;
}

/** An inspector's visit to a store. Once the log is handed in, it is a report and can't be changed any more. */
export interface EvaluationLog {
  id: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  startedAt: string;
  /** When the log was handed in; empty before that. */
  committedAt: string;
}

export interface Evaluation {
  logId: string;
  itemId: string;
  /** 1 to 10. */
  score: number;
  text: string;
  /** Stored paths, joined by ",". */
  photos: string;
  videos: string;
}

declare module '../../../server/database' {
  interface Database {
    evaluationItems: EvaluationItem[];
    evaluationLogs: EvaluationLog[];
    evaluations: Evaluation[];
  }
}

type ItemRow = [name: string, good: string, bad: string, takesPhoto: boolean, takesVideo: boolean];

const items: ItemRow[] = [
  ['门头与橱窗', '灯光全亮，模特着当季主推', '橱窗右侧射灯不亮，已让店长报修', true, true],
  ['卖场陈列', '主推区尺码齐全，叠放整齐', '主推货架M码断码，需从仓库补齐', true, false],
  ['卖场卫生', '地面、镜面干净，无积灰', '货架顶层有积灰，已现场清理', true, false],
  ['员工仪表', '工服、工牌佩戴规范', '一名店员未佩戴工牌，已提醒', false, false],
  ['迎宾与服务', '迎宾及时，能主动搭配推荐', '高峰时段门口无人值守，需调整排班', true, true],
  ['试衣间', '整洁，挂钩与门锁完好', '二号试衣间挂钩松脱', true, false],
  ['收银与包装', '台面整洁，唱收唱付', '台面堆放快递盒，已清空', false, false],
  ['仓库管理', '按款分区，通道畅通', '通道被纸箱占用，今日内清走', true, false],
];

/**
 * One log for each store visit with a clock, and two of today: one handed in, one under way. Both tables below start from these
 * logs, not from each other, since a new log may be added before the second table is first read.
 */
function demoLogs(db: Database): EvaluationLog[] {
  const visits = db.storeVisits.filter(({ date, arrivedAt }) => arrivedAt && date < day());
  const past = visits.map(({ storeId, userId, date, arrivedAt }) => ({
    storeId,
    userId,
    startedAt: `${arrivedAt.slice(0, 14)}50:00`,
    committedAt: `${date} ${Number(arrivedAt.slice(11, 13)) + 1}:15:00`,
  }));
  const { id: userId } = db.users.find(({ code }) => code === 'supervisor')!;
  const today = [
    { storeId: '102', userId, startedAt: `${day()} 08:05:00`, committedAt: `${day()} 08:50:00` },
    { storeId: '103', userId, startedAt: `${day()} 09:10:00`, committedAt: '' },
  ];
  return [...past, ...today].map((log, at) => ({ id: String(9101 + at), ...log }));
}

tables({
  evaluationItems: () =>
    items.map(([name, , , takesPhoto, takesVideo], at) => ({ id: String(901 + at), name, takesPhoto, takesVideo })),

  evaluationLogs: demoLogs,

  evaluations(db) {
    const chance = random('evaluations');
    return demoLogs(db).flatMap(({ id, committedAt }, turn) => {
      const seen = committedAt ? db.evaluationItems.filter((_, at) => at < 2 || (at + turn) % 4) : db.evaluationItems.slice(0, 3);
      return seen.map(({ id: itemId, takesPhoto, takesVideo }) => {
        const [, good, bad] = items[Number(itemId) - 901]!;
        const isGood = chance.chance(0.75);
        const photos = Array.from(
          { length: takesPhoto ? chance.between(1, 4) : 0 },
          (_, at) => `DepotDisplay/Original/check-${id}-${itemId}-${at}.svg`,
        );
        return {
          logId: id,
          itemId,
          score: isGood ? chance.between(8, 10) : chance.between(4, 6),
          text: isGood ? good : bad,
          photos: photos.join(),
          videos: takesVideo && chance.chance(0.5) ? `check-${id}-${itemId}.mp4` : '',
        };
      });
    });
  },
});
