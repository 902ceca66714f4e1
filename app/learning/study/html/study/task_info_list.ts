/*
 * Draws a task's materials in two tabs and keeps a count of the open ones on the first. The list
 * and the count ask the same service through the same query function, so they agree on user, group
 * and search term.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { latest, number, recordOf, request, text } from 'kit';
import { drawLessons } from '../../_lessonList';

const { task_id: group_id = '' } = device.page.params;
const service = 'MiraBrelService.service.background.PageQueryLearningTaskMobileService';
const tabs = { 待完成: '1', 已完成: '2' };
const askCount = latest(request);

/** The materials of a learning task, in a tab for open and one for finished materials. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Remembers the list's latest search term, so that the count is narrowed by the same one.
    let searched = '';
    const query = (select_type: string, str_search: string) => ({
      userId: VekApi.getLoginUser().USERID,
      select_type,
      group_id,
      str_search,
    });
    drawLessons({
      service,
      tabs,
      query: ({ tab, search }) => query(tab, (searched = search)),
      place: (lesson) => ({ task_id: text(lesson, 'GROUP_ID'), learn_type: 0 }),
      begin: (tab) => (tab === tabs.已完成 ? '继续' : '开始学习'),
      // Counts the open materials whichever tab has loaded. The total is what matters, so the
      // first page is enough.
      loaded: () => void page.count({ pageIndex: 1, pageSize: 10, ...query(tabs.待完成, searched) }),
    });
    // Must follow drawLessons, which is given the tabs; 待完成 comes first among them.
    $('.vektab').first().append('<i class="tab-num"></i>');
  },

  /** Shows the number of open materials on their tab. */
  async count(asked: Record<string, unknown>): Promise<void> {
    const result = await askCount(service, asked);
    if (!result) return;
    // Falls back to the total beside the data if TOTAL is missing or 0.
    const total = number(recordOf(result.data), 'TOTAL') || number(result, 'total');
    // A total of 0 shows nothing, a failure shows "?".
    $('.tab-num').text(result.success ? total || '' : '?');
  },
});
