import { sceneOf } from '../../../files/pictures/places';
import { managersOf } from '../../../stores/staff';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import { keepGuides } from '../guides';
import { decide, placesOf, Result, reviewOf, submit } from '../workflow';

/** Something that head office asks the stores to display, or only to read. */
export interface DisplayTask {
  id: string;
  title: string;
  text: string;
  /** "1": the task is only read; "0": the store answers with photos. */
  kind: string;
  begin: string;
  end: string;
  storeIds: string[];
  /** Paths below the file server's attachments. */
  attachments: { id: string; path: string }[];
}

export interface DisplaySample {
  id: string;
  /** "0" photo, "1" video, "2" a text with links. */
  type: string;
  /** The path of the photo or video, or the text itself. */
  content: string;
}

export interface DisplayItem {
  id: string;
  taskId: string;
  name: string;
  text: string;
  /** What the store may add: "video" videos, "all" or "0" photos and videos, "1" both but not from the album, else photos. */
  takes: string;
  samples: DisplaySample[];
}

export interface DisplayMedium {
  id: string;
  /** "0" photo, "1" video. */
  type: string;
  path: string;
}

/** A photo or video with which a store shows what it has done; `sampleId` is "-1" for the item as a whole. */
export interface DisplayEffect extends DisplayMedium {
  itemId: string;
  sampleId: string;
}

export interface ItemProgress {
  itemId: string;
  /** A code of `Result`. */
  state: string;
  rejections: number;
  /** The store's remark. */
  remark: string;
}

export interface DisplayReview {
  itemId: string;
  /** "0" audit, "1" approval. */
  kind: string;
  /** "0" passed, "1" failed, "" not decided yet. */
  result: string;
  remark: string;
  media: DisplayMedium[];
  userId: string;
  /** Empty until the reviewer has decided on the whole report. Until then nobody else sees the review. */
  at: string;
}

/** A store's report on a task. It begins when the store first opens the task. */
export interface DisplayReport {
  id: string;
  taskId: string;
  storeId: string;
  userId: string;
  /** A code of `Result`. */
  state: string;
  /** When the report was last handed in; before that, when it was begun. */
  date: string;
  rejections: number;
  items: ItemProgress[];
  effects: DisplayEffect[];
  /** One round for each time the report was handed in. */
  rounds: { at: string; effects: DisplayEffect[]; reviews: DisplayReview[] }[];
}

declare module '../../../server/database' {
  interface Database {
    displayTasks: DisplayTask[];
    displayItems: DisplayItem[];
    displayReports: DisplayReport[];
  }
}

/** How far a store has come with a task. */
type Progress =
  | 'new'
  | 'begun'
  | 'submitted'
  | 'audited'
  | 'auditFailed'
  | 'approvalFailed'
  | 'resubmitted'
  | 'approved'
  | 'read';

const guide = 'guides/shopfront/陈列手册.pdf';
const picture = 'guides/shopfront/橱窗示意图.png';
const safety = 'guides/safety/陈列手册.pdf';

