/*
 * Replaces the submission's `saveCashierRecord` with one that stores a record for the store and
 * today's date.
 */
import { changePage, Dates, VekApi, VekApiUI } from 'core';
import { depot_id } from '../_sale';
import type { submission } from './_submission';

/** In these editions the stores close their day with each sale. */
changePage<typeof submission>({
  async saveCashierRecord() {
    const record = { department_id: depot_id, date: Dates.format(new Date(), 'yyyy-MM-dd'), is_check_state: '0' };
    // Only success ends the loop. Each retry waits for the clerk and sends the same record, even
    // after midnight.
    for (;;) {
      const { success, msg } = await VekApi.invoke('keloBrelService.cashierRecord.SaveCashierRecordService', record);
      if (success) return;
      await VekApiUI.alertPop({ msg: `收银成功，扎帐失败:【${msg}】`, sureText: '重试扎帐' });
    }
  },
});
