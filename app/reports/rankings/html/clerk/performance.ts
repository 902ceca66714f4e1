import { $, Dates, definePage, html, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, number, onNewDay, record, request, rowsOf, text } from 'kit';

const service = 'com.kelo.app.service.mycommission';
const kinds: Record<string, string> = { 1: '销售提成', 2: '专属服务', 3: '现场服务' };

/** 0 for this month, 1 for the month before. */
let monthsBack = 0;
/** "2" for commissions from members, "1" for commissions from sales. */
let kind = '2';
let wages: { restart(): Promise<void> };

function month(): Date {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth() - monthsBack, 1);
}

/** The user's commissions, and the grade that she has reached. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    page.showMonth();
    // Only the month's name needs this: the figures load anew by themselves.
    onNewDay(page.showMonth);
    const grades = record({
      service: async (params) => {
        const result = await request(`${service}.QueryMyGradeService`, params);
        const grades = rowsOf(result);
        return { ...result, data: grades.length > 0 && { grades } };
      },
      query: { depot_id, user_id },
      at: '.grades',
      row: 'grades',
      empty: '暂无数据',
      fields: ({ grades }) => ({ steps: page.ladder(grades) }),
      loaded: () => page.showCurrent(),
    });
    wages = record({
      service: `${service}.QueryMycommissionService`,
      query: () => ({ date: Dates.format(month(), 'yyyy-MM'), state: kind, user_id }),
      at: '.wages',
      row: 'wages',
      fields: (sums) => ({
        left: text(sums, 'xs_sum') || 0,
        right: text(sums, 'fw_sum') || 0,
        vip: kind === '2' ? 'active' : '',
        sales: kind === '1' ? 'active' : '',
      }),
      loaded(sums) {
        page.drawLines(rowsOf(VekApi.getVal(sums, 'clerkwagesList', '1')));
        // The new figures may have brought the user to another grade.
        void grades.refresh();
      },
    });
  },

  /** The steps of the grades. Grades below the user's own are marked as reached. */
  ladder(grades: ServerRecord[]) {
    const own = grades.find((grade) => text(grade, 'ORNO') === 'Y');
    return html`${grades.map((grade) => {
      const isReached = own && number(grade, 'SHOW_ORDER') < number(own, 'SHOW_ORDER');
      const [state, icon] = grade === own ? ['current', 'icon-user'] : isReached ? ['reached', 'icon-check'] : ['', 'icon-medal'];
      return html`<div class="step-mark ${state}">
        <i class="${icon}"></i><div>${text(grade, 'GRADE_NAME')}</div><div>${text(grade, 'BASE_PAY')}</div>
      </div>`;
    })}`;
  },

  showCurrent() {
    const [current] = $('.ladder .current').get();
    if (current) current.parentElement!.scrollLeft = current.offsetLeft - current.parentElement!.offsetLeft;
  },

  drawLines(lines: ServerRecord[]) {
    if (!lines.length) return void $('.lines').html('<div class="nodata">暂无数据</div>');
    draw('.lines', 'line', lines, (line) => ({ kind: kinds[text(line, 'wages_type')] ?? '' }));
  },

  showMonth: () => void $('.month').text(Dates.format(month(), monthsBack ? 'MM月' : 'M月')),

  chooseMonth(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    monthsBack = Number(chip.getAttribute('val'));
    page.showMonth();
    void wages.restart();
  },

  chooseKind(_: unknown, half: HTMLElement) {
    kind = half.getAttribute('val')!;
    void wages.restart();
  },

  openBill(line: ServerRecord) {
    VekApiUI.openWindow('base', 'order_detail', {
      title: '零售单详情',
      content: 'html/order/retail/detail',
      order_id: text(line, 'order_id'),
      order_code: text(line, 'bill_id'),
    });
  },
});
