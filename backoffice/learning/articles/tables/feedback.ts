/*
 * Fills the `readerFeedback` table with sample rows for articles of type '4' and for all
 * materials. A target's position decides how many remarks it gets, who wrote them and which ids
 * they carry, so the same users, articles and materials give the same authors and ids again.
 */
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A reader's feedback on a company notice or a learning material. */
export interface ReaderFeedback {
  id: string;
  about: 'notice' | 'material';
  targetId: string;
  userId: string;
  at: string;
  text: string;
  /** In display order. */
  files: { path: string; isVideo: boolean }[];
}

declare module '../../../server/database' {
  interface Database {
    readerFeedback: ReaderFeedback[];
  }
}

/**
 * The order counts: targets take their remarks from the front of this list, so the last entries
 * turn up for fewer targets.
 */
const remarks: [days: number, text: string, photos: number][] = [
  [0, '已在晨会上传达，全员签字。', 1],
  [0, '收到，排班表已经更新。', 0],
  [1, '陈列已按要求调整，请看四个角度。', 4],
  [1, '请问兼职同事也适用吗？', 0],
  [2, '', 3],
  [2, '顾客反应很好，希望多一些这样的内容。', 0],
  [3, '第二条可以配一张图，新同事更容易明白。', 2],
  [4, '已学习。', 0],
  [5, '我们店有一位同事休假，回来后补学。', 0],
  [6, '建议把活动时间写在标题里。', 0],
  [7, '已打印贴在休息室。', 1],
  [8, '收到。', 0],
];

tables({
  readerFeedback(db) {
    // At least one clerk has to remain as soon as there are targets, because the author is picked
    // modulo this length.
    const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    const targets = [
      ...db.articles.filter(({ type }) => type === '4').map(({ id }) => ({ about: 'notice' as const, targetId: id })),
      ...db.materials.map(({ id }) => ({ about: 'material' as const, targetId: id })),
    ];
    // Target 1 gets 12 - 2 = 10 remarks, target 3 gets 6. The step of 100 keeps ids of different
    // targets apart: remark 1 of target 2 becomes 870202.
    return targets.flatMap((target, at) =>
      // Every fifth notice or material has no feedback yet.
      remarks.slice(0, at % 5 === 4 ? 0 : remarks.length - (at % 5) * 2).map(([ago, text, photos], nth) => ({
        ...target,
        id: String(870001 + at * 100 + nth),
        userId: clerks[(at + nth * 3) % clerks.length]!.id,
        at: `${day(-ago - 1)} ${String(10 + (nth % 9)).padStart(2, '0')}:15:00`,
        text,
        files: Array.from({ length: photos }, (_, one) => ({
          path: `DepotDisplay/Original/feedback${at}-${nth}-${one}.svg`,
          isVideo: false,
        })),
      })),
    );
  },
});
