import { $, definePage, isStoreUser, VekApiUI } from 'core';
import { clerkId, departmentId } from '../../../_invitations';

const group = 'vipInfos';
const frames = ['transferFrame', 'invitingFrame'];
let shown = 0;

/** The results of the invitations, and the members who are expected. A user who looks at all stores sees only the results. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const hasTabs = isStoreUser() || clerkId || departmentId;
    if (hasTabs) {
      $('.tabs').createVekTab({
        tabs: [{ name: '邀约转化' }, { name: '邀约中会员列表' }],
        borderBottom: true,
        onTabSelected: (tab) => page.show($(tab).index()),
      });
    }
    const url = ['invite_transfer', 'invite_vip'].map((name, at) => ({ url: `html/vip/invite/${name}`, frameName: frames[at] }));
    VekApiUI.openPages({ name: group, url, scrollEnabled: false }, undefined, ({ index }) => {
      shown = index;
      $('.vektab').eq(index).not('.active').trigger('click');
    });
  },

  show: (index: number) => device.windows.setGroup(group, { index }),

  /** Called after a double tap on the window's title. */
  onSrcollTopCall: () => void VekApiUI.callFunction(device.page.window, frames[shown]!, 'onSrcollTopCall'),
});
