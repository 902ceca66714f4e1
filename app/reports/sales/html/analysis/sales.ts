/*
 * Builds a store's sales report from three parts and a list of clerks, and copies it as text.
 * `sections` describes the rows once, and both the drawing in `show` and the copying in
 * `reportText` use that description. The copy takes its figures from the drawn page, not from the
 * responses, so it says what the user sees and has to wait until nothing is loading. Labels and
 * member rows are looked up through `page`, which lets an edition replace them.
 */
import { $, Brel, definePage, html, Lang, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, record, request, rowsOf, text, today } from 'kit';
import { inTenThousands } from '../../../../store_ops/shared/figures';
import { periodTabs, periodText } from '../../../../store_ops/shared/periods';
import { drawSection, headingText, lineText, type Row, type Section, sectionText } from '../../_sections';

const path = 'keloBrelService.service.sale';
const depot_id = VekApi.getLoginUser().DEPARTID;

/**
 * The element in which each part of the report is drawn. The keys are also those of `sections`.
 */
const places = { period: '.of-period', month: '.of-month', year: '.of-year' };

/** The sales of the user's store: in a chosen period, this month and this year. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    periodTabs({ names: ['本日', '本周', '本月', '日期'] });
    void page.showStore();
    page.getDatas();
    page.getClerkList();
    page.getMonthDatas();
    page.getYearDatas();
  },

  /** The labels for the chosen period and for the price of a piece, which editions can change. */
  words: () => ({ now: '本次销售', perPiece: '平均单价' }),

  // Kept apart from `sections` so that an edition can add rows without repeating the others.
  memberRows: (): Row[] => [
    ['VIP消费金额', 'vip_fsums'],
    ['VIP消费占比', 'vip_zb'],
  ],

  // Each field name may occur only once in the whole report, because the copy finds a figure by
  // its `field` attribute and would join the texts of all matches. In the table with two periods
  // the field for last year is the same name with a prefix: `fsums` stands beside `tb_fsums`. A
  // new amount must also be added to the set of amounts in `_sections`, or it is shown as the
  // server sent it.
  sections: (): Record<'period' | 'month' | 'year', Section[]> => ({
    period: [
      {
        title: '基础分析',
        heads: ['项目', page.words().now, '去年同期'],
        rows: (
          [
            ['销售金额', 'fsums'],
            [Lang.get('DIAO_PAI_ZONGE') || '吊牌总额', 'xprice'],
            ['销售笔数', 'cntp70'],
            ['销售件数', 'nums'],
            ['平均折扣', 'avg_rate'],
            [page.words().perPiece, 'avg_price'],
            ['连带率', 'ldv'],
            ['客单价', 'kdj'],
          ] as const
        ).map(([name, field]) => [name, field, `tb_${field}`]),
      },
      {
        title: '指标完成',
        rows: [
          ['指标', 'plan_sums'],
          ['完成率', 'receive_rate'],
        ],
      },
      {
        title: '同比环比',
        rows: [
          ['同比', 'tb_state_describe'],
          ['环比', 'hb_state_describe'],
        ],
      },
      { title: 'VIP消费', rows: page.memberRows() },
      {
        title: '退货分析',
        rows: [
          ['退货数量', 'th_nums'],
          ['退货金额', 'th_fsums'],
          ['退货率', 'thl'],
        ],
      },
    ],
    month: [
      {
        rows: [
          ['销售金额', 'm_all_money'],
          ['销售单数', 'bill_num'],
          ['销售件数', 'm_counts'],
          ['客单价', 'm_sales'],
          ['连带率', 'm_related'],
          ['VIP销售金额', 'm_vip_money'],
          ['VIP销售占比', 'vip_sell_rate'],
          ['本月指标', 'month_target'],
          ['本月完成率', 'm_finished'],
          ['月进度', 'month_setbacks'],
          ['去年本月销售额', 'm_last_money'],
        ],
      },
    ],
    year: [
      {
        rows: [
          ['去年销售总额', 'last_year'],
          ['去年平均月销售', 'avg12_mun'],
          ['今年销售总额', 'this_year_fsums'],
          ['去年累计同期', 'm_last_allmoney'],
          ['去年累计同比', 'sum_compare'],
        ],
      },
    ],
  }),

  async showStore() {
    const store = await Brel.getDepotInfo(depot_id);
    $('.store-name').text(text(store, 'DEPARTMENT_NAME'));
  },

  // Loads one part and draws its sections into its place. The sections are built anew for each
  // response, so they use the labels that are valid at that moment.
  show(part: 'period' | 'month' | 'year', service: string, query: Parameters<typeof record>[0]['query']) {
    record({
      service,
      at: places[part],
      row: 'sections',
      query,
      fields: (figures) => ({ sections: html`${page.sections()[part].map((section) => drawSection(section, figures))}` }),
    });
  },

  // The service gets today's date besides the chosen range. The clerk list uses the same
  // parameters, so its figures cover the same days as the first part.
  inPeriod: ({ start: beg_date, end: end_date }: { start: string; end: string }) => ({
    depot_id,
    date: today(),
    beg_date,
    end_date,
    date_type: '4',
  }),

  // The month and year parts don't depend on the chosen period, so they send no range.
  uptoToday: () => ({ depot_id, date: today() }),

  getDatas: () => page.show('period', `${path}.QueryDepotSalesAnalysisService`, ({ dates }) => page.inPeriod(dates)),
  getMonthDatas: () => page.show('month', `${path}.QuerySaleAnalyReportMonthService`, page.uptoToday),
  getYearDatas: () => page.show('year', 'com.kelo.app.service.report.QueryReportYearService', page.uptoToday),

  // The rate occurs twice: the first belongs to the chosen period, the second to this month. The
  // order must match the columns of the clerk template, since the copy joins heads and cells by
  // position alone.
  clerkHeads: (): string[] => ['店员', page.words().now, '完成率', '本月销售', '完成率'],

  getClerkList() {
    $('.report-heads').html(
      page.clerkHeads().map((head, at) => html`<div class="common-list-item-col ${!at && 'left-col'}">${head}</div>`),
    );
    // A `record` also loads while its panel is folded, which a `list` doesn't. The copy needs the folded panels too.
    record<{ clerks: ServerRecord[] }>({
      // A `record` expects one object, so the rows are wrapped under `clerks`.
      async service(asked) {
        const result = await request(`${path}.QuerySaleAnalyClerkSaleService`, asked);
        return { ...result, data: { clerks: rowsOf(result.data) } };
      },
      at: '.clerks',
      row: 'clerks',
      query: ({ dates }) => page.inPeriod(dates),
      loaded: ({ clerks }) => page.drawClerks(clerks),
    });
  },

  drawClerks(clerks: ServerRecord[]) {
    // The line replaces the rows and does not have the class `failed`, so `reportText` copies it,
    // unlike the message of a failed request.
    if (!clerks.length) return void $('.clerks > .rows').replaceWith('<div class="nodata">暂无数据</div>');
    const amounts = ['day_bill_fsums', 'mon_bill_fsums'];
    // An empty amount stays empty instead of being formatted as a number.
    draw('.clerks > .rows', 'clerk', clerks, (clerk) =>
      Object.fromEntries(amounts.map((name) => [name, text(clerk, name) && inTenThousands(text(clerk, name), '元')])),
    );
  },

  /** The report as a text for chats. Parts that could not be loaded are empty. */
  reportText(): string {
    // A clerk's row gives one cell for each child element. The line for an empty list has no child
    // elements, so the line itself becomes the only cell.
    const clerks = $('.clerks .common-list-item, .clerks > .nodata:not(.failed)')
      .toArray()
      .map((row) => (row.children.length ? [...row.children] : [row]).map((cell) => cell.textContent ?? ''));
    const { period, month, year } = page.sections();
    // The parts must stand in the order of the cards on the page, because each gets its title by
    // position. The clerks belong to the first part, after the sections of the period.
    const parts = [
      period.map(sectionText).join('') + headingText('店员业绩') + [page.clerkHeads(), ...clerks].map(lineText).join(''),
      month.map(sectionText).join(''),
      year.map(sectionText).join(''),
    ];
    // The page needs a card title for each of the three parts; with fewer, reading the missing one
    // would throw.
    const titles = $('.card-title').toArray();
    const panels = parts.map((part, at) => `${Vek.trimAll(titles[at]!.textContent)}\r\n${part}\r\n`);
    return `日期: ${Vek.trimAll(periodText())}\r\n${panels.join('')}`;
  },

  /** Copies the report. While a part is still loading the user has to wait; a part that has failed stays empty. */
  onShareOpClick() {
    // Looks at the whole page, so a single panel that is still loading holds the copy back.
    if ($('.loading').length) void VekApiUI.showToast('数据还没有加载完成');
    else void VekApiUI.copyText(page.reportText());
  },
});
