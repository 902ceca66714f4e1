import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** What inspectors score in the stores. */
export interface InspectionPlan {
  id: string;
  title: string;
  remark: string;
  itemCount: number;
  fullScore: number;
}

/** What inspectors look at without a plan. */
export interface PatrolItem {
  id: string;
  name: string;
  remark: string;
}

/** One visit of an inspector to a store. */
export interface InspectionReport {
  id: string;
  planId: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  date: string;
  checked: number;
  score: number;
  /** 1 to be mended, 2 to be reviewed, 3 mended, 4 nothing to mend. */
  state: string;
}

declare module '../../server/database' {
  interface Database {
    inspectionPlans: InspectionPlan[];
    patrolItems: PatrolItem[];
    inspectionReports: InspectionReport[];
  }
}

const plans = [
  ['门店日常巡检', '陈列、卫生、服务与仓库'],
  ['换季陈列检查', '橱窗、模特与主推区'],
  ['旺季服务检查', '迎宾、试衣与收银'],
];
const items = [
  ['橱窗与灯光', '灯全亮，模特着当季主推'],
  ['货架陈列', '叠放整齐，尺码齐全'],
  ['试衣间', '干净，挂钩和镜子完好'],
  ['收银台', '台面无杂物'],
  ['员工仪表', '穿工服，戴工牌'],
  ['仓库', '按款分区，通道畅通'],
  ['价签', '一货一签，与系统一致'],
  ['消防', '灭火器在有效期内'],
];

tables({
  inspectionPlans: () =>
    plans.map(([title, remark], at) => ({
      id: String(601 + at),
      title: title!,
      remark: remark!,
      itemCount: 12 + at * 2,
      fullScore: 100,
    })),

  patrolItems: () => items.map(([name, remark], at) => ({ id: String(651 + at), name: name!, remark: remark! })),

  inspectionReports(db) {
    const chance = random('inspectionReports');
    const stores = db.stores.filter((store) => store.kind === 'store');
    const inspectors = db.users.filter((user) => user.type === '1');
    return Array.from({ length: 150 }, (_, at) => {
      const plan = chance.pick(db.inspectionPlans);
      const state = String(chance.between(1, 4));
      return {
        id: String(7001 + at),
        planId: plan.id,
        storeId: chance.pick(stores).id,
        userId: chance.pick(inspectors).id,
        date: `${day(-Math.floor(at / 2))} ${chance.between(10, 19)}:30:00`,
        checked: plan.itemCount,
        score: state === '4' ? plan.fullScore : chance.between(62, 97),
        state,
      };
    });
  },
});
