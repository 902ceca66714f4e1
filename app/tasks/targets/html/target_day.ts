/*
 * Lists the targets of the logged-in clerk page by page, each day with its target, sales and gap,
 * and opens the details of a tapped day. Without a user id it shows a toast and asks nothing.
 */
import { Dates, definePage, getNumberString, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, number, text } from 'kit';
import { depot_id } from '../_store';

const { USERID: user_id } = VekApi.getLoginUser();
const yuan = (row: ServerRecord, name: string) => getNumberString(number(row, name), '元');

/** The clerk's own targets, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!user_id) return void VekApiUI.showToast('获取导购编号失败', 3000);
    list({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_ClerkTagList',
      pageSize: 10,
      // The list counts pages from 1 but this service from 0, so page 1 is sent as pageindex 0.
      query: ({ page: shown, size }) => ({
        pageindex: shown - 1,
        pagesize: size,
        user_id,
        department_id: depot_id,
        clerk_id: user_id,
        data_type: 0,
      }),
      // IS_COMPLETE is a percentage, so exactly 100 already counts as done.
      fields: (row) => ({
        day: Dates.format(Dates.getDate(text(row, 'TAG_DATE'))!, 'M月d日'),
        isDone: number(row, 'IS_COMPLETE') >= 100,
        target: yuan(row, 'TAG_SUM'),
        sold: yuan(row, 'SALE_SUM'),
        gap: yuan(row, 'DIF_SUM'),
      }),
    });
  },

  toSalesDay(row: ServerRecord) {
    VekApiUI.openWindow('base', 'sales_day', { title: '日指标明细', content: 'html/sales_day', date: text(row, 'TAG_DATE') });
  },
});
