import { $, getClerkID, getCommonNumber, html, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type Loaded, request, text } from 'kit';
import { figureTable } from '../shared/figureTable';
import { periodOf } from './_asking';
import markup from './_coupons.html';

$(document.body).append(markup);

const count = (value: string) => getCommonNumber(value);
const rate = (value: string) => getCommonNumber(value, '%');
const amount = (value: string) => getCommonNumber(value, '', 2, 0, 1, '1');

/** The columns in the order of the codes that the server sorts by. The first code is 1. */
const columns = [
  ['发送总量', 'issue_count', count],
  ['使用数量', 'used_count', count],
  ['使用率', 'user_rate', rate],
  ['消费单数', 'sale_bill', count],
  ['消费金额', 'sale_sum', amount],
  ['平均折扣', 'discount_rate', rate],
] as const;

interface CouponUse {
  service: string;
  /** The head of the first column. */
  head: string;
  /** The parameters besides those that both lists send. */
  query(choices: { tab: string }): ServerRecord;
  title(row: ServerRecord): string;
  note(row: ServerRecord): string;
  loaded?(loaded: Loaded<ServerRecord>): void;
}

export const title = '权益券使用分析';

/** The period that a page of this analysis hands on to the next. */
export const chosenPeriod = () => ({
  dateType: VekApiUI._d_chooseDateType,
  begDate: VekApiUI._d_begdate,
  endDate: VekApiUI._d_enddate,
});

/** Lists how coupons were sent and used, and what they have sold. A tap on a row runs `toCouponTypeAnnalysis`. */
export function showCouponUse({ service, head, query, title, note, loaded }: CouponUse): void {
  VekApiUI.initLayout();
  // A head has two words. They stand below each other where there is no room side by side.
  const heads = columns.map(([name], at) => ({
    name: html`${name.slice(0, 2)}<wbr>${name.slice(2)}`,
    code: String(at + 1),
  }));
  $('.coupons').html(figureTable({ names: [head], columns: heads, order: { by: '1', raises: {} } }));
  list({
    service: async (params): Promise<RequestResult> =>
      getClerkID() ? request(service, params) : { success: false, msg: '获取导购编号失败', data: '' },
    at: '.table-body',
    row: 'use',
    pageSize: 15,
    query: ({ page: pageIndex, size: pageSize, search, dates, sort, tab }) => ({
      user_id: VekApi.getLoginUser().USERID,
      ...periodOf(dates),
      pageIndex,
      pageSize,
      order_column: sort.by,
      order_type: sort.raise,
      check_name: search.trim(),
      ...query({ tab }),
    }),
    fields: (row) => ({
      title: title(row),
      note: note(row),
      figures: html`${columns.map(([, field, write]) => {
        const value = write(text(row, field));
        return html`<div>${Number(value) === 0 ? '-' : value}</div>`;
      })}`,
    }),
    loaded(page) {
      if (page.page === 1) $('.table-main-con').scrollLeft(0);
      loaded?.(page);
    },
  });
}
