/*
 * Breaks one withdrawal down into its bills. The head shows the params that the opening page has
 * passed, and only the lines are loaded, with returns nested under their sale made into rows.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, list, rowsOf, worded } from 'kit';
import { addBillRow, billFields, openBill, withReturns } from '../../../_bills';

const { withdraw_id, drp_role_code, withdraw_fsums } = device.page.params;

/** The bills whose commissions were paid out by a withdrawal. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    addBillRow();
    draw('.head', 'head', { drp_role_code, withdraw_fsums });
    list({
      service: worded('MiraBrelService.drp.background.withdraw.QueryWithdrawSubService', '获取申请记录详情失败'),
      query: { withdraw_id },
      rows: ({ data }) => withReturns(rowsOf(data), 'SUB_WITHDRAW_LIST'),
      fields(line) {
        // A line with a rank shows '0' where billFields leaves a sum empty; other lines keep its
        // result.
        const fields = billFields(line, 'WITHDRAW_FSUMS_SUB');
        return line.rank ? { ...fields, BILL_FSUMS: fields.BILL_FSUMS || '0', earned: fields.earned || '0' } : fields;
      },
    });
  },

  onBillDetailClick: (line: ServerRecord) => openBill(line, drp_role_code),
});
