import { readFileSync } from 'node:fs';
import type { LiveStream } from '../../../outside/live';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A live stream that head office has planned. */
export interface LivePlan {
  id: string;
  /** The user who presents the stream. */
  userId: string;
  title: string;
  cover: string;
  begin: string;
  /** "0" waiting, "1" live, "2" ended. */
  state: string;
  /** The stored path of the recording; empty when there is none. */
  playback: string;
}

declare module '../../../server/database' {
  interface Database {
    lives: LivePlan[];
    liveSettings: { signKey: string };
    /** The stream that is running for a plan, or the last one that ran. */
    liveStreams: Map<string, LiveStream>;
  }
}

/** Only this one of the ended streams has a recording. */
const recorded = '会员日活动答疑';
const recording = 'Attachment/live.webm';

/** Login code of the presenter, title, day from today, time and state. */
const rows: [presenter: string, title: string, days: number, time: string, state: string][] = [
  ['manager', '新品到店：三分钟讲透搭配', 0, '10:00', '1'],
  ['clerk', '一衣多穿：针织开衫的五种搭法', 0, '19:30', '0'],
  ['office', '下季商品企划说明会', 2, '14:00', '0'],
  ['supervisor', '橱窗陈列实操', 5, '09:30', '0'],
  ['office', recorded, -3, '15:00', '2'],
  ['supervisor', '试衣间服务怎么做', -9, '20:00', '2'],
];

tables({
  lives(db) {
    const content = readFileSync(new URL('../recording.webm', import.meta.url));
    db.files.set(recording, { type: 'video/webm', content });
    return rows.map(([presenter, title, days, time, state], at) => ({
      id: String(7701 + at),
      userId: db.users.find(({ code }) => code === presenter)!.id,
      title,
      cover: `DepotDisplay/Original/live${at}.svg`,
      begin: `${day(days)} ${time}:00`,
      state,
      playback: title === recorded ? recording : '',
    }));
  },
  liveSettings: () => ({ signKey: crypto.randomUUID() }),
  liveStreams: () => new Map(),
});
