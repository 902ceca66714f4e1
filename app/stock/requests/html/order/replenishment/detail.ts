/*
 * Sets up the editor for one request by which a store asks a warehouse for goods. `editor` does
 * the work with the services and mappings given here, and the choosers change the header through
 * it. The company stock shown beside the lines depends on the chosen warehouse, so a change of
 * warehouse must also renew those figures.
 */
import { definePage, VekApiUI } from 'core';
import { form, text } from 'kit';
import { categories, entriesOf } from '../../../../shared/head';
import { editor, type Editor, partners } from '../../../_editor';
import { companyStock, storeStock } from '../../../_stocks';

const sellTypes = entriesOf('BB2K', 'DICT_NAME');
const depots = partners('BAB9');

const fields = ({ set_department_id, bill_selltype, bill_style_sort, bill_remark }: Record<string, string>) => ({
  set_department_id,
  bill_selltype,
  bill_style_sort,
  bill_remark,
});

let request: Editor;

/** A store asks a warehouse for goods. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    request = editor({
      head: {
        read: 'B7QZ',
        save: 'B7R1',
        created: (values) => ({ p0670_id: 0, ...fields(values) }),
        // The receiving store comes from the bill's stored record, because the common fields taken
        // from the form don't include it.
        saved: (values, record) => ({ ...fields(values), get_department_id: text(record, 'get_department_id') }),
        labels: { set_department_id: 'set_department_name' },
        failed: '保存需求单据信息失败',
      },
      createFailed: '新增补货需求单失败',
      demands: { set_department_id: '请选择发货地', bill_style_sort: '请选择货品分类' },
      styles: {
        service: 'B7R2',
        heads: 'B7R5',
        colors: 'B7R4',
        stocks: [companyStock(() => form.value('set_department_id')), storeStock],
      },
      setQuantity: ['B7KN', '更新需求数量失败'],
      addSku: (p0670_id, clothing_id) => ({
        service: 'B826',
        params: { p0670_id, clothing_id, nums: 1, add: '1' },
        failed: '保存单据明细数据失败',
      }),
      removeStyle: 'B7KM',
      remove: ['B7KG', '删除补货需求申请单失败'],
      submit: ['B7KH', '提交补货需求申请单失败'],
      // The list page of these requests registers the same event name; the two must stay equal.
      changed: () => VekApiUI.sendEvent('ReloadReplenishOrders', {}),
    });
  },

  async onChooseDepot() {
    const before = form.value('set_department_id');
    await request.head.choose('set_department_id', '请选择发货地', depots, ['DEPARTMENT_ID', 'DEPARTMENT_NAME']);
    // Comparing the values covers a dismissed menu as well as the same warehouse chosen again:
    // neither asks for stock. With no lines present there is nothing to renew, hence the optional
    // call.
    if (form.value('set_department_id') !== before) request.lines()?.askStocks(true);
  },
  // The entry's name serves as both value and label, so the bill stores the name itself.
  onChooseSellType: () => request.head.choose('bill_selltype', '请选择单据类型', sellTypes, ['DICT_NAME', 'DICT_NAME']),
  onChooseSort: () => request.head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),
});
