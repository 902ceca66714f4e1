import type { Bill } from '../../../cashier/tables/selling';
import { clerkRole, managerRole } from '../../../clerks/tables/people';
import { round } from '../../../reports/figures';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Random, random } from '../../../server/random';
import type { Member } from '../../tables/members';

type ReturnPlanState = '待审批' | '已审批' | '已销售' | '已到店' | '已总结';
type TouchPlanState = '待审批' | '已审批' | '已总结';

/** Goods that a return plan recommends. */
export interface PlanLine {
  skuId: string;
  pieces: number;
  /** The part of the price that the member pays; 1 is the full price. */
  rate: number;
  /** The price of all pieces, in yuan. */
  amount: number;
  top: string;
  reason: string;
  remark: string;
  /** What the member may ask, and what the clerk answers. */
  problem: string;
  response: string;
  /** How the member liked the goods. Written when the plan is summed up. */
  analysis: string;
}

/** A plan to bring a member back to the store. A member has at most one open return plan. */
export interface ReturnPlan {
  id: string;
  memberId: string;
  storeId: string;
  /** The user who saved the plan last. */
  clerkId: string;
  state: ReturnPlanState;
  /** The day on which the member is expected. */
  date: string;
  wish: string;
  supervisor: string;
  targetPieces: number;
  targetAmount: number;
  lines: PlanLine[];
  /** Empty until the plan is approved. */
  approvedOn: string;
  approvedBy: string;
  /** The sale that followed from the plan. */
  billId: string;
  summary: string;
  summaryBy: string;
}

/** The work before, during or after the touch. */
interface TouchStage {
  id: string;
  date: string;
  runWork: string;
  assistWork: string;
  supervisorWork: string;
  remark: string;
}

/** A plan to please a member with a special gesture, in addition to her return plans. */
export interface TouchPlan {
  id: string;
  memberId: string;
  storeId: string;
  /** The user who saved the plan last. */
  clerkId: string;
  state: TouchPlanState;
  date: string;
  runClerkId: string;
  assistClerkId: string;
  supervisor: string;
  needs: string;
  purpose: string;
  gift: string;
  returnPlanIds: string[];
  /** Three stages: before, during and after the touch. */
  stages: TouchStage[];
  approvedBy: string;
  summary: string;
  summaryBy: string;
}

declare module '../../../server/database' {
  interface Database {
    returnPlans: ReturnPlan[];
    touchPlans: TouchPlan[];
  }
}

const wishes = [
  '换季想添两件通勤外套',
  '下月出差，需要好打理的套装',
  '想找能搭配牛仔裤的针织衫',
  '参加婚礼，需要一条正式些的连衣裙',
];
const tops = ['本季主推，全店销量前三', '新品首周，会员先选', '经典款，连续三年热销'];
const reasons = ['面料亲肤，久坐不起皱', '版型显瘦，遮肉不紧绷', '一衣多穿，通勤周末都合适'];
const scripts = [
  ['会不会容易起球？', '这款经过抗起球处理，常温手洗、平铺晾干就好。'],
  ['价格能再优惠吗？', '您是我们的老会员，今天可以叠加会员折扣和积分。'],
  ['这个颜色会显黑吗？', '这是偏暖的色调，很衬您的肤色，我陪您到自然光下看看。'],
] as const;
const analyses = ['顾客试穿后当场购买', '颜色不合适，换了同款雾灰色', '已留货，顾客下周再来试穿'];
const summaries = ['提前一天确认到店时间，准备三套搭配，顾客很满意。', '顾客按约到店，下次可多准备一个尺码。'];

/** Open and finished states take turns, so that every clerk has plans to work on. */
const states: ReturnPlanState[] = ['待审批', '已销售', '已审批', '已总结', '待审批', '已到店', '已审批', '已总结'];

const isBefore = (state: ReturnPlanState) => state === '待审批' || state === '已审批';

/** The latest sale of each member. */
function lastSales(bills: Bill[]): Map<string, Bill> {
  const last = new Map<string, Bill>();
  for (const bill of bills) {
    const isSale = bill.memberId && bill.state === 'settled' && bill.type === 18;
    if (isSale && bill.soldAt > (last.get(bill.memberId)?.soldAt ?? '')) last.set(bill.memberId, bill);
  }
  return last;
}

function describeLine(db: Database, chance: Random, skuId: string, state: ReturnPlanState, isSketchy: boolean): PlanLine {
  const rate = chance.pick([1, 1, 0.9, 0.85]);
  const [problem, response] = chance.pick(scripts);
  return {
    skuId,
    pieces: 1,
    rate,
    amount: round(byId(db.styleColors, byId(db.skus, skuId)!.styleColorId)!.tagPrice * rate),
    top: chance.pick(tops),
    reason: isSketchy ? '' : chance.pick(reasons),
    remark: chance.chance(0.4) ? '提前熨好，挂在试衣间' : '',
    problem: isSketchy ? '' : problem,
    response: isSketchy ? '' : response,
    analysis: state === '已总结' ? chance.pick(analyses) : '',
  };
}

