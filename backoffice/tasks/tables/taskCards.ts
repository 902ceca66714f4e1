/*
 * Defines the task cards and the reports on them, and fills both tables with sample rows. The
 * reports are built from the cards and the users, so they need both tables. All dates are counted
 * from today, which keeps the mix of ended, running and coming cards the same on whatever day the
 * rows are made.
 */
import { tables } from '../../server/database';
import { day } from '../../server/days';

/** A small task for all clerks. Each clerk answers it with a report. */
export interface TaskCard {
  id: string;
  title: string;
  /** HTML. */
  text: string;
  picture: string;
  begin: string;
  end: string;
}

interface TaskReport {
  cardId: string;
  userId: string;
  text: string;
  date: string;
  /**
   * In the sample rows, type "0" goes with pictures and "1" with videos.
   */
  media: { url: string; type: string }[];
}

declare module '../../server/database' {
  interface Database {
    taskCards: TaskCard[];
    taskReports: TaskReport[];
  }
}

const cards = [
  ['橱窗一分钟自检', '对照陈列手册检查橱窗，拍一张正面照片。', '灯光全部亮起|模特穿搭与手册一致|地面和玻璃干净'],
  ['晨会话术演练', '两人一组演练本周主推款的介绍，录一段视频。', '先问场合再推荐|说出面料的一个好处|邀请顾客试穿'],
  ['试衣间服务照', '整理试衣间并拍照，写一句服务心得。', '挂钩和凳子齐全|镜面无指纹|备好搭配的外套'],
  ['竞品观察', '路过商场时看一看邻近品牌的新品，拍照并写下感受。', '主推颜色|价格区间|一个可以借鉴的做法'],
] as const;

tables({
  // One card ends today, some have ended, and the last one hasn't begun yet.
  taskCards: () =>
    Array.from({ length: 20 }, (_, at) => {
      // The four texts take turns, and a card begins every four days. Number 17, counted from 0,
      // ends on day 17 * 4 - 68 = 0, which is today. Number 19 begins on day 19 * 4 - 75 = 1,
      // which is tomorrow.
      const [title, what, points] = cards[at % 4]!;
      const picture = `Attachment/card-${at + 1}.svg`;
      const list = points.split('|').map((point) => `<li>${point}</li>`);
      return {
        id: String(7401 + at),
        title: `${title}（第${at + 1}期）`,
        text: `<p>${what}</p><ul>${list.join('')}</ul><p><img src="/UploadFiles/${picture}"></p><p>做法参考<a href="https://example.com/guide">门店手册</a>。</p>`,
        picture,
        begin: day(at * 4 - 75),
        end: day(at * 4 - 68),
      };
    }),

  // Two of every three users have answered each card that began before today, and the third one
  // moves along from card to card. The report is dated on the card's last day or, while the card
  // still runs, yesterday. Every second card also has a video.
  taskReports: (db) =>
    db.taskCards.flatMap(({ id: cardId, begin, end }, at) =>
      db.users
        .filter((_, nth) => begin < day() && (nth + at) % 3 > 0)
        .map(({ id: userId }) => ({
          cardId,
          userId,
          text: '已按要求完成，顾客反馈不错。',
          date: end < day() ? end : day(-1),
          media: [
            { url: `Attachment/report-${cardId}.svg`, type: '0' },
            { url: `Attachment/report-${cardId}-2.svg`, type: '0' },
            ...(at % 2 ? [{ url: `task-${cardId}.mp4`, type: '1' }] : []),
          ],
        })),
    ),
});
