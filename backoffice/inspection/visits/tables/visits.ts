import { visibleStores } from '../../../server/ask';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A group of items from which an inspector can choose. */
interface VisitGroup {
  id: string;
  name: string;
}

interface VisitItem {
  id: string;
  groupId: string;
  name: string;
  takesPhoto: boolean;
  takesVideo: boolean;
}

/** An inspector's visit to a store. The inspector marks its start and its end. */
interface MarkedVisit {
  id: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  startedAt: string;
  /** Empty while the visit is under way. */
  endedAt: string;
}

/** An evaluation of an item. An inspector may evaluate the same item several times during a visit. */
export interface VisitEvaluation {
  id: string;
  visitId: string;
  itemId: string;
  /** The address at which the phone was. */
  address: string;
  /** 1 to 10. */
  score: number;
  text: string;
  /** Stored paths, joined by ",". */
  photos: string;
  videos: string;
}

declare module '../../../server/database' {
  interface Database {
    visitGroups: VisitGroup[];
    visitItems: VisitItem[];
    markedVisits: MarkedVisit[];
    visitEvaluations: VisitEvaluation[];
  }
}

type ItemRow = [name: string, takesPhoto: boolean, takesVideo: boolean, remark: string, score: number];

const groups: Record<string, ItemRow[]> = {
  形象陈列: [
    ['橱窗与模特', true, true, '橱窗已按当季主题更换，模特搭配完整', 9],
    ['货架与中岛', true, false, '中岛叠放整齐，价签齐全', 8],
    ['灯光与音乐', false, true, '音乐音量合适，两盏射灯需更换', 6],
  ],
  服务流程: [
    ['迎宾与接待', true, true, '迎宾及时，能主动询问需求', 9],
    ['试衣服务', true, false, '主动递送尺码，试衣间整洁', 8],
    ['收银与送客', false, false, '唱收唱付，提醒会员积分', 9],
  ],
  后仓管理: [
    ['货品分区', true, false, '按款分区，主推款靠近门口', 8],
    ['消防安全', true, false, '灭火器在有效期内，通道畅通', 10],
  ],
};

const rows = Object.entries(groups).flatMap(([group, members]) => members.map((row) => ({ group, row })));

/**
 * The first store has had many visits, in the third one a visit is under way, and the last one had none. Both tables below start
 * from these visits, not from each other, since a new visit may be added before the second table is first read.
 */
function demoVisits(db: Database): MarkedVisit[] {
  const inspectors = db.users.filter(({ code }) => ['supervisor', 'office'].includes(code));
  const visits = inspectors.flatMap((user) =>
    visibleStores(db, user)
      .slice(0, 8)
      .flatMap(({ id: storeId }, place, { length }) => {
        const past = place === length - 1 ? 0 : place ? 3 : 24;
        const daysAgo = Array.from({ length: past }, (_, turn) => 1 + place * 5 + turn * 16);
        const ended = daysAgo.map((ago) => ({
          storeId,
          userId: user.id,
          startedAt: `${day(-ago)} 14:10:00`,
          endedAt: `${day(-ago)} 15:25:00`,
        }));
        return place === 2 ? [...ended, { storeId, userId: user.id, startedAt: `${day()} 08:30:00`, endedAt: '' }] : ended;
      }),
  );
  return visits.map((visit, at) => ({ id: String(9501 + at), ...visit }));
}

tables({
  visitGroups: () => Object.keys(groups).map((name, at) => ({ id: String(951 + at), name })),

  visitItems: (db) =>
    rows.map(({ group, row: [name, takesPhoto, takesVideo] }, at) => ({
      id: String(961 + at),
      groupId: db.visitGroups.find((one) => one.name === group)!.id,
      name,
      takesPhoto,
      takesVideo,
    })),

  markedVisits: demoVisits,

  visitEvaluations(db) {
    const seen = demoVisits(db).flatMap(({ id, storeId }, turn) =>
      db.visitItems.filter((_, at) => (at + turn) % 4 === 0).map((item) => ({ id, storeId, item })),
    );
    return seen.map(({ id: visitId, storeId, item }, at) => {
      const id = String(9701 + at);
      const photos = Array.from(
        { length: item.takesPhoto ? 1 + (at % 5) : 0 },
        (_, turn) => `DepotDisplay/Original/visit-${id}-${turn}.svg`,
      );
      const [, , , text, score] = rows[Number(item.id) - 961]!.row;
      const { city, district, address } = db.stores.find((store) => store.id === storeId)!;
      return {
        id,
        visitId,
        itemId: item.id,
        address: city + district + address,
        score,
        text,
        photos: photos.join(),
        videos: item.takesVideo && at % 3 ? `visit-${id}.mp4` : '',
      };
    });
  },
});
