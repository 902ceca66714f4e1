import { $, Dates, definePage, html, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, number, onNewDay, record, recordOf, request, rowsOf, text } from 'kit';

const service = 'com.kelo.app.service.mycommission';
const kinds: Record<string, string> = { 1: '销售提成', 2: '专属服务', 3: '现场服务' };

/** 0 for this month, 1 for the month before. */
let monthsBack = 0;
/** "2" for commissions from members, "1" for commissions from sales. */
let kind = '2';
let wages: List;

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
    // The figures of the new month load by themselves.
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
    wages = list({
      service: `${service}.QueryMycommissionService`,
      query: () => ({ date: Dates.format(month(), 'yyyy-MM'), state: kind, user_id }),
      rows: ({ data }) => VekApi.getVal(recordOf(data), 'clerkwagesList', '1'),
      fields: (line) => ({ kind: kinds[text(line, 'wages_type')] ?? '' }),
      loaded({ result }) {
        const sum = (name: string) => text(recordOf(result.data), name) || '0';
        $('.kinds b').first().text(sum('xs_sum'));
        $('.kinds b').last().text(sum('fw_sum'));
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

  /** Names the month. Its sums are unknown until they are loaded. */
  showMonth() {
    $('.month').text(Dates.format(month(), monthsBack ? 'MM月' : 'M月'));
    $('.kinds b').text('-');
  },

  chooseMonth(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    monthsBack = Number(chip.getAttribute('val'));
    page.showMonth();
    wages.reload();
  },

  chooseKind(_: unknown, half: HTMLElement) {
    kind = half.getAttribute('val')!;
    $(half).addClass('active').siblings().removeClass('active');
    wages.reload();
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
