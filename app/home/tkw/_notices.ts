import { $, Dates, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { latest, oneOrMany, text } from 'kit';
import { openArticle } from '../../learning/shared/opening';
import { drawPart } from '../_parts';

/** The records of the listed notices, by id. The page of a notice needs them. */
const listed = new Map<string, ServerRecord>();
let section = '';

const readNotices = latest(() => {
  const { USERID: user_id, USERTYPE, DEPARTID } = VekApi.getLoginUser();
  const isBoss = String(USERTYPE) === '0';
  return VekApi.invoke('com.kelo.app.brelservice.fashion.VQQueryFashionService', {
    pageindex: 1,
    pagesize: 5,
    user_id,
    group_id: section,
    home_display: 1,
    querySearch: '',
    isBoss: isBoss ? 1 : 0,
    depot_id: isBoss ? '' : DEPARTID,
  });
});

/** The newest notices of the company, by section. */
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

  /** Loads the notices, and before them the sections if they are still missing. */
  reloadNotices: (): Promise<void> => (section ? notices.loadActiveData() : notices.loadActiveSectionData()),

  async loadActiveData() {
    if (!section) return;
    const result = await readNotices();
    if (!result) return;
    const { success, data, error, msg } = result;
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

  /** If the notice was opened from the carousel it has only an id, so its record is looked up in `listed`. */
  onNewClick: (notice: ServerRecord) =>
    openArticle(notice, { content: 'html/companyNotice/detail', params: { new_info: listed.get(text(notice, 'newId')) } }),
});
