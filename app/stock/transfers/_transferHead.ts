// The head of a transfer to another store. The bill is created with it, and then each change of a row is saved at once.
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, form, request, save, text, today } from 'kit';
import { categories, headForm, withFields } from '../shared/head';
import { withoutCode } from '../shared/matrix';
import { chooseStore, nameAlone } from '../shared/stores';

const { params } = device.page;
const { DEPARTID: ownStore } = VekApi.getLoginUser();
export const depot_id = text(params, 'depot_id') || ownStore;

/** The transfer that the page works on. Its key is empty until it is created. */
export const bill = {
  p0670_id: text(params, 'p0670_id'),
  /** How many decimals its quantities have. */
  decimals: 0,
};

/** All fields of a head that the server takes, with the values of a new one. */
export const blank: ServerRecord = {
  BILL_ID: '',
  SET_DEPARTMENT_NAME: '',
  GET_DEPARTMENT_ID: 0,
  GET_DEPARTMENT_NAME: '',
  BILL_STYLE_SORT: '',
  BILL_REMARK: '',
  BILL_SETDATE: today(),
  BILL_CNEE: '',
  BILL_CNEE_TEL: '',
  BILL_CNEE_ADDR: '',
  LOGITICS_ID: 0,
  LOGITICS_BILL: '',
  BILL_SELLTYPE: '',
  BACK_CALCTYPE: '2',
  BILL_BUSINESS_SORT: '',
};

/** The whole head as the server takes it, with the values of the form's rows. */
function headToSend(values: ServerRecord, record: ServerRecord = {}): ServerRecord {
  const head = withFields(withFields(blank, record), values);
  const names = {
    SET_DEPARTMENT_NAME: nameAlone(head.SET_DEPARTMENT_NAME),
    GET_DEPARTMENT_NAME: nameAlone(head.GET_DEPARTMENT_NAME),
  };
  return { ...head, ...names, GET_DEPARTMENT_ID: head.GET_DEPARTMENT_ID || 0, depot_id };
}

export const head = headForm({
  exists: () => Boolean(bill.p0670_id),
  read: () => ['B83B', { p0670_id: bill.p0670_id, depot_id: ownStore }],
  save: (values, record) => ['B83F', headToSend(values, record)],
  labels: { get_department_id: 'get_department_name' },
});

/** Resolves when the sending store is known. No bill can be created before. */
let sender = Promise.resolve();
export const showSender = (): void => void (sender = page.getDepotInfo());

/** Creates the bill. False after a failure, which is shown. */
export async function createBill(): Promise<boolean> {
  await covered(sender);
  const sent = headToSend({ ...form.values(), get_department_name: form.shown('get_department_id') });
  const failed = '新增调拨发货单失败';
  const created = await save({ service: 'B83F', params: sent, failed });
  if (!created) return false;
  bill.p0670_id = text(created.data, 'V_BILL_NO');
  if (!bill.p0670_id) void VekApiUI.showToast(failed);
  return Boolean(bill.p0670_id);
}

const page = definePage({
  /** Shows the user's store as the sender of a new bill. */
  async getDepotInfo() {
    if (!form.value('bill_setdate')) form.fill('bill_setdate', blank.BILL_SETDATE);
    const { success, data, msg } = await request('B7XL', { department_id: ownStore });
    if (!success) void VekApiUI.showToast(msg || '获取店铺信息失败');
    const code = text(data, 'department_user_id');
    const name = withoutCode(text(data, 'department_name'), code);
    form.fill('set_department_name', code ? `[${code}]${name}` : name);
  },

  async doChooseBillGetDepot() {
    const store = await chooseStore({ id: form.value('get_department_id'), label: form.shown('get_department_id') });
    if (store) await head.change({ get_department_id: store.id }, { get_department_name: store.label });
  },

  doChooseBillSetDate: () => head.chooseDay('bill_setdate'),
  chooseCategory: () => head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),
});
