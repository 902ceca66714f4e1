/*
 * Defines what the page can do for members, and puts a new head photo into the rows when one is
 * reported. Actions for one member and for many both go through `onVipOpClick`, so they share one
 * way into `doVipOpClick`.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { doGetVipOpBtns } from '../../shared/actionButtons';
import { doVipOpClick } from '../../shared/actions';
import { memberList } from '../_memberList';
import { chooseBatch } from './_batch';

VekApiUI.addEventCallback('onVipHeadPhotoChange', ({ vip_id, fileUrl }: ServerRecord) => {
  if (!vip_id || !fileUrl) return;
  $(`.row[vip_id="${CSS.escape(vip_id)}"] img`)
    .attr({ src: fileUrl, isload: '1' })
    .show();
});

/** What the member lists of this edition do for one member, and for many at once. */
const operations = definePage({
  // A change of clerk reloads the list and drops the caller's callback. Batch actions pass none
  // and so get the reload too.
  onVipOpClick: (type: string, vip_info: ServerRecord, callback?: () => unknown): Promise<void> =>
    doVipOpClick(type, vip_info, type === 'exclerk' ? memberList.refresh : callback),

  getVipOpBtns: async () => $('<div>').html(await doGetVipOpBtns()),

  call: (member: ServerRecord) => operations.onVipOpClick('phone', member),

  actOnChosen: oneAtATime(async () => {
    const batch = await chooseBatch();
    if (batch) void operations.onVipOpClick(batch.action, batch.members);
  }),
});
