/*
 * Shows a contest with its countdown, join button, ranking, own result and comments. Registering
 * the reader comes first, and the page stops there if that fails. Each load of the details passes
 * through `show`, which stores the contest and refreshes what depends on it. A measure tab sets
 * `measure` and calls `getDatas`, which loads the ranking and the own result. Both requests read
 * `contest` and `measure` through `query`, so these must be set before.
 */
import { $, Brel, Dates, definePage, html, isStoreUser, rowsOf, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  because,
  draw,
  failureBlock,
  latest,
  type List,
  list,
  onPull,
  record,
  recordOf,
  request,
  richText,
  save,
  text,
  worded,
} from 'kit';
import { commentPanel, type CommentPanel } from '../../../shared/commentPanel';
import { columnsOf, isParticipant, kindOf, type Measure, measuresOf, valuesOf } from '../../_contest';
import { countdown, deadlineOf, periodOf } from '../../_times';

const { comp_act_id = '', act_info } = device.page.params;
const { USERID: user_id, USERTYPE, DEPARTID: depot_id = '' } = VekApi.getLoginUser();
const target = { type: 4, ref_id: comp_act_id };
const services = 'MiraBrelService.pkactivity';
const shownAtFirst = 10;
const notJoined = '未报名';

let found: ReturnType<typeof record>;
let contest: ServerRecord = {};
/**
 * Has no value until a tab reports its measure; `query` and `describeResult` may run only after
 * that.
 */
let measure: Measure;
let ranks: List<ServerRecord> | undefined;
let panel: CommentPanel | undefined;
let readers: number | undefined;
let ticking = 0;

/** The parameters that the ranking and the user's own result have in common. */
const query = () => ({
  comp_act_id,
  comp_obj_type: text(contest, 'comp_obj_type'),
  order_column: measure.id,
  comp_code: measure.code,
  order_type: 1,
  user_id,
});

/**
 * Quick changes of tab make these requests overlap, and `latest` lets only the newest one count.
 */
const readOwnResult = latest(() =>
  request(`${services}.QueryVqPkActivityMyResultService`, { ...query(), depot_id, clerk_id: user_id }),
);

const cells = (texts: string[]) => html`<div class="values">${texts.map((one) => html`<div class="value">${one}</div>`)}</div>`;

function describeResult(result: ServerRecord): ServerRecord {
  // Places 1 to 3 get an empty text, so 4 is the first place written as a number.
  const place = text(result, 'rid');
  const kind = text(contest, 'comp_obj_type');
  return {
    place: ['1', '2', '3'].includes(place) ? '' : place,
    isClerk: kind === '0',
    name: text(result, { 0: 'clerk_name', 1: 'depot_name' }[kind] ?? 'dealer_name'),
    values: cells(valuesOf(result, measure)),
  };
}

