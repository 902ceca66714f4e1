import { definePage, type ServerRecord, VekApiUI } from 'core';
import { flag, list, type List, text } from 'kit';
import { clerk_id, operate } from '../../staff/_operation';

/** The user's changes by the role's id: true for a role to assign, false for one to remove. */
const tapped = new Map<string, boolean>();

let roles: List<ServerRecord>;

const idOf = (role: ServerRecord) => text(role, 'ROLE_ID');
const isChecked = (role: ServerRecord) => tapped.get(idOf(role)) ?? flag(role, 'ROLE_SEL');
const assigned = () => roles.records().filter(isChecked).map(idOf);
const listed = (ids: string[]) => JSON.stringify(ids.map((role_id) => ({ user_id: clerk_id, role_id })));

/** Assigns positions to a clerk, and removes them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    roles = list({
      service: 'keloBrelService.service.user.QueryDepotByRoleService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, user_id: clerk_id }),
      fields: (role) => ({ mark: isChecked(role) ? 'checked' : '' }),
    });
  },

  /** The last position can't be removed. */
  toggleRole(role: ServerRecord) {
    if (isChecked(role) && assigned().length < 2) return;
    tapped.set(idOf(role), !isChecked(role));
    roles.update(role);
  },

  async saveRoles() {
    if (!assigned().length) return void VekApiUI.showToast('请选择职位');
    const withdrawn = [...tapped].flatMap(([id, isGiven]) => (isGiven ? [] : id));
    const isDone = await operate('2', {
      service: 'keloBrelService.service.user.UpdateDepotByRoleService',
      params: { v1: listed(assigned()), v2: listed(withdrawn) },
      done: '分配职位成功',
      failed: '分配职位失败',
      repeatable: true,
    });
    // The manager may have changed her own positions, which the home tab shows.
    if (isDone) VekApiUI.sendEvent('onClerkInfoChanged');
  },
});
