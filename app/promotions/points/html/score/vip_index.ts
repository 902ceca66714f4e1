/*
 * Opens the collecting page for the member picked in the shared finder. Her whole record goes
 * along, which saves that page from loading it. A record without an id opens nothing.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { memberFinder } from '../../../_memberFinder';

/** Finds the member for whom the clerk collects points. */
export const page = definePage({
  ready() {
    memberFinder({ open: page.toReceive, pullsAll: true });
  },

  toReceive(member: ServerRecord) {
    const vip_id = text(member, 'vip_id');
    if (!vip_id) return;
    VekApiUI.openWindow('base', 'score_vip_receive', {
      title: '积分领取',
      content: 'html/score/vip_receive',
      vip_id,
      vip_card: text(member, 'card_id'),
      vip_info: member,
    });
  },
});
