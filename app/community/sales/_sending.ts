// A store has one daily report a day, whoever of its managers sends it.
import type { RequestResult, ServerRecord } from 'core';
import { type LookUp, recordOf, request, rowsOf, text, today } from 'kit';

const comments = 'com.kelo.service.comment';

/** What a store has sent today: the server tells of no other day. */
export const sentToday = (depot_id?: string) => request(`${comments}.JudgeDailyService`, { depot_id });

/** A colleague may have sent hers since this one was begun. */
export async function sendReport(report: ServerRecord): Promise<RequestResult> {
  if (report.date_str === today()) {
    const { success, msg, data } = await sentToday(report.depot_id);
    if (!success) return { success, msg: msg || '查询失败', data };
    if (rowsOf(data).length) return { success: false, msg: '今日日报已经发送过了', data };
  }
  return request('com.kelo.app.service.comment.VQ_Depotday_RptAddService', report);
}

/** Finds out whether this report has arrived, and not a colleague's with another summary. */
export const lookUpReport = ({ depot_id, date_str: date, mark }: ServerRecord): LookUp => ({
  async service() {
    const sent = await sentToday(depot_id);
    const rpt_id = text(rowsOf(sent)[0], 'id');
    if (!rpt_id) return sent;
    const told = await request(`${comments}.QueryVisitorsFlowrateService`, { rpt_id, department_id: depot_id, date });
    return { ...told, data: { ...recordOf(told.data), sequence: rpt_id } };
  },
  found({ data }) {
    if (date !== today()) return undefined;
    const sent = recordOf(data);
    return Boolean(sent) && text(sent, 'rmark') === mark && sent;
  },
});
