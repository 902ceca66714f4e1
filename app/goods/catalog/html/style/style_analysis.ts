/*
 * Choosing a period redraws three parts: the counts, the list of styles and the curve. Choosing a
 * sort order reloads the styles alone. `timetype` and `sorttype` hold the two choices, and the
 * queries take their values from them. Curves are kept per period until a new day clears them.
 */
import { $, Dates, definePage, Lang, type ServerRecord, VekApi, VekApiUI } from 'core';
import { failureBlock, figure, list, number, onNewDay, request, rowsOf, text } from 'kit';

const dress = 'com.kelo.app.service.dress.';

const dayLabel = (day: string | Date) => Dates.format(Dates.getDate(day)!, 'MM月dd号');
/**
 * A range from 1 to 30 June gives 06月01号~06月30号.
 */
const spanLabel = ({ start, end }: Dates.DayRange) => `${dayLabel(start)}~${dayLabel(end)}`;
/** The periods' labels, by `timetype`. The server's week begins on Sunday here. */
const labels = [
  () => dayLabel(new Date()),
  () => spanLabel(Dates.getCurWeekRange(new Date())),
  () => spanLabel(Dates.getCurMonthRange(new Date())),
];

let timetype = 0;
let sorttype = 0;
/**
 * By `timetype`. Empty and failed answers aren't kept, so choosing their period again asks again.
 */
const curves = new Map<number, ServerRecord[]>();
let isCurveOnItsWay = false;

/**
 * A function, so that it reads `timetype` at the moment of each call.
 */
const scope = () => ({ depot_id: VekApi.getLoginUser().DEPARTID, timetype });

function drawChart(points: ServerRecord[]): void {
  // The lines and the axis labels come from the same points in the same order, which keeps each
  // value above its date.
  const line = (name: string, field: string) => ({ type: 'line', name, data: points.map((point) => number(point, field)) });
  void VekApiUI.createEchartObj('fittingAnalysisChart', $('<div>').appendTo('.chart'), {
    grid: { top: 72, right: 44, bottom: 36, left: 44 },
    legend: { top: 12, right: 12, selectedMode: false },
    tooltip: { trigger: 'axis' },
    xAxis: { type: 'category', data: points.map((point) => text(point, 'dates')) },
    yAxis: [
      { type: 'value', name: '次数', minInterval: 1 },
      { type: 'value', name: '销售量', minInterval: 1, splitLine: { show: false } },
    ],
    series: [
      line('进店数', 'enteringnum'),
      line(`${Lang.get('SHI_CHUAN')}数`, 'fittingnum'),
      { ...line('销售量', 'salesnum'), yAxisIndex: 1, areaStyle: { opacity: 0.15 } },
    ],
  });
}

/** How many customers came in, tried something on and bought, and which styles they tried. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void VekApiUI.initEchart();
    page.onFilterItem('0');
    onNewDay(() => {
      // Must come first, or `loadChart` would draw the former day's curve.
      curves.clear();
      page.onFilterItem(String(timetype));
    });
  },

  onFilterItem(period: string) {
    timetype = Number(period);
    $('.dates').text(labels[timetype]!());
    list({
      service: `${dress}IQueryDressInDateService`,
      query: scope(),
      at: '.summary',
      row: 'summary',
      fields: (counts) => ({
        entered: figure(number(counts, 'enteringnum')),
        tried: figure(number(counts, 'fittingnum')),
        sold: figure(number(counts, 'salesnum')),
      }),
    });
    page.loadStyles();
    void page.loadChart();
  },

  onFilterItem2(sort: string) {
    sorttype = Number(sort);
    page.loadStyles();
  },

  loadStyles() {
    list({
      service: `${dress}FittingTotalService`,
      pageSize: 10,
      at: '.styles',
      query: ({ page: pageindex, size: pagesize }) => ({ ...scope(), sorttype, pageindex, pagesize }),
    });
  },

  /** Loads the curve of the chosen period. Only one is loaded at a time: that of a period chosen meanwhile follows afterwards. */
  async loadChart(): Promise<void> {
    // `asked` holds on to the period of this call, as `timetype` may change during the request.
    const [asked, place] = [timetype, $('.chart').empty()];
    if (curves.has(asked)) return drawChart(curves.get(asked)!);
    place.append('<div class="load-more loading">正在加载</div>');
    // The notice stays, and the call that is under way sees to the newly chosen period when it
    // ends.
    if (isCurveOnItsWay) return;
    isCurveOnItsWay = true;
    const result = await request(`${dress}IQueryDressCurveService`, scope());
    isCurveOnItsWay = false;
    const points = result.success ? rowsOf(result.data) : [];
    if (points.length) curves.set(asked, points);
    // With points for the chosen period, the new call finds them in `curves` and draws. If the
    // user went from period 0 to 2 meanwhile, it turns to 2, even when 0 failed. What is left
    // below is an empty or failed answer for the period still chosen.
    if (points.length || asked !== timetype) return page.loadChart();
    place
      .empty()
      .append(result.success ? $('<div class="nodata">暂无数据</div>') : failureBlock('nodata failed', result, page.loadChart));
  },
});
