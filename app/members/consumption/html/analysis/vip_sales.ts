import { $, Brel, definePage, html, isStoreUser, type ServerRecord, Vek, VekApiUI } from 'core';
import { failureBlock, record, recordOf, text } from 'kit';
import { drawRing } from '../../../detail/_chartKinds';
import { drawCardTypes, slicesOf } from '../../../shared/cardTypes';
import { ask, askAll, periodOf } from '../../_asking';
import { comparison, drawFigures, percent, rounded, scaled } from '../../_figures';
import { join, listOf, views } from '../../_views';

/** With more slices than this, there is no room for their labels. */
const mostLabels = 10;

/** What members bought in a period, who came back and who was lost. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('[tap="chooseStores"]').toggleClass('dn', isStoreUser());
    page.refresh();
    // A tap on a tab that is chosen already loads its figures anew. The tab for other days ("4") asks for the days again instead,
    // and they count only if they have changed.
    Brel.on('CommonTabClick', (val, isNew, tab) => {
      if (isNew || val === '4') return;
      if (tab.closest('.common-date-types').length) page.refresh();
      else page.showView();
    });
  },

  refresh() {
    page.showJoined();
    page.showView();
  },

  async chooseStores() {
    if (!(await Brel.chooseDepotV2({ ...VekApiUI._d_depot_filter, single: '0' }))) return;
    const isNarrowed = Object.values(VekApiUI._d_depot_filter ?? {}).some(Boolean);
    $('[tap="chooseStores"]').toggleClass('primary', isNarrowed).toggleClass('soft', !isNarrowed);
    page.refresh();
  },

  showJoined() {
    record({
      service: (params) => ask('QueryNewVipAnalysisService', params),
      at: '.joined',
      row: 'joined',
      query: ({ dates }) => periodOf(dates),
      fields: (reply) => ({
        new_vip: scaled(reply, 'new_vip'),
        figures: drawFigures(
          [
            ['会员总数', 'all_vip', rounded],
            ['增长率', 'grow_rate', percent],
            ['较全国均值', 'compare_rate', comparison],
          ],
          reply,
        ),
      }),
    });
  },

  showView() {
    let view = '';
    let asked: ServerRecord = {};
    record({
      async service(params) {
        const { summary, cardTypes } = views[view]!;
        const { failed, data } = await askAll([summary, cardTypes], params);
        return failed ?? { success: true, msg: '', data: join(data[0], data[1]) };
      },
      at: '.view',
      row: 'view',
      query({ tab, dates }) {
        view = tab;
        return (asked = { ...periodOf(dates), date_type: dates.type });
      },
      fields: (reply) => ({ figures: drawFigures(views[view]!.figures, reply) }),
      loaded(reply) {
        const list = listOf(view, reply);
        page.drawPie(slicesOf(list.rows, 'viptype_data'));
        drawCardTypes('.card-list', list);
        if (view === '1') page.drawRemark($('.remark'), reply);
        if (view === '2') void page.addRebuys($('.view'), asked);
      },
    });
  },

  drawRemark(at: JQuery, reply: ServerRecord) {
    const [people, amount] = [scaled(reply, 'other_people'), scaled(reply, 'other_data')];
    at.html(html`（备注：非本店会员：${people}人，消费金额：${amount}元）`);
  },

  /** Adds the figures that take the server longer than the rest. */
  async addRebuys(place: JQuery, asked: ServerRecord) {
    // Another view may be drawn while the server answers, so the elements of this one are looked up first.
    const [remark, figure] = [place.find('.remark'), place.find('[field="compare_rate"]')];
    const add = async () => {
      figure.text('-');
      remark.empty().addClass('load-more loading');
      const { failed, data } = await askAll(['QueryVipRebuyOtherService', 'QueryVipRebuyNationService'], asked);
      remark.removeClass('load-more loading');
      if (failed) return void failureBlock('load-more', failed, add).appendTo(remark);
      page.drawRemark(remark, recordOf(data[0]) ?? {});
      figure.html(comparison(recordOf(data[1]) ?? {}, 'nation_zb'));
    };
    await add();
  },

  drawPie(slices: ReturnType<typeof slicesOf>) {
    const hasLabels = slices.length <= mostLabels;
    const formatter = ({ percent }: { percent: number }) => `${Vek.getFloatValue(percent, 1)}%`;
    drawRing('vipPieChart', $('.pie'), slices, {
      // The list below says what the colours mean.
      legend: { show: false },
      series: {
        name: '',
        radius: [30, '80%'],
        silent: true,
        label: { show: hasLabels, formatter },
        labelLine: { show: hasLabels, length: 8, length2: 8, lineStyle: { color: '#d3d3d3' } },
      },
    });
  },

  /** Shows the members behind a row. Behind the last row are the members of all card types. */
  onCommonListItemClick(row: ServerRecord) {
    const query_type = text(row, 'query_type');
    VekApiUI.openWindow('base', 'analysisVipList', {
      title: views[query_type]!.members,
      content: 'html/analysis/vip_list',
      query_type,
      card_type_id: text(row, 'viptype_id') || undefined,
      depot_filter: isStoreUser() ? undefined : VekApiUI._d_depot_filter,
      beg_date: VekApiUI._d_begdate,
      end_date: VekApiUI._d_enddate,
      date_type: VekApiUI._d_chooseDateType,
    });
  },
});
