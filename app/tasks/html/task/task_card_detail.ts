import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, type Media, mediaGrid, oneOrMany, record, recordOf, richText, text, worded } from 'kit';
import { cardService, stateClasses } from '../../_cards';

const { params } = device.page;
const [task_id, state_code] = [text(params, 'task_id'), text(params, 'state_code')];

const isOver = text(params, 'p_state') === '任务已结束';
const isReported = !isOver && state_code === '2';

/** A file is a record, or the bare path of a photo. */
const mediaOfReport = (report: ServerRecord): Media[] =>
  [Vek.getVal(report, 'list', '1') ?? []].flat().flatMap((item: unknown) => {
    const path = typeof item === 'string' ? item : text(item, 'url');
    return path ? { path, isVideo: text(item, 'type') === '1' } : [];
  });

/** One card, with what the user has answered. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.foot-bar').toggleClass('dn', isOver || isReported);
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
      date: text(params, 'date'),
      stateClass: stateClasses[state_code] ?? stateClasses[2],
      requirements: richText(text(task, 'taskRequirements'), 'uri'),
      isReported,
    };
  },

  drawReports(detail: ServerRecord) {
    if (!isReported) return;
    draw('.reports', 'report', oneOrMany(Vek.getVal(detail, 'report', '1')), (report) => ({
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
