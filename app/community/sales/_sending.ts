// A store sends one daily report a day, whichever manager writes it.
import type { RequestResult, ServerRecord } from 'core';
import { request, rowsOf, today } from 'kit';

/** The report that the store has sent today. The server can't tell this for other days. */
export const sentToday = (depot_id?: string) => request('com.kelo.service.comment.JudgeDailyService', { depot_id });

/** Another manager may have sent a report since this one was begun. */
export async function sendReport(report: ServerRecord): Promise<RequestResult> {
  if (report.date_str === today()) {
    const { success, msg, data } = await sentToday(report.depot_id);
    if (!success) return { success, msg: msg || '查询失败', data };
    if (rowsOf(data).length) return { success: false, msg: '今日日报已经发送过了', data };
  }
  return request('com.kelo.app.service.comment.VQ_Depotday_RptAddService', report);
}
