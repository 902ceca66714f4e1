/*
 * Shows a sent report for reading, and shares it on the day it was written. The figures, clerks
 * and goods are asked for by the report's id through `showReport`; the brands and the visitor
 * numbers are loaded here, by id, store and day. The form is locked once the visitor numbers have
 * loaded.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { flag, form, list, record, recordOf, today, worded } from 'kit';
import { rivalFields, shareReport, showReport } from '../../_report';

const { params } = device.page;
const sid = String(params.sid ?? '');
const date = String(params.date || today());
const comments = 'com.kelo.service.comment';
const details = 'keloBrelService.service.report';

/** A daily report that a store has sent. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const ofReport = { rpt_id: sid };
    showReport({
      storeId: String(params.depot_id || VekApi.getLoginUser().DEPARTID),
      date,
      day: [`${details}.QueryReportDayDetailService`, ofReport],
      clerks: [`${details}.QueryReportClerkSaleListService`, ofReport],
      styles: [`${details}.QueryDepReportSalesClothingService`, ofReport],
      isSent: true,
    });
    $('.store').text(String(params.depot_name ?? ''));

    const query = { ...ofReport, department_id: params.depot_id, date };
    list({
      service: worded(`${comments}.ShowBrandSalesService`, '获取数据失败'),
      at: '.rivals',
      row: 'rival',
      query,
      // The writing page sets the same flag on its rows after sending.
      fields: (rival) => ({ ...rivalFields(rival), isSent: 1 }),
    });
    record({
      async service(asked) {
        const result = await worded(`${comments}.QueryVisitorsFlowrateService`, '获取数据失败')(asked);
        // Without a record both numbers become 0, so the template still has values to show.
        return { ...result, data: recordOf(result.data) ?? { jd_nums: 0, sc_nums: 0 } };
      },
      at: '.traffic',
      row: 'traffic',
      query,
      loaded: form.lock,
    });
  },

  /** The header has this button only while the report is not shared. */
  onRightBtnClick() {
    // `canShare` was settled when the page opened. The date is compared again because the page may
    // stay open past midnight.
    if (!flag(params, 'canShare') || date !== today()) return void VekApiUI.showToast('日报只能在提交当天分享');
    if (sid) void shareReport(sid);
  },
});
