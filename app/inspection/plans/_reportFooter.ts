// The footer that ends a visit with a report, and with the task that the report may leave to the store. The page holds `<div
// class="foot-bar report-footer dn">` with its buttons, and its style sheet imports `_reportFooter.css`.
import { $, onVekOpClick, Vek, VekApiUI } from 'core';
import { nextYear, save, text } from 'kit';
import markup from './_reportFooter.html';
import type { ReportSummary } from './_visit';

/** The visit at the moment when it is stored. */
export interface Visit {
  report_id: string;
  /** The times of the inspector's arrival and departure; empty until she has clocked them. */
  in_date: string;
  out_date: string;
  total_score: number;
  score: number;
  /** Shows the first item that isn't checked; undefined when all items are. */
  showUnchecked?: () => unknown;
  /** Shows the first item that only the phone has; undefined when the server has all of them. */
  showUnsaved?: () => unknown;
  /** True when an item didn't pass. */
  hasFailures: boolean;
}

interface ReportFooter {
  /** Shows the choice of a task for the store, or hides it when there is nothing to mend. */
  offerTask(isPossible: boolean): void;
  /**
   * Stores the report, with the state "0" as a draft, and closes the page. If something is missing, the inspector is told or
   * asked first.
   */
  store(visit: Visit, state?: '0' | '1'): Promise<void>;
  /**
   * Call this whenever the visit was read anew. If it is already the next one, a report that got no answer was made: the page then
   * closes, and the answer is true.
   */
  wasStored(report?: ReportSummary): boolean;
}

const unchosen = '选择时间';
const done = '生成报告成功';
const tellPages = () => VekApiUI.sendEvent('onCreateCheckReport', {});

function questionOf({ in_date, out_date, showUnchecked }: Visit, isDraft: boolean) {
  if (isDraft) return { msg: showUnchecked ? '本次巡店检查未完成，确定暂存为草稿？' : '确定暂存为草稿？' };
  const hasSigned = in_date && out_date;
  return hasSigned
    ? { msg: '是否确定提交报告', sureText: '提交' }
    : { msg: '存在到店或离店未打卡，是否确定提交？', sureText: '继续提交' };
}

/**
 * If no answer to a report comes, `reload` shows whether the visit still goes on. A page with `onPull` needs no `reload`, because
 * it loads anew by itself.
 */
export function createReportFooter(reload?: () => unknown): ReportFooter {
  const footer = $('.report-footer');
  footer.find('.report-counts').after(markup);
  if (!footer.find('.task-line').length) footer.prepend(markup);
  const lines = footer.find('.task-line');
  const [no, yes] = lines.find('.vek-op').toArray();
  let deadline = '';
  /** The report that was sent without an answer. */
  let unsure = '';
  let isLeaving = false;

  function setDeadline(day: string): void {
    deadline = day;
    lines.find('b').text(day || unchosen);
  }

  function choose(option: HTMLElement): void {
    onVekOpClick(option);
    if (option === no) setDeadline('');
  }

  lines.on('click', '.vek-op', ({ currentTarget }) => choose(currentTarget));
  lines.filter('.deadline').on('click', async () => {
    if ($(no).hasClass('checked')) return void VekApiUI.showToast('无需选择整改时间');
    const choice = await VekApiUI.showDateChoose({ type: 'date', endyear: nextYear(), ...(deadline && { date: deadline }) });
    if (choice && $(yes).hasClass('checked')) setDeadline(choice.date);
  });

  return {
    offerTask(isPossible) {
      lines.toggleClass('dn', !isPossible);
      if (!isPossible) choose(no);
    },

    async store(visit, state) {
      const isDraft = state === '0';
      const hasTask = $(yes).hasClass('checked');
      if (!isDraft && visit.showUnchecked) {
        void VekApiUI.showToast('存在未检查项，不允许生成报告');
        return void visit.showUnchecked();
      }
      if (!isDraft && visit.showUnsaved) {
        void VekApiUI.showToast('有评分还没有保存，请稍后再试');
        return void visit.showUnsaved();
      }
      const fault =
        (hasTask && !visit.hasFailures && '不存在待整改项，不能选择推送整改任务') ||
        (hasTask && !deadline && '请选择整改完成时间');
      if (fault) return void VekApiUI.showToast(fault);
      const { report_id } = visit;
      // Rounds away the errors of binary fractions.
      const [total_score, score] = [visit.total_score, visit.score].map((sum) => Vek.getFloatValue(sum));
      const task = { is_rech: hasTask ? '1' : '0', rech_finish_date: deadline };
      await save({
        service: 'MiraBrelService.checkDepot.CreateReportService',
        params: { report_id, ...task, total_score, score, ...(state && { state }) },
        confirm: { showHead: true, ...questionOf(visit, isDraft) },
        done: visit.showUnsaved ? '有评分还没有保存' : done,
        failed: '生成报告失败',
        close() {
          tellPages();
          return true;
        },
        unsure(words) {
          // A draft leaves the visit open.
          if (!isDraft) unsure = report_id;
          void VekApiUI.showToast(`${words}，请核对巡店记录`);
          reload?.();
        },
        repeatable: true,
      });
    },

    wasStored(report) {
      if (!unsure || !report || text(report, 'report_id') === unsure) return false;
      // Two readings may be under way.
      if (isLeaving) return true;
      isLeaving = true;
      void VekApiUI.showToast(done);
      tellPages();
      VekApiUI.answer(true);
      device.windows.close();
      return true;
    },
  };
}
