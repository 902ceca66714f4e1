/*
 * Lists contests in pages of 15 with a search box, and opens the details of the one that is
 * tapped. The fields of a row are derived from its record: countdown, period, kind and join mark.
 * Searching and pulling reload the list, while joining in the details window sends an event back
 * that changes a single row.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { flag, list, type List, onPull, text } from 'kit';
import { kindOf } from '../../_contest';
import { countdown, periodOf } from '../../_times';

const { USERID: user_id, USERKEY: user_key = '', USERTYPE: user_type = '' } = VekApi.getLoginUser();
const box = () => $<HTMLInputElement>('.ipt');

let contests: List<ServerRecord>;

/** Whether the clerk takes part in a contest, in words. Other users see nothing there. */
function joinMark(contest: ServerRecord): string {
  if (String(user_type) !== '2') return '';
  // `join_type` goes before the flag, because the join event sets only `join_type` and the row's
  // flag may still say 未报名.
  return text(contest, 'comp_obj_type') === '0' && text(contest, 'join_type') === '1' ? '已参赛' : text(contest, 'flag');
}

/** Sales contests between clerks, stores or companies. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    contests = list({
      service: 'MiraBrelService.pkactivity.QueryPkActivityListService',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize, search: query_search }) => ({
        pageindex,
        pagesize,
        user_id,
        user_key,
        user_type,
        query_search,
      }),
      fields: (contest) => {
        const [begin, end] = [text(contest, 'beg_date'), text(contest, 'end_date')];
        const joined = joinMark(contest);
        // Without both dates `countdown` gives undefined; spreading that adds nothing, so the row
        // has no state, label or time.
        return {
          ...countdown(begin, end),
          period: periodOf(begin, end),
          kind: kindOf(contest).label,
          is_set_top: flag(contest, 'is_set_top'),
          joined,
          joinLook: joined === '未报名' ? '' : 'accent',
        };
      },
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('onJoinPkActivity', (id: string) => {
      // The contest may not be among the loaded rows, and then there is nothing to update.
      const joined = contests.records().find((contest) => text(contest, 'comp_act_id') === id);
      if (joined) contests.update(joined, { join_type: '1' });
    });
  },

  doSearch() {
    // The cleaned text goes back into the box before the reload: " ab1 " becomes "AB1".
    box().val(String(box().val()).trim().toUpperCase());
    contests.reload();
  },

  refresh() {
    // Setting a value from code fires no event, so `input` is triggered by hand for whatever
    // listens to the box.
    box().val('').trigger('input');
    contests.reload();
  },

  onListItemClisk(contest: ServerRecord) {
    const comp_act_id = text(contest, 'comp_act_id');
    if (!comp_act_id) return;
    // `act_info` carries the whole row, whose flag the details page falls back on.
    const params = { title: 'PK活动详情', content: 'html/activity/pk_info', comp_act_id, act_info: contest };
    VekApiUI.openWindow('base', 'activity_pk_info', params);
  },
});
