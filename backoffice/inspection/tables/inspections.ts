import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** A plan of what inspectors score in some stores. */
export interface InspectionPlan {
  id: string;
  title: string;
  remark: string;
  storeIds: string[];
}

export interface InspectionItem {
  /** The calls name it `plan_detail_id`. */
  id: string;
  planId: string;
  group: string;
  name: string;
  /** What the item has to look like to pass. */
  standard: string;
  fullScore: number;
  /** The difference between one possible score and the next. */
  step: number;
  needsPhoto: boolean;
}

/** An inspector's result for one item of the plan. */
export interface ItemResult {
  reportId: string;
  itemId: string;
  score: number;
  isScored: boolean;
  /** "0" to be mended, "1" passed, "2" mended but not reviewed yet, "3" mended. */
  result: string;
  remark: string;
  /** Stored paths, joined by ",". */
  photos: string;
  videos: string;
}

/** One visit of an inspector to a store. */
export interface InspectionReport {
  id: string;
  planId: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  date: string;
  arrivedAt: string;
  leftAt: string;
  /** Empty until the inspector saves the report, "0" a draft, "1" handed in. A report that was handed in can't be changed. */
  state: string;
  /** The day by which the store has to mend the failed items; empty when the store got no task. */
  rectifyBy: string;
  /** 0 until the store's mending is reviewed. */
  reviewScore: number;
}

declare module '../../server/database' {
  interface Database {
    inspectionPlans: InspectionPlan[];
    inspectionItems: InspectionItem[];
    inspectionReports: InspectionReport[];
    itemResults: ItemResult[];
  }
}

type ItemRow = [name: string, standard: string, fullScore: number, step: number, needsPhoto?: boolean];

const plans: { title: string; remark: string; groups: Record<string, ItemRow[]> }[] = [
  {
    title: '门店日常巡检',
    remark: '陈列、卫生、服务与仓库',
    groups: {
      陈列: [
        ['橱窗灯光全部点亮', '1. 射灯对准模特\n2. 无坏灯、无频闪', 10, 2],
        ['模特着当季主推款', '每周一更换，配饰齐全，吊牌不外露', 10, 2],
        ['货架叠放整齐、尺码齐全', '同款按尺码由小到大，每叠不超过6件', 10, 5],
        ['价签一货一签', '与系统价格一致，字迹清楚', 5, 1],
      ],
      卫生: [
        ['地面与镜面无污渍', '营业前和下午三点各清洁一次', 5, 1],
        ['试衣间干净、挂钩完好', '无遗留衣物，门锁可用', 10, 5],
        ['收银台无杂物', '台面只放收银设备和包装用品', 5, 5],
      ],
      服务: [
        ['进店三秒内迎宾', '微笑、问好，不跟得太紧', 10, 2],
        ['员工穿工服、戴工牌', '工牌佩戴在左胸', 5, 5],
        ['成交后邀请入会', '说明会员权益，登记手机号', 10, 3],
      ],
      仓库: [
        ['按款分区、通道畅通', '主推款放在近门处，通道不少于80厘米', 10, 5],
        ['灭火器在有效期内', '压力表指针在绿区，前方无遮挡', 10, 10],
      ],
    },
  },
  {
    title: '换季陈列检查',
    remark: '橱窗、模特与主推区',
    groups: {
      橱窗: [
        ['主题海报已更换', '按总部当季物料，平整无气泡', 10, 5, true],
        ['背景板与道具齐全', '对照陈列手册', 10, 2, true],
        ['橱窗玻璃无胶印', '内外两面', 5, 5],
        ['灯光色温一致', '3000K，明暗均匀', 5, 1],
      ],
      模特: [
        ['三件以上搭配', '内搭、外套与配饰', 10, 2],
        ['色系与主推一致', '同组模特不超过三个颜色', 10, 5],
        ['服装熨烫平整', '无折痕、无线头', 10, 5],
        ['姿态朝向入口', '成组摆放，间距一致', 5, 5],
      ],
      主推区: [
        ['新品占比过半', '上市两周内的款式', 10, 2],
        ['过季商品已撤下', '集中到折扣区', 10, 5],
        ['每款正挂一件', '正挂为主推色', 5, 1],
        ['搭配卡已摆放', '每组一张，朝向顾客', 5, 5],
        ['折扣标识统一', '使用总部模板', 5, 5],
      ],
    },
  },
  {
    title: '旺季服务检查',
    remark: '迎宾、试衣与收银',
    groups: {
      迎宾: [
        ['门口有人值守', '高峰时段不离岗', 10, 5],
        ['主动介绍活动', '说清门槛与时间', 10, 2],
        ['雨具与饮水就位', '杯子、伞套充足', 5, 5],
        ['排队有人引导', '超过三人即引导', 5, 5],
      ],
      试衣: [
        ['主动递送尺码', '一次带两个尺码', 10, 2],
        ['试衣等待不超过五分钟', '高峰时段加开临时试衣间', 10, 5],
        ['推荐搭配款', '每位顾客至少一件', 10, 2],
        ['离开后及时归位', '十分钟内回到货架', 5, 1],
        ['贴身衣物有提示', '提示卡在镜子旁', 5, 5],
      ],
      收银: [
        ['唱收唱付', '报金额、报找零', 5, 5],
        ['核对会员手机号', '提醒可用积分与优惠券', 10, 5],
        ['包装整齐', '吊牌、备扣一并放入', 5, 5],
        ['说明退换规则', '七天内、吊牌完好', 5, 5],
        ['送客到门口', '高峰时段可在收银台道别', 5, 5],
        ['备用金核对', '交接班各一次', 0, 0],
      ],
    },
  },
];