/** `shown` is how far the demo store has come with the task. The other stores' progress is random. */
const plans: {
  title: string;
  text: string;
  days: [begin: number, end: number];
  shown: Progress;
  attachments?: string[];
  items?: string[];
}[] = [
  {
    title: '当季橱窗焕新',
    text: '请按示意图更换橱窗模特与背景板，更换后拍照上传。',
    days: [-3, 4],
    shown: 'new',
    attachments: [guide, picture],
    items: ['橱窗', '入口', '灯光'],
  },
  {
    title: '主推款入口陈列',
    text: '主推款须在入口两米内可见，尺码齐全。',
    days: [-6, 0],
    shown: 'begun',
    attachments: [guide],
    items: ['入口', '中岛', '收银台'],
  },
  {
    title: '陈列道具安全须知',
    text: '请全体店员阅读附件，更换道具前先断开射灯电源，高处作业须两人配合。',
    days: [-2, 5],
    shown: 'new',
    attachments: [safety],
  },
  {
    title: '羊绒专区陈列',
    text: '同色系由浅到深，每杆不超过十二件。',
    days: [-10, 2],
    shown: 'submitted',
    items: ['中岛', '橱窗'],
  },
  {
    title: '收银台周边陈列',
    text: '配饰与小件集中陈列，台面保持整洁。',
    days: [-14, -2],
    shown: 'audited',
    items: ['收银台', '配饰'],
  },
  {
    title: '试衣间形象检查',
    text: '检查挂钩、座椅、镜面与灯光，逐项拍照。',
    days: [-20, -6],
    shown: 'auditFailed',
    items: ['试衣间', '灯光'],
  },
  {
    title: '配饰墙陈列',
    text: '围巾、腰带按色系分区，价签朝外。',
    days: [-25, -9],
    shown: 'approvalFailed',
    items: ['配饰', '中岛'],
  },
  {
    title: '周年庆主题陈列',
    text: '主题物料须全部到位，活动结束后统一回收。',
    days: [-30, -16],
    shown: 'resubmitted',
    items: ['入口', '橱窗'],
  },
  {
    title: '换季主题橱窗',
    text: '按总部主题完成橱窗，视频须拍到整体效果。',
    days: [-45, -31],
    shown: 'approved',
    items: ['橱窗', '灯光'],
  },
  { title: '陈列巡检标准说明', text: '新版巡检标准已更新，请认真阅读。', days: [-40, -28], shown: 'read', attachments: [guide] },
  { title: '折扣区陈列', text: '折扣区与正价区分开，吊牌统一。', days: [-50, -36], shown: 'new', items: ['中岛'] },
];

/** Places in a shop that a task can ask to display: the item's text, its `takes`, and its samples. */
const places: Record<string, [text: string, takes: string, samples: [type: string, content: string][]]> = {
  橱窗: [
    '模特间距一致，背景板无破损，正面与侧面各拍一张。',
    'all',
    [
      ['0', 'sample-window-front.svg'],
      ['0', 'sample-window-side.svg'],
    ],
  ],
  入口: ['站在店门外两米处拍摄，须拍到门头。', 'pic', [['0', 'sample-entrance.svg']]],
  灯光: [
    '射灯对准模特上半身，无灯泡损坏。',
    '1',
    [['2', '<p>灯光角度请参考<a href="https://example.com/lighting">灯光调整说明</a>，调整后拍摄。</p>']],
  ],
  中岛: ['叠装整齐，尺码由小到大。', '0', [['0', 'sample-island.svg']]],
  收银台: ['台面无杂物，二维码立牌朝向顾客。', 'pic', []],
  配饰: ['按色系分区，补齐空位。', 'pic', [['0', 'sample-shelves.svg']]],
  试衣间: ['逐间拍照，挂钩与座椅完好。', 'pic', []],
};

const remarks = ['已按示意图调整', '新到的道具已用上', '模特暂缺一个，已向总部申请', ''];
const faults = ['光线太暗，请重新拍摄', '与示意图不一致，请调整后重拍', '价签朝向不统一'];
const others: Progress[] = ['submitted', 'submitted', 'audited', 'approved', 'approved', 'auditFailed', 'begun', 'new'];

