/*
 * Shows a member's care over a period that the header names and lets the clerk change. A new
 * period is kept, shown in the header and followed by a reload.
 */
import { definePage, GetDateStr, VekApiUI } from 'core';
import { Header, type List } from 'kit';
import { choosePeriod, startPeriod } from '../../../../shared/periods';
import { listCareRecords } from '../../_records';

const { vip_id, hHeight } = device.page.params;

let period = '';
let records: List<any>;

/** How a member was looked after, by any clerk and in any way. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    period = startPeriod();
    Header.showChoice(period);
    records = listCareRecords('.list', String(vip_id));
  },

  async onRightBtnClick() {
    const yesterday = GetDateStr(-1);
    const chosen = await choosePeriod(period, Number(hHeight) || 0, yesterday, yesterday);
    // Without a choice the period, the header and the list stay as they are.
    if (!chosen) return;
    period = chosen;
    Header.showChoice(period);
    records.reload();
  },
});
