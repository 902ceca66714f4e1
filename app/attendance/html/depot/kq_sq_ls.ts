/*
 * Lists the user's own applications, all of them or the pending ones, and opens the tapped one.
 * ready() sets reload, so refresh() can't be called before it.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { listApplications } from '../../_applications';
import { openSpecial } from '../../_openers';
import { specialService } from '../../_services';
import { depotId, userId } from '../../_user';

let reload: () => void;

/** The user's own applications for special attendance. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reload = listApplications({
      tabs: { 全部: '', 待审批: '0' },
      service: `${specialService}.QueryPersonalSpeAttAppRecordService`,
      // The list is narrowed to the user and the store, whereas the count is asked for by user
      // alone.
      query: () => ({ user_id: userId, depot_id: depotId }),
      countService: `${specialService}.QueryPersonalPendingApplicaService`,
      countQuery: { user_id: userId },
      stateField: 'STATE',
    });
  },

  refresh: (): void => reload(),
  onItemClick: (application: ServerRecord) => openSpecial(application),
});
