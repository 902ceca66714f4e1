import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, type Media, mediaGrid, oneOrMany, record, recordOf, richText, text, today, worded } from 'kit';
import { cardService, stateClasses } from '../../_cards';

const { params } = device.page;
const [task_id, state_code, date] = ['task_id', 'state_code', 'date'].map((name) => text(params, name));

/** A notification doesn't say whether the card's time is over, so the card's last day decides. */
const isOver = () => text(params, 'p_state') === '任务已结束' || (dayOf(date.split('~')[1]) || today()) < today();
/** A notification doesn't say either whether the user has answered the card. But if she has, the server sends her reports. */
const reportsOf = (detail: ServerRecord) => oneOrMany(Vek.getVal(detail, 'report', '1'));

/** The server sends a file as a record, or a photo as its path alone. */
const mediaOfReport = (report: ServerRecord): Media[] =>
  [Vek.getVal(report, 'list', '1') ?? []].flat().flatMap((item: unknown) => {
    const path = typeof item === 'string' ? item : text(item, 'url');
    return path ? { path, isVideo: text(item, 'type') === '1' } : [];
  });

/** One card, with what the user has answered. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: worded(cardService('task/detail'), '详情查询失败'),
      query: { finishState: state_code, taskId: task_id },
      fields: page.describe,
      loaded: page.drawReports,
    });
  },

  describe(detail: ServerRecord): ServerRecord {
    const task = recordOf(Vek.getVal(detail, 'task', '1')) ?? {};
    return {
      ...task,
      date,
      stateClass: (!reportsOf(detail).length && stateClasses[state_code]) || stateClasses[2],
      requirements: richText(text(task, 'taskRequirements'), 'uri'),
    };
  },

  drawReports(detail: ServerRecord) {
    const reports = isOver() ? [] : reportsOf(detail);
    $('.foot-bar').toggleClass('dn', isOver() || state_code === '2' || reports.length > 0);
    draw('.reports', 'report', reports, (report) => ({
      resultDate: dayOf(text(report, 'resultDate')) || text(report, 'resultDate'),
      media: mediaGrid(mediaOfReport(report)),
    }));
  },

  openReport: () =>
    VekApiUI.openWindow('base', 'card_add', {
      title: '执行任务',
      content: 'html/task/task_card_add',
      rightBtnText: '提交',
      task_id,
    }),
});
