/*
 * Shows one inspection report, chosen by the report_id parameter. One call of loadPlanReport
 * serves the head and the items, and the points are filled in once the report has loaded.
 */
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { dayOf, flag, record, text } from 'kit';
import { hourOf } from '../../../shared/hours';
import { Result } from '../../../shared/planItems';
import { loadPlanReport, toMendOf } from '../../../shared/planReport';
import { scoresOf } from '../../../shared/records';
import { storeName } from '../../../shared/stores';

const { report_id } = device.page.params;

/**
 * Without an hour the result is empty and carries no label, so that the filter in ready drops it.
 * An hour of 09:30 with the label 到店 gives "09:30到店".
 */
const timeOf = (report: ServerRecord, name: string, label: string): string => {
  const hour = hourOf(text(report, name));
  return hour && `${hour}${label}`;
};

/**
 * A rate of 70 adds "，得分率70%", and an empty rate adds nothing. The zero-width space lets a narrow
 * line break after the comma.
 */
function pointsOf(report: ServerRecord) {
  const rate = text(report, 'SCORE_RATE');
  return html`${scoresOf(report)}${rate && `，\u200b得分率${rate}%`}`;
}

/** A report of what an inspector found in a store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      // The record is the head of the page. The items come with it and are drawn below.
      service: () => loadPlanReport({ report_id }, '.items', (result) => !['', Result.passed].includes(result)),
      fields: (report) => ({
        store: storeName(report),
        phone: text(report, 'DEPARTMENT_TEL', 'DEPARTMENT_MOBILE'),
        times: [dayOf(text(report, 'REPORT_DATE')), timeOf(report, 'IN_DATE', '到店'), timeOf(report, 'OUT_DATE', '离店')]
          .filter(Boolean)
          .join(' '),
        toMend: toMendOf(report),
        deadline: flag(report, 'IS_RECH') && dayOf(text(report, 'RECH_FINISH_DATE')),
      }),
      loaded: (report) => $('.score').removeClass('dn').find('.points').html(pointsOf(report)),
    });
  },
});
