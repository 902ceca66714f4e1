import { askRoles, definePage, sendVipSms, VekApiUI } from 'core';
import { text } from 'kit';
import { phoneOf } from '../../../_facts';
import { clerkOf, factsLine } from '../../../shared/memberRow';
import { selection } from '../../../shared/selection';
import { chooseFilter } from '../../_memberList';
import { showCategories } from '../../categories/_categories';

/** The store's members, as far as the user's role lets him see them. */
export const page = definePage({
  ready() {
    showCategories({
      menu_type: 1,
      window: 'vip-manage',
      content: 'html/vip/vip_manage',
      async getKeys() {
        const roles = await askRoles();
        return { ...roles, data: { role_id: text(roles.data[0], 'role_id') } };
      },
      fields: (member) => ({ more: factsLine(clerkOf(member)) }),
      choosing: { isOfLoadedRows: true, action: (count) => (count ? `发短信（${count}）` : '发短信') },
    });
  },

  toChooseFilter: (): unknown => chooseFilter('html/vip/vip_filter'),

  /** The page of the message tells how many of them have no number. */
  actOnChosen() {
    const members = selection.getTicked().filter((member) => text(member, 'vip_id'));
    if (!members.length) return void VekApiUI.showToast('请先选择会员');
    void sendVipSms(members.map((member) => text(member, 'vip_id')).join(), members.map(phoneOf).filter(Boolean).join());
  },
});
