/*
 * Sets up the editor for one request by which a store returns goods to a warehouse. Besides the
 * usual header and lines, each line carries a sell code, the terms of its return. One code is held
 * here for pieces still to be scanned, while two other actions change the code of lines already
 * present, for the whole request or for one style. All three get the code from `chooseSellCode`,
 * which needs both places to be filled in.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, form, oneAtATime, rowsOf, text } from 'kit';
import { categories } from '../../../../shared/head';
import { withoutCode } from '../../../../shared/matrix';
import { changeLines, read } from '../../../../shared/changes';
import { editor, type Editor, partners } from '../../../_editor';
import { companyStock, storeStock } from '../../../_stocks';
import { ownStore } from '../../../_user';

type Values = Record<string, string>;

const warehouses = partners('BABA');
const failed = '修改发货类型失败';

const fields = ({ get_department_id, bill_type, bill_style_sort, bill_remark }: Values) => ({
  get_department_id,
  bill_type,
  bill_style_sort,
  bill_remark,
});

let bill: Editor;
/** The terms under which scanned goods go back, and all terms that can be chosen. */
let sellCode = '';
/**
 * Holds the last list that wasn't empty. If a later answer has no rows, the menu offers this one
 * again.
 */
let sellCodes: ServerRecord[] = [];

/** Lets the clerk choose one of the terms that the two places have agreed on. Goods that were scanned before keep their own. */
async function chooseSellCode(textDefault = ''): Promise<{ code: string; name: string } | undefined> {
  // A missing place, a failed request and a dismissed menu all give undefined, so callers need
  // just one check before they stop. A missing place ends here without a message.
  const [set_department_id, get_department_id] = ['set_department_id', 'get_department_id'].map(form.value);
  if (!set_department_id || !get_department_id) return undefined;
  const { success, msg, data } = await covered(read('B9UH', { set_department_id, get_department_id, department_id: ownStore() }));
  if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
  if (rowsOf(data).length) sellCodes = rowsOf(data);
  const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
    textTitle: '请选择发货类型',
    modalOpacity: '0.5',
    textData: sellCodes,
    valueName: 'SELL_CODE',
    valueTextName: 'SELL_NAME',
    textDefault,
  });
  // With no choice made the code comes out empty, which counts as nothing chosen. The assertion
  // below is sound because a code can only come from an actual choice.
  const code = text(choice?.value, 'SELL_CODE');
  return code ? { code, name: text(choice!.value, 'SELL_NAME') } : undefined;
}

/** A store asks a warehouse to take goods back. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    bill = editor({
      head: {
        read: 'B7VW',
        save: 'B7VV',
        created: (values) => ({ bill_id: 0, ...fields(values) }),
        saved: ({ set_department_id, ...values }) => ({ set_department_id, ...fields(values) }),
        labels: { get_department_id: 'get_department_name' },
        failed: '保存需求单据信息失败',
      },
      createFailed: '新增退货申请单失败',
      demands: { get_department_id: '请选择收货地', bill_style_sort: '请选择货品分类' },
      styles: {
        service: 'B7O1',
        heads: 'B342',
        colors: 'B7O4',
        stocks: [companyStock(() => form.value('set_department_id')), storeStock],
        hasSellCode: true,
      },
      setQuantity: ['B7O5', '更新需求数量失败'],
      // The same service as for setting a quantity, but `add` makes the 1 an increase instead of
      // the new total. `sellCode` is read at each scan, so a code chosen in between applies from
      // the next piece on.
      addSku: (p0670_id, clothing_id) => ({
        service: 'B7O5',
        params: { p0670_id, clothing_id, nums: 1, add: '1', sell_code: sellCode },
        failed: '保存单据明细数据失败',
      }),
      removeStyle: 'B7O3',
      remove: ['B7NU', '删除退货申请单失败'],
      submit: ['B7NV', '提交退货申请单失败'],
      changed: () => VekApiUI.sendEvent('ReloadReturnOrders', {}),
    });
  },

  onChooseDepot: () => bill.head.choose('get_department_id', '请选择收货地', warehouses, ['DEPARTMENT_ID', 'DEPARTMENT_NAME']),
  onChooseSort: () => bill.head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),
  // The chosen type goes straight to the header's `change`, without a menu in between.
  onBillTypeClick: (_: unknown, option: HTMLElement) => bill.head.change({ bill_type: option.getAttribute('val')! }),

  // Nothing is sent here: the code is only remembered for the pieces that follow, and the page
  // shows its name without the code in it. The current code is preselected in the menu.
  async onChooseSellCode() {
    const chosen = await chooseSellCode(sellCode);
    if (!chosen) return;
    sellCode = chosen.code;
    $('.sell-code').text(withoutCode(chosen.name, chosen.code));
  },

  /** Changes the terms of the whole request. */
  onModifySellCode: oneAtATime(async () => {
    // The question comes before the menu, so a refusal costs no request for the terms.
    // `oneAtATime` wraps the whole sequence, including both dialogs.
    if (!(await VekApiUI.confirmPop('确定整单修改发货类型?'))) return;
    const chosen = await chooseSellCode();
    if (!chosen) return;
    const params = { p0670_id: bill.billId(), sell_code: chosen.code };
    await changeLines({ service: 'B9PG', params, failed, readAnew: bill.lines()!.refresh });
  }),

  async onStyleInfoClick(line: ServerRecord) {
    const chosen = await chooseSellCode();
    if (!chosen) return;
    const [style_id, stylever_id] = [text(line, 'STYLE_ID'), text(line, 'STYLEVER_ID')];
    const params = { p0670_id: bill.billId(), sell_code: chosen.code, style_id, stylever_id };
    // These are taken from the lines before the request starts, and they are used after it has
    // ended.
    const { refresh, countOf, setSellCode } = bill.lines()!;
    // If the style has three lines, the list is read anew; if it has just this one, its code and
    // name are replaced in place, which spares a request.
    await changeLines({ service: 'BA2H', params, failed, readAnew: refresh }, () => {
      // The server has changed the style's other lines too, which had terms of their own.
      if (countOf(line) > 1) refresh();
      else setSellCode(line, chosen.code, chosen.name);
    });
  },
});
