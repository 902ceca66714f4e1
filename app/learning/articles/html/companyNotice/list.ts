/*
 * Loads a company setting and then the sections, draws the tabs with the configured one chosen,
 * and creates the list of notices for the group. `firstSection` carries the setting from
 * `loadActiveSectionData` to `drawList`, so loading has to come first. The event `read`, which the
 * detail page sends on the back key, refreshes the list.
 */
import { Dates, definePage, getSystemParameter, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { list, text } from 'kit';
import { openArticle } from '../../../shared/opening';
import type { Place } from '../../_places';
import { reader } from '../../_reader';
import { askSections } from '../../_sections';
import { drawTabs, whenKnown } from '../../_tabs';

const { group_id } = device.page.params;
const companyNotices = 4;
let firstSection = '';

/** The notices of a group, with a tab for each section. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void whenKnown('.list', page.loadActiveSectionData, page.drawList, '暂无栏目数据');
  },

  /** Loads the sections, and the company's setting for the section that is open at first. */
  async loadActiveSectionData(): Promise<RequestResult<Place[]>> {
    let msg = '';
    // Undefined means that the setting couldn't be read: the sections aren't requested then, and
    // the failure's message is returned. An empty setting is no failure and goes on.
    const chosen = await getSystemParameter('1159', '', null, (failure) => (msg = failure));
    if (chosen === undefined) return { success: false, msg, data: [] };
    firstSection = chosen;
    return askSections(companyNotices);
  },

  drawList(sections: Place[]) {
    drawTabs(sections, { chosen: firstSection });
    const notices = list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryFashionService',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize, search: querySearch, tab: type_id }) => ({
        pageindex,
        pagesize,
        ...reader,
        querySearch,
        type_id,
        group_id,
      }),
      fields(notice) {
        // Without a usable date `time` stays empty and isn't formatted. Only a `READSTATE` of '0'
        // counts as unread, so a notice without the field isn't marked.
        const time = Dates.getDate(text(notice, 'CRDATE'));
        return { time: time && Dates.format(time, 'MM-dd HH:mm'), isUnread: text(notice, 'READSTATE') === '0' };
      },
    });
    VekApiUI.addEventCallback('read', notices.refresh);
  },

  onNewClick: (notice: ServerRecord) => openArticle(notice, { content: 'html/companyNotice/detail' }),
});
