/*
 * Builds the paged list of a member's care records inside the page that hosts it. The markup and
 * the remark handler are put into that page first; then the list queries the service, and describe
 * turns each record into the fields of its row. The event RefreshVipConcernRemark reloads the
 * list.
 */
import { $, Dates, definePage, html, type Markup, type ServerRecord, Vek, VekApi } from 'core';
import { list, type List, text } from 'kit';
import { onAddWhRemark, remarkLines } from '../../shared/remarks';
import { wayIcon, wayName } from '../_ways';
import markup from './_records.html';

/** Day and time below each other, the year in two digits. */
function timeLines(time: string): Markup {
  const date = Dates.getDate(time);
  // For 2031-03-05 14:07 this gives 31-03-05 above 14:07. A time that can't be read gives empty
  // markup.
  return date ? html`${Dates.format(date, 'yyyy-MM-dd').slice(2)}<br>${Dates.format(date, 'HH:mm')}` : html``;
}

function describe(record: ServerRecord): ServerRecord {
  const way = text(record, 'WH_TYPE');
  return {
    time: timeLines(text(record, 'WH_TIME')),
    way: wayName(way),
    icon: wayIcon(way),
    remarks: remarkLines(Vek.getVal(record, 'subList', '1')),
    isOwn: text(record, 'user_id') === String(VekApi.getLoginUser().USERID),
  };
}

/** Lists how a member was looked after in the page's period. Clerks add remarks to their own records. */
export function listCareRecords(at: string, vip_id: string, scope: ServerRecord = {}): List<ServerRecord> {
  $(document.body).append(markup);
  definePage({ onAddWhRemark });
  const records = list({
    at,
    row: 'care-record',
    service: 'mira-service-mobile/api/mobile/vip/sub/task',
    pageSize: 15,
    // The scope can replace depot_id, which stands before it, but not the member or the paging,
    // which stand after it. A missing start or end leaves its bound out.
    query: ({ page: pageIndex, size: pageSize, dates: { start, end } }) => ({
      depot_id: VekApi.getLoginUser().DEPARTID,
      ...scope,
      vip_id,
      vipId: vip_id,
      pageIndex,
      pageSize,
      ...(start && { begDate: `${start} 00:00:00` }),
      ...(end && { endDate: `${end} 23:59:59` }),
      type: -2,
    }),
    fields: describe,
  });
  VekApi.on('RefreshVipConcernRemark', records.reload);
  return records;
}
