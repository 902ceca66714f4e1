import { definePage, getClerkID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { passes } from '../_checks';
import { isPresale } from '../_mode';
import { bill_id, callCheckout, depot_id, isReturn, ofBill, read } from '../_sale';
import { bill } from './_bill';
import { type Line, lines } from './_lines';
import { save } from '../_saving';
import { hasLineClerks, settings } from './_settings';

/** Whether the server has refused a clerk because the bill, with its clerk, has already gone on to the stock centre. */
const isSubmitted = (msg: string) => !isPresale && msg.includes('已提交库存中心，不能修改，请重新提交');

/** Whether one clerk is credited with the whole bill. */
const isCredited = () => !isReturn() && !hasLineClerks();

/** The id of the clerk who was last chosen for a bill. */
let lastChosen = '';

/** The clerks whom the store credits with a sale. */
export const clerks = definePage({
  /** The store's clerks; none after a failure. */
  async getDepotClerks(): Promise<ServerRecord[]> {
    VekApiUI.loader.show();
    const { status, obj } = await VekApi.invokeOld('B73X', { depot_id, ...(isPresale ? {} : { start: 0 }), end: 999 });
    return String(status) === '1' ? rowsOf(obj) : [];
  },

  async chooseClerk(
    textDefault: string,
    mustSelect: string,
    known?: ServerRecord[],
  ): Promise<{ id: string; name: string } | undefined> {
    const textData = known?.length ? known : await clerks.getDepotClerks();
    if (!textData.length) return void VekApiUI.showToast('获取营业员列表失败');
    const answer = await VekApiUI.showMiddleMenu({
      textTitle: '请选择营业员',
      modalOpacity: 0.5,
      textData,
      valueName: 'CLERK_ID',
      valueTextName: 'CLERK_NAME',
      textDefault,
      mustSelect,
    });
    const [id, name] = [text(answer?.value, 'CLERK_ID'), text(answer?.value, 'CLERK_NAME')];
    return id && name ? { id, name } : undefined;
  },

  /** Why the clerk could not be saved; "" when all went well. */
  async setBillClerk(id: string | number): Promise<string> {
    VekApiUI.loader.show();
    const clerk_list = JSON.stringify([{ clerk_id: String(id).trim(), sale_percent: 100 }]);
    const fields = { ...ofBill(), bill_type: read('BILL_TYPE'), bill_makeup: 0, clerk_list };
    const setClerk = () => callCheckout('CheckOutSaveChooseClerk', fields);
    const first = await setClerk();
    // Without an answer the clerk is sent again: saving her twice does no harm.
    const { success, msg } = first.unanswered ? await setClerk() : first;
    return success ? '' : msg || '保存营业员失败';
  },

  /** Asks in advance for the clerks that `doSetCurBillClerk` needs. */
  askForBill: () => (isCredited() ? clerks.getDepotClerks() : undefined),

  /** Credits the bill to the user, unless its lines have clerks of their own. False stops the checkout. */
  async doSetCurBillClerk(asked = clerks.askForBill()): Promise<boolean> {
    const own = getClerkID();
    if (!own) return false;
    if (!isCredited()) return true;
    const all = (await asked) ?? [];
    if (!all.length)
      return (await VekApiUI.confirmPop({ msg: '获取店铺营业员失败', sureText: '重试' })) === true && clerks.doSetCurBillClerk();
    const failure = await clerks.setBillClerk(own);
    if (!failure || isSubmitted(failure)) return true;
    const question = { msg: `设置当前用户为单据营业员失败【${failure}】`, sureText: '选择营业员' };
    return (await VekApiUI.confirmPop(question)) === true && clerks.selectClerk(all);
  },

  async selectClerk(known?: ServerRecord[]): Promise<boolean> {
    const chosen = await clerks.chooseClerk(lastChosen, '1', known);
    if (!chosen) return false;
    lastChosen = chosen.id;
    const failure = await clerks.setBillClerk(chosen.id);
    return passes(failure.replace('CheckUtilsBizImpl-25:', '设置单据营业员失败:'));
  },

  /** A tap on the clerk of a line. */
  selectClerkList: (line: Line) => (settings.clerkSplit === '2' ? clerks.shareLine(line) : clerks.selectLineClerk(line)),

  async selectLineClerk(line: Line) {
    const chosen = await clerks.chooseClerk(line.clerkId, '0');
    if (!chosen) return;
    VekApiUI.loader.show();
    const { success } = await save(
      'CheckOutUpdateSubClerk',
      { ...ofBill(), billsub_id: line.id, clerk_id: chosen.id },
      '更新SKU营业员失败',
    );
    if (!success) return;
    Object.assign(line, { clerkId: chosen.id, clerkName: chosen.name });
    lines.redraw(line);
  },

  /** Several clerks share the sale of a SKU. */
  async shareLine(line: Line) {
    const params = { bill_id, bill_type: read('BILL_TYPE'), clothing_id: line.sku, billsub_id: line.id, department_id: depot_id };
    await VekApiUI.ask({
      url: 'html/shop/select_sku_clerk',
      name: 'select_sku_clerk',
      eventName: 'onSelectSkuClerk',
      params,
    });
    device.windows.closeFrame('select_sku_clerk');
    // The bill is read even after a cancel: an earlier try may have saved the shares although its answer was lost.
    await bill.doRefresh();
  },
});
