/** What the viewer asks for, and shows, of a kind of bills. A new kind is one more entry. */
export interface BillKind {
  /** The code of the service that reads the head. */
  head: string;
  /** The code of the service that reads the lines, if this kind has its own, and the range of lines that is asked for. */
  lines?: { code: string; part: Record<string, number> };
  /** The fields of the head that are shown, with their labels. Empty fields are left out. */
  facts: Record<string, string>;
}

const common = {
  BILL_ID: '单号',
  BILL_SETDATE: '日期',
  SET_DEPARTMENT_NAME: '发货方',
  GET_DEPARTMENT_NAME: '收货方',
};
const sums = { BILL_NUM: '数量', BILL_SSUM: '金额' };
const makers = { BILL_CREATE_NAME: '制单人', BILL_SUBMIT_DATE: '提交日期' };
const request = { ...common, BILL_SELLTYPE: '单据类型', BILL_STYLE_SORT: '货品分类', ...sums, BILL_REMARK: '备注', ...makers };
const consignee = { BILL_CNEE: '收货人', BILL_CNEE_TEL: '联系电话', BILL_CNEE_ADDR: '收货地址', LOGITICS_BILL: '物流单号' };
const transfer = { ...common, BILL_STYLE_SORT: '货品分类', ...sums, BILL_REMARK: '备注', ...consignee, ...makers };
const received = {
  ...common,
  ...sums,
  BILL_GET_NUM: '实收数量',
  BILL_SELLREMARK: '发货备注',
  BILL_GET_REMARK: '收货备注',
  BILL_GET_DATE: '收货日期',
};

const all = { pageIndex: 1, pageSize: 1_000_000, start: 0, end: 1_000_000 };

export const notice: BillKind = { head: 'B6KJ', facts: { ...common, FULL_ORDER_ID: '订单号', ...sums, BILL_REMARK: '备注' } };

export const kinds: Record<string, BillKind> = {
  allocation_send: { head: 'BCOQ', lines: { code: 'BCW9', part: all }, facts: transfer },
  allocation_notify: notice,
  allocation_direct: { head: 'B846', facts: transfer },
  receive_history_detail: { head: 'BCP0', lines: { code: 'BCUW', part: all }, facts: received },
  receive_order_fh: { head: 'BC9G', facts: received },
  receive_order_ph: { head: 'B6KZ', facts: received },
  replenishment_order: { head: 'B6UR', facts: request },
  return_order: { head: 'B6KN', facts: request },
  return_order_sq: { head: 'B6KF', facts: request },
};
