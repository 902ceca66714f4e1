/*
 * Lists questionnaires under three tabs with a search box, and opens the tapped one with its
 * states. `feedback_state` is shared: a tab sets it and reloads, and the query reads it for every
 * request. Pulling and the `backRefresh` event, which the details page sends after saving, go
 * through the same `refresh`, so the current tab is kept but the search is cleared.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { dayOf, list, type List, onPull, shortTime, text } from 'kit';

const tabs = { 全部: 0, 未反馈: 2, 已反馈: 1 };
const box = () => $<HTMLInputElement>('.ipt');

let feedback_state = tabs.全部;
let questionnaires: List<ServerRecord> | undefined;

/** The company's questionnaires for its staff. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: Object.entries(tabs).map(([name, state]) => ({ name, state })),
      onTabClick(_tab, _pane, { state }) {
        feedback_state = state;
        page.refresh();
      },
    });
    questionnaires = list({
      service: 'mira-service-mobile/api/mobile/questionnaire/app/query',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize, search: query_search }) => ({
        pageindex,
        pagesize,
        query_search,
        feedback_state,
      }),
      fields: (one) => ({
        period: [text(one, 'BEG_DATE'), text(one, 'END_DATE')].map((day) => shortTime(dayOf(day))).join(' 至 '),
        hasEnded: text(one, 'TIME_STATE') === '2',
        // The mark has no colour once the questionnaire has ended, because it can't be answered any more.
        look: text(one, 'TIME_STATE') === '2' ? '' : 'waiting',
        isOpen: text(one, 'FEEDBACK_STATE') === '2',
      }),
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('backRefresh', page.refresh);
  },

  refresh() {
    // The strip chooses its first tab before the list exists.
    if (!questionnaires) return;
    // The value is set by script, which fires no `input` event of its own.
    box().val('').trigger('input');
    questionnaires.reload();
  },

  doSearch() {
    // " abc " becomes "ABC" in the box itself, before the reload takes the search from there.
    box().val(String(box().val()).trim().toUpperCase());
    questionnaires!.reload();
  },

  onListItemClick(one: ServerRecord) {
    const question_id = text(one, 'QUESTIONNAIRE_ID');
    if (!question_id) return;
    // The details page decides by these two whether it can be filled in: "2" and "1" leave it
    // open, "2" and "2" lock it.
    const states = { state: text(one, 'FEEDBACK_STATE'), item_state: text(one, 'TIME_STATE') };
    const params = { title: '问卷调研详情', content: 'html/questionnaire/dy_details', question_id, ...states };
    VekApiUI.openWindow('base', 'activity_pk_info', params);
  },
});
