import { $, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, latest, onDoubt, recordOf, request } from 'kit';
import { createClerkMonth } from '../../_clerkMonth';
import { countsText } from '../../_counts';
import { firstDate } from '../../_days';
import { openSpecial } from '../../_openers';
import { signService } from '../../_services';
import { depotId } from '../../_user';
import { type ClockRow, openApplication } from '../../_shiftRows';

const { user_id = '', depot_id = '' } = device.page.params;
const clerk = recordOf(device.page.params.attend_user);
const storeId = depot_id || depotId;

const calendar = createClerkMonth({
  user_id,
  depot_id: storeId,
  depotId: depotId && String(depotId) !== '0' ? depotId : depot_id,
  onMove: (month) => page.loadClerkDatas(month),
});
const requestLatest = latest(request);

/** One clerk's month, only to be read. Without `user_id` it is the user's own. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (clerk) page.setUserInfo(`应出勤${countsText(clerk)}`);
    void calendar.setDays(firstDate());
    onDoubt(() => calendar.refresh());
  },

  setUserInfo: (counts: string): void => void draw('.clerk', 'clerk', { ...clerk, hasName: Boolean(clerk), counts }),

  async loadClerkDatas(queryDate: string): Promise<void> {
    // The figures of one month must not stand above another, so they are taken away first.
    $('.counts').text('…');
    const service = `${signService}.VQQueryDepotSignedByUserService`;
    const result = await requestLatest(service, { depotId: storeId, user_id, queryDate });
    if (!result) return;
    page.setUserInfo(result.success ? `应出勤 ${countsText(recordOf(result.data), 0)}` : '');
    if (!result.success)
      $('.counts').append(failureBlock('load-more', { msg: '获取考勤统计失败' }, () => page.loadClerkDatas(queryDate)));
  },

  /** Called after a withdrawal. Loads the same month again, and chooses the day that has today's number. */
  refresh(): Promise<void> {
    const shown = Dates.getDate(calendar.chosenDay())!;
    shown.setDate(Math.min(new Date().getDate(), Dates.getCurMonthRange(shown).days));
    return calendar.setDays(shown, true);
  },

  onClockClick: (row: ClockRow) => openApplication(row),
  onKqItemClick: (special: ServerRecord) => openSpecial(special),
});
