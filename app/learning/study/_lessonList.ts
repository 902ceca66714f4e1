// Materials to study, page after page, with the share of each that is done. The page holds
// `<div class="list"></div>`.
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, text } from 'kit';
import markup from './_lessonList.html';
import { openDetails } from './_materials';
import { searchAsTyped } from '../shared/search';

$('.list').replaceWith(markup);

interface LessonListOptions {
  service: string;
  tabs: Record<string, string>;
  /** What is sent besides the page. */
  query: (asked: { tab: string; search: string }) => ServerRecord;
  /** What the pages of a material are told besides its id. */
  place: (lesson: ServerRecord) => ServerRecord;
  /** What a material says that isn't in work; `tab` is the chosen one's value. */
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
