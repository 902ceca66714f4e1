/*
 * Loads one clerk's month in three parts that share one query: her place and target, a pie of the
 * clerks' sales, and the list of days. The period is set up first, with a kind that holds a day
 * but shows its month. A tap on a day hands its date and the clerk on to the day page.
 */
import { $, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { dayOf, flag, number, rowsOf, sliceColors, text, today } from 'kit';
import { clerkKeys, procedure, showAchievement } from '../../_achievement';
import { showDays } from '../../_days';
import { recordOfPeriod, showPeriod } from '../../_period';
import { month, type PeriodKind } from '../../_periodKinds';

const { params } = device.page;
const clerk_id = text(params, 'clerk_id');

/** A month that is named by any of its days. */
const monthOfDay: PeriodKind = {
  ...month,
  // The value stays a whole day and only the text is cut to the month: 2026-05-17 reads as
  // 2026年05月. Without a day in the given value it falls back to today.
  read(given) {
    const value = dayOf(given) || today();
    return { value, text: Dates.format(Dates.getDate(value)!, 'yyyy年MM月') };
  },
};

/** A clerk's month: her place, her share of the store's sales, and her sales day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void VekApiUI.initEchart();
    const query = clerkKeys(clerk_id);
    showPeriod(monthOfDay, text(params, 'date'));
    showAchievement({
      service: procedure('Mobile_Output_Month_MyAchievementTop'),
      query,
      title: '月度排名',
      aim: '本月目标是：',
      member: 'MONTH',
    });
    recordOfPeriod<{ clerks: ServerRecord[] }>({
      // The rows are wrapped in one record, because the pie needs them all at once; the spread
      // keeps the rest of the result.
      async service(asked) {
        const result = await procedure('Mobile_Output_Month_SalesRankList')(asked);
        return { ...result, data: { clerks: rowsOf(result.data) } };
      },
      query,
      at: '.shares',
      row: 'shares',
      loaded: ({ clerks }) => page.drawPie(clerks),
    });
    showDays({
      title: '业绩完成情况',
      service: procedure('Mobile_Output_Month_AchievementCompleteList'),
      query,
      rate: 'COMPLETE_RATE',
    });
  },

  // A negative sum counts as 0, since a pie has no negative slice: 300, -100 and 100 become 75%,
  // 0% and 25%.
  drawPie(clerks: ServerRecord[]) {
    if (!clerks.length) return void $('.chart').replaceWith('<div class="nodata">暂无数据</div>');
    void VekApiUI.createEchartObj('shares', '.chart', {
      color: sliceColors,
      series: [
        {
          type: 'pie',
          radius: '50%',
          selectedMode: 'single',
          selectedOffset: 6,
          labelLine: { length: 3, length2: 3 },
          label: { bleedMargin: 0, formatter: ({ name, percent }: { name: string; percent: number }) => `${name}(${percent}%)` },
          percentPrecision: 2,
          data: clerks.map((clerk) => ({
            name: text(clerk, 'CLERK_NAME'),
            value: Math.max(0, number(clerk, 'BILL_SSUM')),
            selected: flag(clerk, 'IS_SELECTED'),
          })),
        },
      ],
    });
  },

  toDaySaleDetail(row: ServerRecord) {
    const date = text(row, 'PLAN_DATE');
    // An empty date adds nothing to the address, not even a bare "?date=".
    VekApiUI.openWindow('base', 'sales_analysis_day', {
      title: '日业绩分析',
      content: `html/clerk/sales_analysis_day${date && `?date=${encodeURIComponent(date)}`}`,
      clerk_id,
    });
  },
});