/** A contest with its ranking, the user's own place, and the comments. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    // The number of readers is to include this reader. If there is no contest, this call tells the user so.
    if (!(await Brel.common.addRead(target))) return void $('.record').removeClass('loading');
    found = record({
      service: worded(`${services}.QueryPkActivityDetailService`, '查询详细内容失败'),
      query: { comp_act_id },
      empty: '文章无详细内容',
      fields: (one) => ({
        period: periodOf(text(one, 'beg_date'), text(one, 'end_date')),
        deadline: deadlineOf(text(one, 'join_end_time')),
        body: richText(text(one, 'des'), 'uri'),
      }),
      loaded: page.show,
    });
    onPull(() => {
      void found.reload();
      panel?.refresh();
    });
  },

  show(one: ServerRecord) {
    contest = one;
    $('.ranking').removeClass('dn');
    // The flag of the loaded contest wins. If it is empty, the one from the list row that opened
    // this page is used.
    page.showJoin(text(contest, 'flag') || text(act_info, 'flag'));
    page.showReaders();
    page.showMeasures();
    // `show` runs again after a pull, so the former timer must go or two would tick side by side.
    // The first `doCount` comes after the new timer starts, because it clears that timer at once
    // if the contest is over.
    clearInterval(ticking);
    ticking = window.setInterval(page.doCount, 1000);
    page.doCount();
    panel ??= commentPanel(target, ({ read_users }) => {
      readers = read_users;
      page.showReaders();
    });
  },

  doCount() {
    const left = countdown(text(contest, 'beg_date'), text(contest, 'end_date'));
    // A contest that is over or lacks a date won't change any more, so the ticking ends. A waiting
    // one ticks on and turns into a running one by itself.
    if (left?.state !== 'running' && left?.state !== 'waiting') clearInterval(ticking);
    // The group in the pattern keeps the digits, at the odd positions: "2天3时" splits into "", "2",
    // "天", "3", "时", and 2 and 3 become bold.
    const time = left?.time.split(/(\d+)/).map((part, at) => (at % 2 ? html`<b>${part}</b>` : part));
    $('.countdown').html(html`${left?.label}${time}`);
  },

  showReaders() {
    if (readers !== undefined) $('.reads').text(`阅读${readers}人`);
  },

  /** Only clerks sign up, and only for a contest between clerks. */
  showJoin(flag: string) {
    const deadline = Dates.getDate(text(contest, 'join_end_time'));
    // An unreadable deadline or an empty flag also hides the button.
    const isOffered = text(contest, 'comp_obj_type') === '0' && isStoreUser() && deadline && flag;
    const isNew = flag === notJoined;
    // The button works only with the flag 未报名 and before the deadline; at the exact deadline it is
    // already disabled. Any other flag reads as joined.
    $('.join')
      .toggleClass('dn', !isOffered)
      .text(isNew ? '参加比赛' : '已参赛')
      .prop('disabled', !isNew || deadline! <= new Date());
  },

  async onJoinPkActivity() {
    const params = { comp_act_id, user_id };
    const service = `${services}.JoinInPkActivityService`;
    if (!(await save({ service, params, failed: because('参加比赛失败') }))) return;
    page.showJoin('已参赛');
    // The contest list listens for this event and marks the contest as joined without loading
    // again.
    VekApiUI.sendEvent('onJoinPkActivity', comp_act_id);
    // Without a ranking no measure has been chosen yet, and `query` couldn't run.
    if (ranks) page.getDatas();
  },

  showMeasures() {
    const measures = measuresOf(contest);
    // If `comp_type` names no known measure, there are no tabs and nothing to rank, so these
    // blocks are hidden together.
    $('.measures, .ranks-head, .own, .ranks').toggleClass('dn', !measures.length);
    $('.measures').createVekTab({
      borderBottom: true,
      classes: measures.length > 4 ? 'tab-bottom2' : '',
      tabs: measures.map((one) => ({ name: one.label, measure: one })),
      // `show` loads no results itself; they are requested from here, once `measure` is set.
      onTabClick(_tab, _pane, chosen) {
        measure = chosen.measure;
        page.getDatas();
      },
    });
  },

  /** Loads the ranking and the user's own result for the chosen measure. */
  getDatas() {
    $('.ranks-head').html(html`<div>排名</div><div>${kindOf(contest).label}</div>${cells(columnsOf(measure))}`);
    $('.unfold').addClass('dn');
    // One list serves all measures: its query is a function, so a reload picks up the measure
    // chosen last.
    if (ranks) ranks.reload();
    else page.getRankResults();
    if (String(USERTYPE) !== '0') void page.getCurRankResult();
  },

  getRankResults() {
    ranks = list({
      at: '.ranks',
      row: 'rank',
      service: `${services}.QueryVqPkActivityResultService`,
      // Asks for the whole ranking as one page, since folding only hides rows that are already
      // loaded.
      query: () => ({ ...query(), pageIndex: 1, pageSize: 100000 }),
      // Rows that belong to nobody are dropped here, so the count in `loaded` covers real
      // participants only.
      rows: ({ data }) => rowsOf(data).filter(isParticipant),
      fields: describeResult,
      // Every load folds the ranking again. With 10 rows the button stays hidden; with 11 it
      // appears.
      loaded({ rows }) {
        $('.ranks').addClass('folded');
        $('.unfold')
          .toggleClass('dn', rows.length <= shownAtFirst)
          .text('展开');
      },
    });
  },

  async getCurRankResult() {
    // Emptied before the request, so that the value of the former measure doesn't stand under the
    // new headings.
    const place = $('.own').empty();
    const result = await readOwnResult();
    // No result means that a newer call has taken over, and the place is left to that one.
    if (!result) return;
    if (!result.success) return void failureBlock('load-more', result, page.getCurRankResult).appendTo(place.empty());
    const found = recordOf(result.data);
    // A user who has no part in the contest gets a row without an id, and the place stays empty.
    if (found && isParticipant(found)) draw(place, 'rank', found, () => ({ ...describeResult(found), own: kindOf(contest).own }));
  },

  toggleRanks() {
    const isFolded = $('.ranks').toggleClass('folded').hasClass('folded');
    $('.unfold').text(isFolded ? '展开' : '收起');
  },
});