function planReturns(db: Database): ReturnPlan[] {
  const chance = random('returnPlans');
  const sales = lastSales(db.bills);
  const plans: ReturnPlan[] = [];
  const clerks = db.users.filter((user) => user.type === '2' && user.roleIds[0] === clerkRole && user.enabled && !user.hasLeft);
  const shelves = new Map<string, string[]>();
  for (const { storeId, skuId, free } of db.stock) if (free) shelves.set(storeId, [...(shelves.get(storeId) ?? []), skuId]);

  function add(member: Member, state: ReturnPlanState, date: string, bill?: Bill): void {
    const clerk = byId(db.users, member.clerkId)!;
    const manager = db.users.find(({ storeId, roleIds }) => storeId === clerk.storeId && roleIds.includes(managerRole))!;
    const isApproved = state !== '待审批';
    const sold = bill ? [bill.lines[0]!.skuId] : [];
    const shelf = shelves.get(member.storeId)!;
    const skuIds = new Set([...sold, ...Array.from({ length: chance.between(1, 2) }, () => chance.pick(shelf))]);
    // In some plans the clerk has chosen the goods, but hasn't written the texts yet.
    const isSketchy = !isApproved && chance.chance(0.3);
    const lines = [...skuIds].map((skuId) => describeLine(db, chance, skuId, state, isSketchy));
    plans.push({
      id: String(740001 + plans.length),
      memberId: member.id,
      storeId: member.storeId,
      clerkId: clerk.id,
      state,
      date,
      wish: chance.pick(wishes),
      supervisor: manager.name,
      targetPieces: lines.length,
      targetAmount: Math.ceil(lines.reduce((sum, { amount }) => sum + amount, 0) / 100) * 100,
      lines,
      approvedOn: isApproved ? [day(-1), date].sort()[0]! : '',
      approvedBy: isApproved ? manager.name : '',
      billId: bill?.id ?? '',
      summary: state === '已总结' ? chance.pick(summaries) : '',
      summaryBy: state === '已总结' ? clerk.name : '',
    });
  }

  for (const [at, clerk] of clerks.entries()) {
    const own = db.members.filter(({ clerkId, cardNo, mobile }) => clerkId === clerk.id && cardNo && mobile);
    const count = clerk.code === 'clerk' ? 12 : 1 + (at % 2);
    for (let nth = 0; nth < count; nth++) {
      const state = states[(at + nth) % states.length]!;
      // A plan with a sale needs a member who has bought lately. All other plans are for members who haven't come for long.
      const hasSale = state === '已销售' || state === '已总结';
      const isFitting = ({ id }: Member) => {
        const last = sales.get(id)?.soldAt ?? '';
        return hasSale ? last >= day(-45) : last !== '' && last < day(state === '待审批' ? -180 : -45);
      };
      const member = own.find((one) => isFitting(one) && !plans.some(({ memberId }) => memberId === one.id));
      if (!member) continue;
      const bill = hasSale ? sales.get(member.id) : undefined;
      if (isBefore(state) && nth % 3 === 2) add(member, '已总结', day(-chance.between(100, 200)));
      add(member, state, bill?.soldAt.slice(0, 10) ?? day(isBefore(state) ? chance.between(0, 9) : -chance.between(1, 5)), bill);
    }
  }
  return plans;
}

const needs = ['工作忙，很少有时间好好挑衣服', '刚搬家，提过想布置衣帽间', '女儿下周过生日'];
const purposes = ['让她感到被记得，增进信任', '感谢她多年的支持', '给她一个惊喜，带动家人到店'];
const works = [
  ['了解喜好，准备手写卡片', '布置试衣间，备好茶点', '确认物料是否齐全'],
  ['送上礼物，陪同试穿搭配', '拍照留念，协助取货', '到场问候顾客'],
  ['当晚发送感谢信息和照片', '整理顾客反馈', '跟进回访结果'],
] as const;

function planTouches(db: Database): TouchPlan[] {
  const chance = random('touchPlans');
  // Some members with an approved return plan have no touch plan yet.
  const bases = db.returnPlans.filter(
    ({ state, billId }, at) => at % 3 !== 2 && (state === '已审批' || (state === '已总结' && billId)),
  );
  return bases.slice(0, 25).map((base, at) => {
    const { memberId, storeId, clerkId, date, supervisor } = base;
    const state = base.state === '已总结' ? '已总结' : at % 2 ? '已审批' : '待审批';
    const helpers = db.users.filter((user) => user.storeId === storeId && user.id !== clerkId && user.enabled && !user.hasLeft);
    const id = String(750001 + at);
    return {
      id,
      memberId,
      storeId,
      clerkId,
      state,
      date,
      runClerkId: clerkId,
      assistClerkId: chance.pick(helpers).id,
      supervisor,
      needs: chance.pick(needs),
      purpose: chance.pick(purposes),
      gift: chance.pick(['手写卡片和鲜花', '定制丝巾', '']),
      returnPlanIds: [base.id],
      stages: works.map(([runWork, assistWork, supervisorWork], stage) => ({
        id: `${id}${stage}`,
        date,
        runWork,
        assistWork,
        supervisorWork,
        remark: stage === 1 ? '注意顾客不喜欢浓香' : '',
      })),
      approvedBy: state === '待审批' ? '' : supervisor,
      summary: state === '已总结' ? '顾客收到礼物很感动，当天带朋友一起到店。' : '',
      summaryBy: state === '已总结' ? byId(db.users, clerkId)!.name : '',
    };
  });
}

tables({ returnPlans: planReturns, touchPlans: planTouches });
