/*
 * Swaps the paging, the record list and the reward step of the page in './index' for its own.
 * `listRecords` must run first: it sets the period, puts a button with it above the list and keeps
 * the list, which `onPeriod` later reloads.
 */
import { $, changePage, definePage, html, type ServerRecord } from 'core';
import type { List } from 'kit';
import { choosePeriod, startPeriod } from '../../../../shared/periods';
import { listCareRecords } from '../../../records/_records';
import type { page } from './index';

const { vip_id, hHeight } = device.page.params;

let period = '';
let records: List<ServerRecord>;

/** This edition lists contacts of all kinds, with their remarks, for a period. Clerks earn no gold with them. */
changePage<typeof page>({
  taskPaging: () => ({ pageIndex: 1, pageSize: 1000 }),

  listRecords({ depot_id, clerk_id }) {
    period = startPeriod();
    $('#records')
      .prev()
      .append(
        html`<button type="button" class="btn plain small" tap="onPeriod"><span>${period}</span><i class="icon-down"></i></button>`,
      );
    return (records = listCareRecords('#records', String(vip_id), { depot_id, clerk_id }));
  },

  // Left empty on purpose of this edition's rule: whatever calls it gets no reward step.
  claimReward() {},
});

definePage({
  async onPeriod(_record: unknown, button: HTMLElement) {
    // The second argument is the button's lower edge plus `hHeight`. With '44' and an edge at 120
    // it is 164; without a number in `hHeight` it is 120, not NaN.
    const chosen = await choosePeriod(period, (Number(hHeight) || 0) + button.getBoundingClientRect().bottom);
    if (!chosen) return;
    period = chosen;
    $(button).children('span').text(period);
    records.reload();
  },
});
