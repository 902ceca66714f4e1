// A list of learning materials with the user's progress. The page needs a `<div class="list"></div>`.
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, text } from 'kit';
import markup from './_lessonList.html';
import { openDetails } from './_materials';
import { searchAsTyped } from '../shared/search';

$('.list').replaceWith(markup);

interface LessonListOptions {
  service: string;
  tabs: Record<string, string>;
  /** The parameters of the request besides the paging. */
  query: (asked: { tab: string; search: string }) => ServerRecord;
  /** The parameters for the pages of a material besides its id. */
  place: (lesson: ServerRecord) => ServerRecord;
  /** The label for a material that isn't in progress; `tab` is the code of the open tab. */
  begin?: (tab: string) => string;
  loaded?: () => unknown;
}

export function drawLessons({ service, tabs, query, place, begin, loaded }: LessonListOptions): List<ServerRecord> {
  let shownTab = '';
  definePage({
    doSearch: searchAsTyped(() => lessons.reload()),
    openLesson: (lesson: ServerRecord) => openDetails({ info_id: text(lesson, 'info_id'), ...place(lesson) }),
    openResult: (lesson: ServerRecord) =>
      VekApiUI.openWindow('base', 'task_answer_select', {
        title: '查看结果',
        content: 'html/study/task_answer_select',
        answerId: text(lesson, 'LAST_RECORD_ID'),
        info_id: text(lesson, 'info_id'),
        ...place(lesson),
      }),
  });

  const lessons = list({
    service,
    tabs,
    pageSize: 10,
    query({ page: pageIndex, size: pageSize, tab, search }) {
      shownTab = tab;
      return { pageIndex, pageSize, ...query({ tab, search: search.trim() }) };
    },
    fields(lesson) {
      const rate = text(lesson, 'FULFFILLMENT_RATE');
      return {
        rate: rate ? `完成: ${rate}%,继续` : (begin?.(shownTab) ?? '开始学习'),
        hasResult: text(lesson, 'LAST_RECORD_ID') !== '',
      };
    },
    loaded,
  });
  VekApiUI.addEventCallback('onRefreshTaskList', lessons.refresh);
  return lessons;
}
