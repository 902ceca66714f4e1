/*
 * Sets up the editor for one bill by which a store sends goods straight to another. The page
 * supplies services, field mappings and messages, and `editor` runs the loading, saving and
 * submitting with them. Header values are read from the shared form when a request is made, so
 * stock queries follow the stores chosen at that moment. Changes are announced to the window that
 * opened this one, which is how the list learns of them.
 */
import { definePage, html, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { form, number, rowsOf, text, today } from 'kit';
import { categories } from '../../../../shared/head';
import { chooseStore, nameAlone } from '../../../../shared/stores';
import { editor, type Editor } from '../../../_editor';
import { billStore } from '../../../_user';

type Values = Record<string, string>;

/**
 * The opener passes its own window and frame names. They address the event in `tellList`, and the
 * window name is also part of the event's name, so both sides must build it alike.
 */
const { preWin = '', preFrame = '' } = device.page.params;

/**
 * Narrows the form's values to those that creating and saving have in common; whatever else the
 * form holds is not sent unless a caller adds it.
 */
const fields = ({ bill_setdate, get_department_id, bill_style_sort, bill_remark }: Values) => ({
  bill_setdate,
  get_department_id,
  bill_style_sort,
  bill_remark,
});

let bill: Editor;

/** Tells the list that the bill has changed. The event's name contains that of the list's window. */
const tellList = () => VekApiUI.sendEvent(`ReloadAllocation${preWin}Refresh`, {}, preWin, preFrame);

const shortRow = (sku: ServerRecord) => html`
  <div class="fact">
    <span>${text(sku, 'color_name')} ${text(sku, 'size_name')}</span>
    <b>${text(sku, 'style_name')}，需 ${number(sku, 'BILLSUB_NUMS')} 件，库存 ${number(sku, 'STOCK_NUM')} 件</b>
  </div>`;

/**
 * Submits the bill. What the store has too little of is told piece by piece. These pieces stand in the refusal, of which
 * `invokeOld` would leave only the message.
 */
async function submit(params: ServerRecord): Promise<RequestResult> {
  // A reply counts as success only if the call worked and its status is '1'. A call that worked
  // with status '0' is therefore a refusal.
  const reply = await VekApi.invoke('method', { method_id: 'B832', ...params });
  const success = reply.success && text(reply.data, 'status') === '1';
  const short = rowsOf(Vek.getVal(reply.data, 'obj', '1'));
  // The popup needs this exact message and at least one short piece. It is not awaited, so the
  // refusal goes back to the editor while the popup is still open.
  if (!success && reply.msg === '可配库存不足！' && short.length)
    void VekApiUI.popPanelPop(
      { title: '温馨提示', html: html`<p>${reply.msg}</p>${short.map(shortRow)}`, sureText: '知道了' },
      undefined,
      undefined,
      false,
    );
  // Overrides the transport's own `success`, so that the editor doesn't take a refused bill for a
  // submitted one.
  return { ...reply, success };
}

/** A store sends goods straight to another one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    bill = editor({
      head: {
        read: 'B83B',
        save: 'B83F',
        // A new bill has no keys yet and sends 0 for both. The store names are sent along with the
        // ids, taken from what the form shows.
        created: (values) => ({
          bill_id: 0,
          p0670_id: 0,
          set_department_name: nameAlone(form.shown('set_department_id')),
          get_department_name: nameAlone(form.shown('get_department_id')),
          ...fields(values),
        }),
        // The sending store is not among the common fields, so it is picked out and added by hand.
        saved: ({ set_department_id, ...values }) => ({ set_department_id, ...fields(values) }),
        labels: { set_department_id: 'set_department_name', get_department_id: 'get_department_name' },
        failed: '保存需求单据信息失败',
      },
      createFailed: '新增同城调货单据失败',
      demands: { get_department_id: '请选择收货地', bill_style_sort: '请选择货品分类' },
      styles: {
        service: 'B834',
        query: { depot_id: billStore() },
        heads: 'B342',
        colors: 'BAJG',
        stocks: [
          {
            name: '店铺库存',
            service: 'B72H',
            // A function rather than a fixed object, so that each request reads the two stores as
            // they are then.
            query: ({ style_id, stylever_id }) => ({
              style_id,
              stylever_id,
              set_department_id: form.value('set_department_id'),
              get_department_id: form.value('get_department_id'),
            }),
            failed: '查询店铺库存失败',
          },
        ],
      },
      setQuantity: ['B82Z', '更新商品数量失败'],
      addSku: (p0670_id, clothing_id) => ({
        service: 'B82Y',
        params: { p0670_id, clothing_id, nums: 1 },
        failed: '保存单据明细数据失败',
      }),
      removeStyle: 'B82X',
      remove: ['B82W', '删除申请单失败'],
      submit: [submit, '提交申请单失败'],
      changed: tellList,
    });
    // Needs the editor made above to tell whether the bill exists. Only a new bill gets today's
    // date; a stored one keeps its own.
    if (!bill.exists()) form.fill('bill_setdate', today());
  },

  onChooseSetdate: () => bill.head.chooseDay('bill_setdate'),
  onChooseSort: () => bill.head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),

  async onChooseDepot() {
    const store = await chooseStore({ id: form.value('get_department_id'), label: form.shown('get_department_id') });
    if (!store) return;
    // The id and its label change together, so the form can't show one store and send another. The
    // list is told only about a bill that already exists, since a new one isn't in it yet.
    const isChanged = await bill.head.change({ get_department_id: store.id }, { get_department_name: store.label });
    if (isChanged && bill.exists()) tellList();
  },
});
