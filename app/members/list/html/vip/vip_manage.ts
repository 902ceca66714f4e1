import { askRoles, definePage, sendVipSms, VekApiUI } from 'core';
import { text } from 'kit';
import { phoneOf } from '../../../_facts';
import { clerkOf, factsLine } from '../../../shared/memberRow';
import { selection } from '../../../shared/selection';
import { chooseFilter } from '../../_memberList';
import { showCategories } from '../../categories/_categories';

/** The members of the store that the user's role lets him see. */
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

  /** Members without a phone number are handed on too: the page of the message says how many they are. */
  actOnChosen() {
    const members = selection.getTicked().filter((member) => text(member, 'vip_id'));
    if (!members.length) return void VekApiUI.showToast('请先选择会员');
    void sendVipSms(members.map((member) => text(member, 'vip_id')).join(), members.map(phoneOf).filter(Boolean).join());
  },
});
