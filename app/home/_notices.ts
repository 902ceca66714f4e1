/*
 * Shows the first five notices of a chosen section and opens them. Loading the sections picks a
 * tab, choosing a tab stores its id and starts the load of its notices, and the loaded rows are
 * kept by id. The detail page gets its record from there, so an opener needs only an id and a
 * title.
 */
import { $, Dates, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { isWeb } from './_grants';
import { drawPart } from './_parts';

const read = (record: unknown, name: string) => Vek.getVal(record, name, true) ?? '';

/** What was listed, by id: the page of a notice takes it over. */
const listed = new Map<string, ServerRecord>();
/**
 * Kept when the sections are loaded again, so that the same tab is chosen anew.
 */
let section = '';
/**
 * Number of the newest request. If 1 and 2 are both under way, the answer to 1 is dropped even
 * when it comes last.
 */
let latest = 0;

/** The newest company notices, by section. */
export const notices = definePage({
  async loadSections() {
    const result = await VekApi.invoke('keloBrelService.brelservice.QueryFashionGroupBySectionTypeService', { section_type: 4 });
    if (!result.success) return void VekApiUI.showToast(result.error || result.msg || '加载筛选列表失败');
    const groups: ServerRecord[] = [result.data ?? []].flat();
    $('.notices').toggleClass('dn', !groups.length);
    drawPart('sections', groups);
    if (!groups.length) return;
    // Without a match findIndex gives -1, which becomes 0, the first tab. drawPart puts the rows
    // before the template, so a group and its tab share their index.
    const at = Math.max(0, groups.findIndex((group) => String(read(group, 'GROUP_ID')) === section));
    notices.chooseSection(groups[at]!, $('[part="sections"]').children()[at]!);
  },

  chooseSection(group: ServerRecord, tab: HTMLElement) {
    $(tab).addClass('active').siblings().removeClass('active');
    section = String(read(group, 'GROUP_ID'));
    void notices.loadNotices();
  },

  async loadNotices() {
    const load = ++latest;
    const { USERID: user_id, USERTYPE, DEPARTID } = VekApi.getLoginUser();
    const isBoss = String(USERTYPE) === '0';
    const { success, data, msg } = await VekApi.invoke('com.kelo.app.brelservice.fashion.VQQueryFashionService', {
      pageindex: 1, pagesize: 5, user_id, group_id: section, home_display: 1, querySearch: '',
      isBoss: isBoss ? 1 : 0, depot_id: isBoss ? '' : DEPARTID,
    });
    // Another section has been chosen meanwhile.
    if (load !== latest) return;
    // The list may be wrapped in another `data` or stand alone; a single record becomes a list of
    // one.
    const rows: ServerRecord[] = success ? [data?.data ?? data ?? []].flat() : [];
    for (const row of rows) listed.set(String(read(row, 'newId')), row);
    const notice = success ? { text: '暂无数据' } : { text: msg || '查询数据失败', state: 'failed' };
    drawPart('notices', rows.length ? rows : [notice], (row) => {
      const time = Vek.getDate(read(row, 'CRDATE'));
      return { time: time && Dates.format(time, 'MM-dd HH:mm'), isUnread: String(read(row, 'READSTATE')) === '0' };
    });
  },

  openSection() {
    VekApiUI.openWindow('base', 'companyNotice', { title: '资讯发布', content: 'html/companyNotice/list', group_id: section });
  },

  /** A notice may be no more than a link. */
  openNotice(notice: ServerRecord) {
    const [new_id, title, url] = ['newId', 'newTitle', 'url'].map((name) => String(read(notice, name)));
    const link = url!.replace(/^[\w-]+(\.[\w-]+)+$/, 'http://$&');
    if (!link) {
      VekApiUI.openWindow('base', 'new_detail', { title, content: 'html/companyNotice/detail', new_id, new_info: listed.get(new_id!) });
    } else if (isWeb(link)) {
      VekApiUI.openWindow('base', 'new_detail', { title, content: link, keyBackCall: false });
    } else {
      void VekApiUI.showToast(`无法打开链接：${url}`);
    }
  },
});
