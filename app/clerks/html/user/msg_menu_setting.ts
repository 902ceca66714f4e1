import { Brel, definePage, type MsgMenuItem, VekApiUI } from 'core';
import { because, list, type List, save } from 'kit';
import { typeLook } from '../../../messages/shared/typeLook';

const { MsgMenu } = Brel;
let types: List<MsgMenuItem>;
let hasChanged = false;

/** The types sorted by group. The first type of each group has the group's name as its heading. */
const inGroups = (all: MsgMenuItem[]) =>
  MsgMenu.groups(all).flatMap(({ group_name, items }) => items.map((type, at) => ({ ...type, heading: at ? '' : group_name })));

/** Lets the user choose the kinds of messages and to-dos that she wants to see. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    types = list<MsgMenuItem>({
      service: () => MsgMenu.getUserAllMsgMenus(),
      rows: ({ data }) => inGroups(data),
      fields: (type) => ({
        ...typeLook(type),
        ischeck: type.state === '1' ? 'checked' : '',
        isOn: type.state === '1',
      }),
    });
  },

  async toggleType(type: MsgMenuItem) {
    const state = type.state === '1' ? '0' : '1';
    const params = { msg_type_id: type.msg_type_id, state };
    const service = () => MsgMenu.updateState(params);
    // The list doesn't load anew by itself after a tap in it, so that is done here.
    if (!(await save({ service, params, failed: because('更新失败'), repeatable: true }))) return types.refresh();
    hasChanged = true;
    types.update(type, { state });
    VekApiUI.sendEvent('onMsgMenuStateChange');
  },

  onKeyBackCall() {
    if (hasChanged) VekApiUI.sendEvent('onUserMenuChange');
  },
});
