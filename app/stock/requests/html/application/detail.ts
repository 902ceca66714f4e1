import { $, definePage, getParameter, recordOf, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, onDoubt, record, request, rowsOf, save, text } from 'kit';

const bill_id = getParameter('BILL_ID');
const services = 'com.kelo.app.service.billdata';

/** Sends a request at once, without an overlay over the page. */
const atOnce =
  (name: string) =>
  (params: ServerRecord): Promise<RequestResult> =>
    VekApi.invoke(`${services}.${name}`, params, null, false);

/** Reads the bill, which the server sends as the only one on a page of bills. */
async function askBill(params: ServerRecord): Promise<RequestResult> {
  const result = await request(`${services}.QueryCuxiaoBillService`, params);
  return { ...result, data: recordOf(Vek.getVal(result.data, 'data', '1')) ?? null };
}

const isOpen = (bill: ServerRecord) => !['已提交', '已同意', '不同意'].includes(text(bill, 'bill_state'));
/** The suggestion that was typed so far. It is kept because the bill may be loaded again meanwhile. */
let suggestion: string | undefined;

const reloadList = () => void VekApiUI.callFunction('application_list', 'content', 'getPageDatas');

const query = () => ({ depot_id: VekApi.getLoginUser().DEPARTID, bill_id, pageindex: 1, pagesize: 20 });
const goodsOf = (bill: ServerRecord) => rowsOf(Vek.getVal(bill, 'stycolver_list', '1'));

/** One request, which can be trimmed and given a suggestion until it is submitted. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.record').on('input', '.suggestion', ({ currentTarget }) => void (suggestion = currentTarget.value));
    onDoubt(page.getPageDatas);
    page.getPageDatas();
  },

  getPageDatas() {
    record({
      service: askBill,
      query: query(),
      fields: (bill) => ({ isOpen: isOpen(bill), isSubmitted: !isOpen(bill) }),
      loaded(bill) {
        const goods = goodsOf(bill);
        if (goods.length) draw('.goods-list', 'goods', goods, () => ({ isOpen: isOpen(bill) }));
        else $('.goods-list').append($('<div class="nodata">').text('暂无数据'));
        if (!isOpen(bill)) $('.suggestion').prop({ readOnly: true, placeholder: '无' });
        else if (suggestion !== undefined) $('.suggestion').val(suggestion);
        $('.foot-bar').toggleClass('dn', text(bill, 'bill_state') !== '未提交');
      },
    });
  },

  async onCmmit() {
    const params = { bill_id, remark: String($('.suggestion').val()) };
    const texts = { failed: '提交失败', done: '提交成功' };
    const service = atOnce('UpdateCuxiaoBillService');
    if (await save({ service, params, ...texts, close: true })) reloadList();
  },

  async deleter(goods: ServerRecord, button: HTMLElement) {
    const params = { stycolver_id: text(goods, 'stycolver_id'), bill_id };
    const texts = { failed: '删除失败', done: '删除成功' };
    const deleted = await save({ service: atOnce('DeleteStycolverService'), params, ...texts });
    if (!deleted) return;
    $(button).closest('.sum-table-item').addClass('dn');
    // After the answer "5" the server has no more use for the bill.
    if (String(deleted.data) !== '5') return;
    reloadList();
    device.windows.close();
  },
});
