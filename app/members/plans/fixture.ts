import type { Frame } from '@playwright/test';
import { settle } from '../../../backoffice/cashier/bills/settle';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { createAsk } from '../../../backoffice/server/ask';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const plans = 'keloBrelService.service_plan';

type Db = TestPhone['backoffice']['db'];

/** The fields of a member that one page hands to the next. */
function ofMember(db: Db, id: string) {
  const member = db.members.find((one) => one.id === id)!;
  const crade_name = db.cardTypes.find((type) => type.id === member.cardTypeId)!.name;
  return { vip_id: id, vip_name: member.name, crade_name, vip_code: member.cardNo, vip_photo: member.photo };
}

/** A member of the signed-in clerk for whom nothing is planned. */
export function unplanned({ backoffice: { db } }: TestPhone) {
  const planned = new Set([...db.returnPlans, ...db.touchPlans].map(({ memberId }) => memberId));
  const { id } = db.members.find((member) => member.clerkId === '3001' && member.cardNo && !planned.has(member.id))!;
  return ofMember(db, id);
}

/** A plan that the signed-in clerk has saved, and the parameters with which the member's list opens it. */
export function planIn<Kind extends 'returnPlans' | 'touchPlans'>({ backoffice: { db } }: TestPhone, kind: Kind, state: string) {
  const plan = db[kind].find((one) => one.clerkId === '3001' && one.state === state)! as Db[Kind][number];
  return { plan, params: { ...ofMember(db, plan.memberId), plan_id: plan.id, msg: state } };
}

/** Sells a piece to a member at the counter. */
export function sell({ backoffice: { db } }: TestPhone, memberId: string): string {
  const bill = currentBill(db, '101', 0);
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 1)!;
  bill.memberId = memberId;
  bill.lines = [{ id: db.newId(), skuId, quantity: 1, tagPrice: 300, price: 300, isReturn: false }];
  bill.payments = [{ payType: 'CASH', amount: 300 }];
  const user = db.users.find(({ id }) => id === '3001')!;
  return settle(createAsk({ params: { bill_id: bill.id }, user, db, files: [], origin: '' })).id;
}

/** The number of the clerk's members that the member tab shows for one of the kinds about plans. */
export const countIn = (page: Frame, query_type: number): Promise<number> =>
  page.evaluate(async (type) => {
    const asked = { depot_id: '101', vip_extend_id: '', menu_type: 0, query_type: type, query_type_sub: '' };
    return Number((await core.VekApi.invoke('keloBrelService.service.vip.QueryVipHomePageNumsService', asked)).data);
  }, query_type);

/** Waits until a window has closed by itself. */
export const expectClosed = (phone: TestPhone, window: string) =>
  expect.poll(() => phone.windows(), { timeout: 10_000 }).not.toContain(window);

/** Opens the list of a member's plans in its own window. Other pages tell that window of their changes. */
export async function openList(phone: TestPhone, window: 'plan' | 'insert', params: object): Promise<Frame> {
  const opener = await phone.open('html/trial/openers', { title: '会员' });
  const asked = { title: '会员计划', content: `html/vip/${window}`, ...params };
  return phone.opened(asked.content, () =>
    opener.evaluate(([name, sent]) => core.VekApiUI.openWindow('base', name, sent), [window, asked] as const),
  );
}
