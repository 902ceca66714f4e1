import { $, Dates, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { oneOrMany, text } from 'kit';
import { openArticle } from '../../learning/shared/opening';
import { drawPart } from '../_parts';

/** What was listed, by id: the page of a notice takes it over. */
const listed = new Map<string, ServerRecord>();
let section = '';
let latest = 0;

/** The newest company notices, by section. */
export const notices = definePage({
  async loadActiveSectionData() {
    const result = await VekApi.invoke('keloBrelService.brelservice.QueryFashionGroupBySectionTypeService', { section_type: 4 });
    if (!result.success) return void VekApiUI.showToast(result.error || result.msg || '加载筛选列表失败');
    const groups = oneOrMany(result.data);
    if (!groups.length) return void VekApiUI.showToast('暂无栏目数据');
    $('.notices').removeClass('dn');
    drawPart('sections', groups);
    notices.chooseSection(groups[0]!, $('[part="sections"]').children()[0]!);
  },

  chooseSection(group: ServerRecord, tab: HTMLElement) {
    $(tab).addClass('active').siblings().removeClass('active');
    section = text(group, 'GROUP_ID');
    void notices.loadActiveData();
  },

  /** The sections are asked for until they have come. */
  reloadNotices: (): Promise<void> => (section ? notices.loadActiveData() : notices.loadActiveSectionData()),

  async loadActiveData() {
    if (!section) return;
    const load = ++latest;
    const { USERID: user_id, USERTYPE, DEPARTID } = VekApi.getLoginUser();
    const isBoss = String(USERTYPE) === '0';
    const { success, data, error, msg } = await VekApi.invoke('com.kelo.app.brelservice.fashion.VQQueryFashionService', {
      pageindex: 1,
      pagesize: 5,
      user_id,
      group_id: section,
      home_display: 1,
      querySearch: '',
      isBoss: isBoss ? 1 : 0,
      depot_id: isBoss ? '' : DEPARTID,
    });
    // Another section has been chosen meanwhile.
    if (load !== latest) return;
    const rows: ServerRecord[] = success ? [data?.data ?? data].flat().filter((row) => text(row, 'newId')) : [];
    for (const row of rows) listed.set(text(row, 'newId'), row);
    const notice = success ? { text: '暂无数据' } : { text: error || msg || '查询数据失败', state: 'failed' };
    drawPart('notices', rows.length ? rows : [notice], (row) => {
      const time = Vek.getDate(text(row, 'CRDATE'));
      return { time: time && Dates.format(time, 'MM-dd HH:mm'), isUnread: text(row, 'READSTATE') === '0' };
    });
    $('.notices > .load-more').toggleClass('dn', !rows.length);
  },

  checkMore() {
    VekApiUI.openWindow('base', 'companyNotice', { title: '资讯发布', content: 'html/companyNotice/list', group_id: section });
  },

  /** A picture of the carousel knows only the notice's id. */
  onNewClick: (notice: ServerRecord) =>
    openArticle(notice, { content: 'html/companyNotice/detail', params: { new_info: listed.get(text(notice, 'newId')) } }),
});
