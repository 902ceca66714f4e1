/*
 * Follows one inspector at one store through a calendar. For a month, `ask` fills the shared
 * `month`, loads the figures and returns the request for the days, which `showDay` later looks up
 * in `days`. A picked day leads to tabs of reports for planned inspections and to a list of
 * problems for free ones. `isFree` is settled when the module loads and decides the services, the
 * parameter names and the sections, so these have to change together.
 */
import { $, Dates, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { dayOf, list, type List, onPull, record, text, worded } from 'kit';
import { getReportInfo } from '../../../shared/planReport';
import { createRecordCalendar } from '../../../shared/recordCalendar';
import { questionParams, stateOf } from '../../../shared/records';
import { findingsOf, given, storeLine, strong } from '../../_common';
import { createDays, failure } from '../../_days';

const { params } = device.page;
const isFree = text(params, 'report_type') === '2';
const inspector = text(params, 'user_id');
const [figures, daysOf] = isFree
  ? [
      'MiraBrelService.patrol.QueryPatrolByUserAndDepotAndMonTotalService',
      'MiraBrelService.patrol.QueryPatrolByUserAndDepotAndMonDayListService',
    ]
  : [
      'MiraBrelService.checkDepot.QueryManagerUserAndDepotDataTitleService',
      'MiraBrelService.checkDepot.QueryManagerUserAndDepotDayService',
    ];

const days = createDays(daysOf);
/**
 * Filled by `ask` before the figures are loaded, and used again when `toQuestionInfo` reloads
 * them.
 */
let month: ServerRecord;
let questions: List<ServerRecord>;

const calendar = createRecordCalendar({
  replaces: true,
  picksFirstDay: true,
  ask({ start }) {
    // A start of 2024-05-01 gives a `query_date` of 2024-05. The two services name the inspector
    // differently, and only planned inspections send a plan.
    month = {
      query_date: start.slice(0, 7),
      ...given('beg_date', 'end_date', 'department_id'),
      ...(isFree ? { check_user_id: inspector } : { check_user: inspector, ...given('plan_id') }),
    };
    page.showFigures();
    return { service: days.load, params: month };
  },
  showDay: (day) => page.showDay(day),
});

/** What an inspector did at a store, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Without a usable `date` parameter the calendar opens on today's month.
    void calendar.show(Dates.getDate(text(params, 'date')) ?? new Date());
    onPull(() => calendar.show());
  },

  /** The store and its inspector, with the figures of the month. */
  showFigures() {
    record({
      service: worded(figures, failure),
      query: month,
      fields: (found) => ({
        store: storeLine(found),
        did: isFree ? findingsOf(found) : html`巡店${strong(text(found, 'CHECK_DEPOT_NUMS'))}次`,
      }),
    });
  },

  showDay(day: string) {
    // At most one of the two sections shows, and a day without a record hides both.
    const done = days.on(day);
    $('.reports').toggleClass('dn', isFree || !done);
    $('.questions').toggleClass('dn', !isFree || !done);
    if (!done) return;
    if (isFree) page.listQuestions(text(done, 'QUESTION_IDS'));
    else page.listReports(text(done, 'REPORT_IDS').split(','));
  },

  /** Each report has a tab. Each tap on a tab loads its report anew. */
  listReports(ids: string[]) {
    // The tabs of the day shown before have to go first. The ids 7 and 9 give two tabs, 报告1 and
    // 报告2, and set `several`; a single id leaves it off.
    $('.reports')
      .empty()
      .toggleClass('several', ids.length > 1)
      .createVekTab({
        borderBottom: true,
        tabs: ids.map((report_id, at) => ({ name: `报告${at + 1}`, attr: { report_id } })),
        onTabClick: (tab, pane) => void getReportInfo($(pane), $(tab).attr('report_id')!, text(params, 'plan_id')),
      });
  },

  listQuestions(question_ids: string) {
    // A day without ids sends no request: `nothing` answers with an empty success, and the text
    // that offers a retry is left out.
    const nothing = async () => ({ success: true, msg: '', data: [] });
    questions = list({
      service: question_ids ? 'MiraBrelService.patrol.QueryPatrolQuestionListByUserAndDepotAndDateService' : nothing,
      query: { question_ids },
      fields: (question) => ({ state_tag: stateOf(question), day: dayOf(text(question, 'create_date')) }),
      empty: question_ids ? '暂无数据，点击重新获取' : undefined,
      // The tap is bound after loading, when the hint for an empty list is there to be found.
      loaded: ({ list: place }) =>
        $(place)
          .children('.nodata')
          .on('click', () => questions.reload()),
    });
  },

  /** The problem may be mended on that page. Its row and the month's figures then change too. */
  toQuestionInfo(question: ServerRecord) {
    const [name, eventName] = ['inspect_question_info', 'onSaveQuestionCheck'];
    const asked = { url: 'base', name, inWindow: true, eventName, params: questionParams(question, '-1') };
    void VekApiUI.ask(asked, () => {
      page.showFigures();
      questions.reload();
    });
  },
});
