/*
 * Shows a single evaluation, found by the `evaluate_id` from the page's parameters. `ready` draws
 * the store from those parameters at once and hands `load` to `record`; the evaluation that `load`
 * returns then passes through `fields` to the template, and `loaded` sets the photo grid's
 * columns.
 */
import { $, definePage, html, type RequestResult, Vek, VekApiUI } from 'core';
import { dayOf, mediaGrid, mediaOf, number, record, recordOf, request, text } from 'kit';
import { pathsIn } from '../../../shared/paths';
import { depot_info, isGood, services, showStore } from '../../_visit';

const { evaluate_id } = device.page.params;

/** The number of columns for the photos. Where possible, no photo stands alone in the last line. */
const columnsFor = (count: number) => (count === 1 ? 'col1' : count % 3 && count % 2 === 0 ? 'col2' : 'col3');

/** One evaluation that an inspector made during a visit. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showStore(depot_info);
    record({
      service: page.load,
      empty: '暂无数据',
      fields(evaluation) {
        const [photos, videos] = [pathsIn(evaluation, 'picPath'), pathsIn(evaluation, 'videoPath')];
        return {
          day: dayOf(text(evaluation, 'ckDePotDate')),
          score: number(evaluation, 'score'),
          mark: isGood(text(evaluation, 'score')) && html`<i class="tag success">良好</i>`,
          photos: mediaGrid(mediaOf(photos)),
          videos: mediaGrid(mediaOf('', videos)),
          hasMedia: photos || videos,
        };
      },
      loaded() {
        const grid = $('.pictures > .photoes');
        // Counts the photos that were drawn: 4 give col2 (4 % 3 = 1, and 4 is even), while 5 and 6
        // keep col3.
        grid.removeClass('col3').addClass(columnsFor(grid.children('.photo').length));
      },
    });
  },

  async load(): Promise<RequestResult> {
    const depot_id = text(depot_info, 'department_id');
    const result = await request(`${services}.VqQueryCkDepotEvaluateInfoService`, { evaluate_id, depot_id });
    if (!result.success) return { ...result, msg: result.msg || '获取巡店记录详情信息失败' };
    const reply = recordOf(result.data);
    // The server's record of the store replaces the one drawn in `ready`, which stays if the reply
    // has none.
    showStore(recordOf(Vek.getVal(reply, 'depotInfo', '1')) ?? depot_info);
    const evaluation = recordOf(Vek.getVal(reply, 'evaluateInfo', '1'));
    // The date stands beside the evaluation in the reply, so it is copied in: `fields` sees
    // nothing but the evaluation.
    return { ...result, data: evaluation && { ...evaluation, ckDePotDate: text(reply, 'ckDePotDate') } };
  },
});
