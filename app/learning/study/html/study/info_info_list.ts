/*
 * Asks for the clerk grades first and draws the lesson list after that, because the grades become
 * its tabs. If the request fails, the list is not drawn, and a failure block that is given
 * loadGrades takes its place.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { failureBlock, request, rowsOf, text, worded } from 'kit';
import { drawLessons } from '../../_lessonList';

const { task_id: group_id = '' } = device.page.params;

/** The materials of a group in the learning park, with a tab for each grade of clerks. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.loadGrades();
  },

  async loadGrades(): Promise<void> {
    const service = 'MiraBrelService.background.questions.QueryClerkClassesService';
    const result = await request(worded(service, '获取导购等级列表失败'));
    // loadGrades can run again from the failure block, so the old block goes before a new result
    // is shown.
    $('.nodata').remove();
    if (!result.success) return void failureBlock('nodata failed', result, page.loadGrades).appendTo(document.body);
    const grades = rowsOf(result.data).map((grade) => [text(grade, 'NAME'), text(grade, 'CODE')]);
    drawLessons({
      service: 'MiraBrelService.service.background.PageQueryLearningStoreMobileService',
      tabs: { 全部: '', 通用: '0', ...Object.fromEntries(grades) },
      // The chosen tab's value is sent as clerk_level: '' for 全部, '0' for 通用, otherwise the
      // grade's CODE.
      query: ({ tab: clerk_level, search: str_search }) => ({
        user_id: VekApi.getLoginUser().USERID,
        clerk_level,
        group_id,
        str_search,
      }),
      place: () => ({ learn_type: 1 }),
    });
  },
});
