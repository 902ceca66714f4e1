import { $, definePage, getSystemParameter, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { passes } from '../_checks';
import { mode } from '../_mode';
import { answerOf } from '../_questions';
import { depot_id, header, ofBill, read, readByCode, takesBack } from '../_sale';
import { save } from '../_saving';
import { askToBind, findUnbound } from '../_unboundLines';
import { bill } from './_bill';
import { allLines, canJoinActivity, type Line, lines } from './_lines';
import { stock } from './_stock';

const failure = '获取商场活动列表失败';

/** The store in whose mall the goods are sold. */
const sellingStore = () => stock.stockStore(read('S_DEPARTMENT_ID'));

async function chooseActivity(name: string, shop_activities: ServerRecord[]): Promise<{ id: string; name: string } | undefined> {
  const params = { title: '', shop_activities };
  const chosen = await VekApiUI.ask({ url: `${mode.folder}/select_shop_activity`, name, eventName: answerOf(name), params });
  const id = text(chosen, 'P0320_ID');
  return id ? { id, name: text(chosen, 'ACTION_NAME') } : undefined;
}

/** Promotions of the mall in which the store sells. */
export const activities = definePage({
  /** Shows the row for an activity of the whole bill if one fits. The clerk can go on working meanwhile. */
  async showActivities() {
    const [own, row] = [header, $('.shop-activity.bill')];
    if (takesBack() || sellingStore() !== depot_id) return void row.addClass('dn');
    const { status, msg, obj } = await VekApi.invokeOld('BC3J', ofBill(), null, false);
    if (own !== header) return;
    // After a failure the row is shown, and a tap on it asks again.
    const isKnown = Number(status) > 0;
    row.toggleClass('dn', isKnown && !rowsOf(obj).length);
    if (!isKnown) void VekApiUI.showToast(msg || failure);
  },

  /** The activities that fit this line or, without a line, the whole bill. Undefined after a failure, which is shown. */
  async getShopActivities(line?: Line): Promise<ServerRecord[] | undefined> {
    if (sellingStore() !== depot_id) return [];
    if (line && !line.id) return void VekApiUI.showToast('商品明细不能为空');
    const found = await (line
      ? readByCode('B9E3', { ...ofBill(), billsub_id: line.id }, failure)
      : readByCode('BC3J', ofBill(), failure));
    return found && rowsOf(found);
  },

  async selectBillShopActivity() {
    const fitting = await activities.getShopActivities();
    const chosen = fitting?.length && (await chooseActivity('select_shop_activity_bill', fitting));
    if (chosen && (await activities.saveBillShopActivity(chosen.id))) await bill.refresh();
  },

  async selectBillSubShopActivity(line: Line) {
    const fitting = canJoinActivity(line) && (await activities.getShopActivities(line));
    const chosen = fitting && (await chooseActivity('select_shop_activity_bill_sub', fitting));
    if (!chosen || !(await activities.saveBillSubShopActivity(line.id, chosen.id))) return;
    lines.redraw(Object.assign(line, { activityId: chosen.id, activityName: chosen.name }));
  },

  async saveBillShopActivity(p0320_id: string): Promise<boolean> {
    VekApiUI.loader.show();
    return (await save('CheckOutUpdateMallAction', { ...ofBill(), p0320_id }, '更新整单商场活动失败')).success;
  },

  async saveBillSubShopActivity(billsub_id: string, p0320_id: string): Promise<boolean> {
    VekApiUI.loader.show();
    return (await save('CheckOutUpdateMallActionSub', { ...ofBill(), billsub_id, p0320_id }, '更新SKU商场活动失败')).success;
  },

  /** What the mall demands: whether the goods may have different activities ("0" if not), and the lines that still need one. */
  askDemands: () => Promise.all([getSystemParameter('5096', depot_id), findUnbound(sellingStore())]),

  /** True when every line that needs an activity has one. */
  async checkStyleBindShopActivity(asked = activities.askDemands()): Promise<boolean> {
    VekApiUI.loader.show();
    const [mayMix, unbound] = await asked;
    if (mayMix === undefined || !unbound) return false;
    const named = new Set(allLines().flatMap(({ activityId }) => activityId || []));
    if (mayMix === '0' && named.size > 1)
      return passes('一张零售单只允许存在一个商场活动，此单据包含了多个商场活动，请调整后继续收银');
    if (!unbound.length) return true;
    if (await askToBind(unbound)) return (await bill.doRefresh()) && activities.checkStyleBindShopActivity();
    // The clerk may have bound some lines before she gave up.
    void bill.refresh();
    return false;
  },
});
