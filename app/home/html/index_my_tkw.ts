/*
 * Adapts the home tab to an edition with panels, slides and notices. It keeps the base page's
 * parts, replaces `figures` and adds two that load only after login. A chosen date range goes to
 * `chooseDates` before `refresh` loads the parts again.
 */
import '../tkw/_card';
import '../tkw/_outside';
import '../tkw/_shortcuts';
import { basePage, changePage, Vek, VekApiUI } from 'core';
import type { page } from './index_my';
import { isLoggedIn } from '../_viewer';
import { notices } from '../tkw/_notices';
import { chooseDates, panels } from '../tkw/_panels';
import { roleMessages } from '../tkw/_roleMessages';
import { slides } from '../tkw/_slides';

const base = basePage<typeof page>();

function refresh(isAnew?: boolean): void {
  base.refresh(isAnew);
  setTimeout(roleMessages.ZWJS, 7500);
}

function onDateChose(choice: unknown): void {
  const { type, beg_date, end_date } = Vek.getJson(choice);
  chooseDates(String(type), beg_date, end_date);
  refresh();
}

changePage<typeof page>({
  parts: {
    ...base.parts,
    figures: () => panels.hideOthersPanels(),
    slides: () => isLoggedIn() && slides.getIndexBrowers(),
    sections: () => isLoggedIn() && notices.reloadNotices(),
  },

  canPull: false,
  refresh,

  ready() {
    base.ready();
    VekApiUI.addEventCallback('read', () => notices.loadActiveData());
    VekApiUI.addEventCallback('onIndexDateChose', onDateChose);
    void roleMessages.checkRoleMsg();
  },

  onUserlog() {
    // The period is set back to '1' before the reload, so that the parts don't load with dates
    // chosen earlier.
    chooseDates('1');
    base.onUserlog();
  },
});