/** Demo remarks on failed items. Each one fits any item. */
const faults = [
  '只做到一半，店长已安排补齐',
  '忙时容易漏掉，需每日检查',
  '标准未执行，现场已指导',
  '上次也提过，请店长跟进',
  '员工不清楚要求，需培训',
];
const praises = ['执行到位', '比上次有进步', ''];

tables({
  inspectionPlans(db) {
    const storeIds = db.stores.filter(({ kind }) => kind === 'store').map(({ id }) => id);
    return plans.map(({ title, remark }, at) => ({
      id: String(601 + at),
      title,
      remark,
      storeIds: storeIds.filter((_, place) => !at || place % 3 !== at),
    }));
  },

  inspectionItems: () =>
    plans.flatMap(({ groups }, plan) =>
      Object.entries(groups)
        .flatMap(([group, rows]) => rows.map((row) => ({ group, row })))
        .map(({ group, row: [name, standard, fullScore, step, needsPhoto = false] }, at) => ({
          id: String(6101 + plan * 100 + at),
          planId: String(601 + plan),
          group,
          name,
          standard,
          fullScore,
          step,
          needsPhoto,
        })),
    ),

  inspectionReports(db) {
    const chance = random('inspectionReports');
    const stores = db.stores.filter(({ kind }) => kind === 'store');
    const inspectors = db.users.filter(({ type }) => type === '1');
    return Array.from({ length: 150 }, (_, at) => {
      const inspector = inspectors[at % 2 ? 0 : chance.between(0, inspectors.length - 1)]!;
      const near = chance.pick(stores.filter(({ companyId }) => inspector.companyIds.includes(companyId)));
      // Every sixth visit is to the demo store, so that it has enough reports.
      const store = at % 6 === 1 ? stores[0]! : near;
      const plan = chance.pick(db.inspectionPlans.filter(({ storeIds }) => storeIds.includes(store.id)));
      // Until yesterday there are two visits on most days, and none on some.
      const ago = 1 + Math.floor(at / 2) + Math.floor(at / 6);
      const hour = chance.between(10, 18);
      // Every third visit leaves the store nothing to mend.
      const isClean = at % 3 === 2;
      return {
        id: String(7001 + at),
        planId: plan.id,
        storeId: store.id,
        userId: inspector.id,
        date: `${day(-ago)} ${hour + 1}:30:00`,
        arrivedAt: `${day(-ago)} ${hour}:05:00`,
        leftAt: at % 7 === 3 ? '' : `${day(-ago)} ${hour + 1}:32:00`,
        state: at === 5 ? '0' : '1',
        rectifyBy: isClean ? '' : day(7 - ago),
        reviewScore: !isClean && Math.floor(at / 2) > 30 ? chance.between(90, 98) : 0,
      };
    });
  },

  /** In a report with a task, the failed items are mended after about a month, and wait for the review after about ten days. */
  itemResults(db) {
    const chance = random('itemResults');
    return db.inspectionReports.flatMap((report, at) => {
      const age = Math.floor(at / 2);
      const stage = age > 30 ? '3' : age > 10 ? '2' : '0';
      const items = db.inspectionItems.filter(({ planId }) => planId === report.planId);
      // A visit that has just begun has no results yet.
      const checked = items.slice(0, { '': 0, 0: 5 }[report.state]);
      return checked.map((item, place) => {
        const fails = report.rectifyBy !== '' && place % 5 === at % 5;
        const steps = item.step ? Math.floor(item.fullScore / item.step) : 0;
        const photo = `DepotDisplay/Original/report-${report.id}-${place}`;
        return {
          reportId: report.id,
          itemId: item.id,
          score: fails
            ? Math.floor(steps / 2) * item.step
            : chance.chance(0.7)
              ? item.fullScore
              : Math.max(0, steps - 1) * item.step,
          isScored: item.fullScore > 0,
          // The store mends the failed items one after the other.
          result: !fails ? '1' : stage === '0' && place > 5 ? '2' : stage,
          remark: fails ? chance.pick(faults) : chance.pick(praises),
          photos: fails ? `${photo}.svg,${photo}-b.svg` : item.needsPhoto ? `${photo}.svg` : '',
          videos: fails && at % 4 === 0 ? `report-${report.id}.mp4` : '',
        };
      });
    });
  },
});
