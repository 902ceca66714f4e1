// The list of display tasks for a reviewer.
import { $, Dates, definePage, html, VekApiUI } from 'core';
import { draw, list, type List, number, onNewDay, text, today } from 'kit';
import { tidySearch } from './_lists';
import { displayService, type DisplayTask } from './_report';
import templates from './_reviewTasks.html';

$(document.body).append(templates);

interface Reviewer {
  service: string;
  /** The state of the reports that wait for this reviewer, as the page says it. */
  waiting: '待审核' | '待审批';
  title: string;
  /** The tab of the reports that wait for this reviewer, and the reviewer's code. */
  state: number;
  reviewType: number;
}

const every = '-2';
const own = '3';

/**
 * A date that can't be read gives an empty text, so a period built from it keeps only its
 * separator.
 */
function slashed(date: unknown): string {
  const read = Dates.getDate(date);
  return read ? Dates.format(read, 'yyyy/MM/dd') : '';
}

/** The first and last day of each period that can be chosen. */
const periods: Record<string, () => Dates.DayRange> = {
  // The ranges are worked out at each call, so they follow the calendar while the page stays open.
  // In 2024 this one runs from 2019-01-01 to 2024-12-31.
  [every]: () => ({ start: `${new Date().getFullYear() - 5}-01-01`, end: `${new Date().getFullYear()}-12-31` }),
  2: () => Dates.getCurMonthRange(new Date()),
  7: () => Dates.getCurMonthRange(Dates.addMonths(new Date(), -1)),
};

export function showReviewTasks({ service, waiting, title, state, reviewType }: Reviewer): void {
  let dates = periods[every]!();
  let choice = every;
  let tasks: List<DisplayTask>;
  let openTab: HTMLElement | undefined;

  // Sets the period for the next request without loading the list, which is left to the caller.
  // `own` has no entry in `periods`, so its range must be passed in.
  function mark(chosen: string, range = periods[chosen]!()): void {
    choice = chosen;
    dates = range;
    $('.periods .vek-op').removeClass('checked').filter(`[val="${choice}"]`).addClass('checked');
    const days = choice === every ? '' : `${slashed(range.start)} ~ ${slashed(range.end)}`;
    // A tap on a period that the reviewer has set asks for other days.
    $('.date-types-txt').html(
      choice === own ? html`<button type="button" tap="choosePeriod" val="${own}">${days}</button>` : html`${days}`,
    );
  }

  definePage({
    async choosePeriod(_: unknown, option: HTMLElement) {
      const wanted = option.getAttribute('val')!;
      if (wanted !== own) mark(wanted);
      else {
        // The text is empty while `every` is chosen; the picker then opens without days instead of
        // with a range of several years.
        const shown = $('.date-types-txt').text() ? dates : { start: '', end: '' };
        const chosen = await VekApiUI.showDateChoose({ range: 1, range_start: shown.start, range_end: shown.end });
        if (!chosen) return;
        // A day left open becomes today: with only 3 May as the start, the range ends today.
        mark(own, { start: chosen.start || today(), end: chosen.end || today() });
      }
      tasks.reload();
    },

    doSearch(keyword?: string) {
      tidySearch(keyword);
      tasks.reload();
    },

    // The opened page compares `state` with the places of its tabs, counted from 1, so 2 opens it
    // on 待审核.
    openTask(task: DisplayTask) {
      VekApiUI.openWindow('base', 'display_list', {
        content: 'html/community/display/display_list',
        title,
        taskid: text(task, 'TASK_ID'),
        state,
        reviewType,
        depot_num: text(task, 'DEPOT_NUM'),
      });
    },
  });

  VekApiUI.initLayout();
  draw($('<div>').insertAfter('.tabs'), 'periods');
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: ['全部', `含${waiting}`].map((name, val) => ({ name, attr: { val } })),
    onTabClick(tab) {
      // The first call finds no open tab, so it doesn't touch `tasks`, which is assigned only
      // further down. A change of tab goes back to the widest period.
      if (tab === openTab) return tasks.refresh();
      openTab = tab;
      mark(every);
    },
  });
  tasks = list({
    service: displayService(service),
    pageSize: 15,
    query: ({ page: pageIndex, size: pageSize, search: searchKey, tab: type }) => ({
      pageIndex,
      pageSize,
      searchKey,
      type,
      date: `${dates.start},${dates.end}`,
    }),
    fields: (task) => ({
      period: ['BEG_DATE', 'END_DATE'].map((name) => slashed(text(task, name))).join(' - '),
      waiting: number(task, 'WAIT_NUM') > 0 && `${number(task, 'WAIT_NUM')}家${waiting}`,
    }),
  });
  // On a new day the month may have changed, so the range is worked out again. Days that the
  // reviewer picked stay as they are.
  onNewDay(() => choice !== own && mark(choice));
  VekApiUI.onWindowShow(tasks.refresh);
}
