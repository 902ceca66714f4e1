import { managersOf } from '../../../stores/staff';
import { visibleStores } from '../../../server/ask';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** Something that inspectors check without an inspection plan. */
export interface PatrolItem {
  id: string;
  name: string;
  remark: string;
}

/** A problem that an inspector found in a store without an inspection plan. Photos and videos are paths joined by ",". */
export interface PatrolQuestion {
  id: string;
  itemId: string;
  storeId: string;
  /** "0" to be mended, "1" mended. */
  state: string;
  text: string;
  photos: string;
  videos: string;
  createdBy: string;
  createdAt: string;
  /** The user who has to mend the problem. */
  handlerId: string;
  /** The users who are told of the problem, and those who have read about it. */
  copyIds: string[];
  readBy: string[];
  fixText: string;
  fixPhotos: string;
  fixVideos: string;
  /** Empty until the problem is mended. */
  fixedAt: string;
  /** The users who are told how the problem was mended, and those who have read about it. */
  fixSentToIds: string[];
  fixReadBy: string[];
}

declare module '../../../server/database' {
  interface Database {
    patrolItems: PatrolItem[];
    patrolQuestions: PatrolQuestion[];
  }
}

const items = [
  ['橱窗与灯光', '灯全亮，模特着当季主推', '橱窗右侧两盏射灯不亮', '已换新灯泡，橱窗全亮'],
  ['货架陈列', '叠放整齐，尺码齐全', '主推货架叠放凌乱，M码断码未补', '重新叠放，并从仓库补齐尺码'],
  ['试衣间', '干净，挂钩和镜子完好', '二号试衣间挂钩松脱', '挂钩已重新固定'],
  ['收银台', '台面无杂物', '收银台堆放水杯和快递盒', '台面已清空，杂物放入员工柜'],
  ['员工仪表', '穿工服，戴工牌', '两名店员未佩戴工牌', '已补发工牌，早会检查佩戴'],
  ['仓库', '按款分区，通道畅通', '仓库通道被纸箱堵住', '纸箱已清走，通道保持畅通'],
  ['价签', '一货一签，与系统一致', '换季款价签仍是原价', '已按系统价格更换全部价签'],
  ['消防', '灭火器在有效期内', '门口灭火器已过有效期', '已联系物业更换灭火器'],
] as const;

const photosOf = (id: string, count: number) =>
  Array.from({ length: count }, (_, at) => `DepotDisplay/Original/patrol-${id}-${at}.svg`).join();

tables({
  patrolItems: () => items.map(([name, remark], at) => ({ id: String(651 + at), name, remark })),

  patrolQuestions(db) {
    const chance = random('patrolQuestions');
    const inspectors = db.users.filter(({ type, enabled, passwordHash }) => type === '1' && enabled && passwordHash);
    const office = db.users.find(({ code }) => code === 'office')!;
    const clerk = db.users.find(({ code }) => code === 'clerk')!;
    return Array.from({ length: 50 }, (_, at) => {
      const id = String(8001 + at);
      const inspector = at % 3 ? inspectors[0] : chance.pick(inspectors);
      const stores = visibleStores(db, inspector);
      const storeId = at % 3 === 1 ? clerk.storeId : chance.pick(stores).id;
      const [manager] = managersOf(db, storeId);
      const itemAt = chance.between(0, items.length - 1);
      const [, , text, fixText] = items[itemAt];
      const isFixed = at > 12 ? chance.chance(0.9) : chance.chance(0.3);
      // Problems that the store can't mend itself go to the inspector or to head office.
      const helper = { 5: inspector, 8: office }[at % 30];
      const handler = helper ?? (storeId === clerk.storeId && at % 2 ? clerk : manager);
      const copyIds = [...new Set([office.id, manager.id])].filter((userId) => userId !== handler.id);
      return {
        id,
        itemId: db.patrolItems[itemAt].id,
        storeId,
        state: isFixed ? '1' : '0',
        text,
        photos: photosOf(id, chance.between(1, 3)),
        videos: at % 7 === 3 ? `Attachment/patrol-${id}.mp4` : '',
        createdBy: inspector.id,
        createdAt: `${day(-2 - at)} ${chance.between(10, 19)}:20:00`,
        handlerId: handler.id,
        copyIds,
        readBy: at > 5 ? [...copyIds] : [],
        fixText: isFixed ? fixText : '',
        fixPhotos: isFixed ? photosOf(`${id}-fixed`, 1) : '',
        fixVideos: '',
        fixedAt: isFixed ? `${day(-1 - at)} 09:10:00` : '',
        fixSentToIds: isFixed ? [inspector.id] : [],
        fixReadBy: isFixed && at > 8 ? [inspector.id] : [],
      };
    });
  },
});