/** Makes a report by going through all steps up to `progress`. */
function report(db: Database, task: DisplayTask, storeId: string, id: string, progress: Progress): DisplayReport {
  const chance = random(`display ${id}`);
  const items = db.displayItems.filter(({ taskId }) => taskId === task.id);
  const dayOf = (after: number) => {
    const [year, month, date] = task.begin.split('-').map(Number);
    const begun = new Date(year!, month! - 1, date!);
    const since = Math.round((begun.getTime() - new Date(`${day()}T00:00`).getTime()) / 86_400_000);
    return day(Math.min(since + after, 0));
  };
  const made: DisplayReport = {
    id,
    taskId: task.id,
    storeId,
    userId: managersOf(db, storeId)[0]!.id,
    state: Result.toAudit,
    date: `${dayOf(0)} 09:40:00`,
    rejections: 0,
    items: items.map(({ id: itemId }) => ({ itemId, state: Result.toAudit, rejections: 0, remark: '' })),
    effects: [],
    rounds: [],
  };
  let last = 0;
  const photograph = (item: DisplayItem, sampleId: string) =>
    void made.effects.push({
      id: `${id}${++last}`,
      itemId: item.id,
      sampleId,
      type: '0',
      path: `Attachment/display-${id}-${last}-${sceneOf(item.name)}.svg`,
    });
  const auditor = db.users.find(({ code }) => code === 'supervisor')!.id;
  const office = db.users.find(({ code }) => code === 'office')!.id;

  if (progress === 'begun') {
    photograph(items[0]!, placesOf(items[0]!)[0]!);
    return made;
  }
  for (const item of items) for (const place of placesOf(item)) photograph(item, place);
  for (const item of made.items) item.remark = chance.pick(remarks);
  submit(made, `${dayOf(1)} 11:20:00`);
  if (progress === 'read') made.state = Result.approved;
  if (progress === 'submitted' || progress === 'read') return made;

  const fail = (itemId: string, kind: '0' | '1') =>
    Object.assign(reviewOf(made, itemId, kind), {
      result: '1',
      remark: chance.pick(faults),
      media: [{ id: `${id}${++last}`, type: '0', path: `Attachment/display-review-${id}-${last}.svg` }],
    });
  /** The last item fails, the others pass. */
  function judge(kind: '0' | '1', isPassed: boolean, userId: string, at: string): void {
    for (const { itemId } of made.items.slice(0, -1)) reviewOf(made, itemId, kind).result = '0';
    if (!isPassed) fail(made.items.at(-1)!.itemId, kind);
    decide(made, isPassed, userId, at);
  }
  const wasRejected = ['auditFailed', 'resubmitted'].includes(progress);
  judge('0', !wasRejected, auditor, `${dayOf(2)} 15:05:00`);
  if (progress === 'approvalFailed') judge('1', false, office, `${dayOf(3)} 10:30:00`);
  if (progress === 'approved') judge('1', true, office, `${dayOf(3)} 10:30:00`);
  if (progress === 'resubmitted') {
    const [lastItem] = items.slice(-1);
    made.effects = made.effects.filter(({ itemId }) => itemId !== lastItem!.id);
    for (const place of placesOf(lastItem!)) photograph(lastItem!, place);
    submit(made, `${dayOf(4)} 12:10:00`);
  }
  return made;
}

tables({
  displayTasks(db) {
    keepGuides(db, [guide, picture, safety]);
    const storeIds = db.stores.filter(({ kind }) => kind === 'store').map(({ id }) => id);
    return plans.map(({ title, text, days, items, attachments = [] }, at) => ({
      id: String(7801 + at),
      title,
      text,
      kind: items ? '0' : '1',
      begin: day(days[0]),
      end: day(days[1]),
      storeIds,
      attachments: attachments.map((path, place) => ({ id: String(78101 + at * 10 + place), path: encodeURIComponent(path) })),
    }));
  },

  displayItems: () =>
    plans.flatMap(({ items = [] }, at) =>
      items.map((name, place) => {
        const [text, takes, samples] = places[name]!;
        const id = String(78201 + at * 10 + place);
        return {
          id,
          taskId: String(7801 + at),
          name: `${name}陈列`,
          text,
          takes,
          samples: samples.map(([type, content], sample) => ({ id: `${id}${sample + 1}`, type, content })),
        };
      }),
    ),

  displayReports(db) {
    const chance = random('displayReports');
    return db.displayTasks.flatMap((task, at) =>
      task.storeIds.flatMap((storeId, place) => {
        const drawn = chance.pick(others);
        const elsewhere = task.kind === '0' ? drawn : drawn === 'new' ? 'new' : 'read';
        const progress = storeId === '101' ? plans[at]!.shown : elsewhere;
        return progress === 'new' ? [] : report(db, task, storeId, String(78501 + at * 20 + place), progress);
      }),
    );
  },
});
