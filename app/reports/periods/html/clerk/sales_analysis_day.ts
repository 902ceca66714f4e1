/*
 * Shows one clerk's day in three parts: the period bar, her place against the target, and the
 * lines that she sold. The clerk is settled before the two requests, as both take their query from
 * her id.
 */
import { definePage, getClerkID, getParameter, type ServerRecord, toStyleDetail, VekApiUI } from 'core';
import { number, text } from 'kit';
import { clerkKeys, procedure, showAchievement } from '../../_achievement';
import { listOfPeriod, showPeriod } from '../../_period';
import { day, type PeriodKind } from '../../_periodKinds';

const plainDay: PeriodKind = {
  ...day,
  // A choice that is given up passes through as it came; otherwise just the text is replaced by
  // the plain value.
  async choose(shown) {
    const chosen = await day.choose(shown);
    return chosen && { ...chosen, text: chosen.value };
  },
};

/** A clerk's day: her place, the goods that she sold, and her share of each sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showPeriod(plainDay, getParameter('date'));
    const clerk_id = getParameter('clerk_id') || getClerkID();
    // Without a clerk the period bar stands alone and nothing is requested.
    if (!clerk_id) return;
    const query = clerkKeys(clerk_id);
    showAchievement({
      service: procedure('Mobile_Output_Day_MyAchievementTop'),
      query,
      title: '今日销售排名',
      aim: '今天目标是：',
      member: 'DAY',
    });
    listOfPeriod({
      service: procedure('Mobile_Output_Day_MySalesSkuDetail'),
      query,
      fields: (line) => ({
        pieces: number(line, 'BILLSUB_NUMS', 0),
        amount: number(line, 'BILLSUB_SSUM', 0),
        share: text(line, 'SALE_PERCENT') || 0,
      }),
    });
  },

  toStyle(line: ServerRecord) {
    toStyleDetail(null, text(line, 'STYCOLVER_ID'), text(line, 'STYLE_ID'), text(line, 'STYLEVER_ID'));
  },
});
