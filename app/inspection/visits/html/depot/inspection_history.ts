import { $, Dates, definePage, html, type Markup, type ServerRecord, toChineseNum, Vek, VekApiUI } from 'core';
import { list, type List, rowsOf, save, text } from 'kit';
import { pathsIn } from '../../../shared/paths';
import { depot_id, depot_info, isGood, isUnderWay, openGroups, reloadStores, services, user_id } from '../../_visit';

const { preWin } = device.page.params;
/** Whether a visit is shown: only the inspector's own visits that have evaluations are. */
const isShown = (visit: ServerRecord) =>
  ['', String(user_id)].includes(text(visit, 'user_id')) && rowsOf(Vek.getVal(visit, 'evaluateList', '1')).length > 0;

let visits: List<ServerRecord>;

function allowStart(isAllowed: boolean): void {
  $('.start').prop('disabled', !isAllowed).toggleClass('disabled', !isAllowed);
}

/** Once a visit has ended, the windows for its evaluations are of no use. */
function closeVisit(): void {
  for (const name of ['inspection_commit', 'inspection_detail', 'inspection_template']) device.windows.close(name);
}

function evaluationRow(evaluation: ServerRecord): Markup {
  const of = (name: string) => text(evaluation, name);
  const photos = pathsIn(evaluation, 'picPath').split(',');
  const picture = html`<div class="row-pic"><img isload="0" loadsrc="${photos[0]}" img_type="style" alt=""></div>`;
  const media = [photos.length > 1 && `${photos.length}张图片`, pathsIn(evaluation, 'videoPath') && '视频'].filter(Boolean);
  return html`<div class="row top" tap="openEvaluation" evaluate_id="${text(evaluation, 'evaluate_id', 'id')}">
    ${photos[0] && picture}
    <div class="row-main">
      <div class="row-title"><b>${of('name')}</b>${isGood(of('score')) && html`<i class="tag success">良好</i>`}</div>
      <div class="row-line wrap">${of('content')}</div>
      ${media.length > 0 && html`<div class="row-line">${media.map((one) => html`<span>${one}</span>`)}</div>`}
    </div>
    <div class="row-side"><b class="figure">${of('score')}分</b></div>
  </div>`;
}

/** The inspector's earlier visits to a store, with what she found. Here the next one begins. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.depot-name').text(text(depot_info, 'department_name'));
    allowStart(!isUnderWay(depot_info));
    closeVisit();
    visits = list({
      service: `${services}.VqQueryCkDepotLogService`,
      query: ({ page: pageindex, size: pagesize }) => ({ depot_id, user_id, pageindex, pagesize }),
      rows: ({ data }) => rowsOf(data).filter(isShown),
      fields(visit) {
        const date = Dates.getDate(text(visit, 'end_date'));
        return {
          DAY: date && Dates.format(date, 'dd'),
          MONTH: date && `${toChineseNum(date.getMonth() + 1, true)}月`,
          ITEMS: html`${rowsOf(Vek.getVal(visit, 'evaluateList', '1')).map(evaluationRow)}`,
        };
      },
    });
    VekApiUI.addEventCallback('show_inspection_history', (store?: ServerRecord) => {
      closeVisit();
      if (preWin === 'depot_inspect') {
        allowStart(true);
        visits.reload();
      }
      if (store) allowStart(!isUnderWay(store));
    });
  },

  async startInspect() {
    const started = await save({
      service: `${services}.VqStartCkDepotService`,
      params: { user_id, depot_id },
      failed: '标记巡店开始状态失败',
      // The list of stores shows whether the visit has begun, and the inspector can go on from there.
      unsure(words) {
        void VekApiUI.showToast(words);
        reloadStores();
        device.windows.close();
      },
      repeatable: true,
    });
    if (!started) return;
    allowStart(false);
    reloadStores();
    openGroups(depot_info);
  },

  openEvaluation(_visit: ServerRecord, row: HTMLElement) {
    const evaluate_id = $(row).attr('evaluate_id');
    const params = { title: '巡店详情', content: 'html/depot/inspection_history_detail', evaluate_id, depot_info };
    VekApiUI.openWindow('base', 'inspection_history_detail', params);
  },
});
