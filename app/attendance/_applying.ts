// What the two forms of application have in common. A store manager can't decide on her own, so she appoints somebody.
import { getUserRoles, roleAs, VekApiUI } from 'core';
import { covered, form, text } from 'kit';

/** The form's row for the approver, hidden until the user turns out to manage a store. */
export function createApproverRow(name: string) {
  const row = form.rowOf(name);

  async function loadRoles(isAwaited = true): Promise<string> {
    const roles = await getUserRoles('', null, isAwaited);
    if (!roles) return '';
    row.toggleClass('dn', !roleAs(roles, 'store_manager'));
    return roles.map((role) => text(role, 'role_id')).join();
  }

  let roles = Promise.resolve('');

  return {
    /** For the page's start. Who fills in the form meanwhile needn't wait. */
    load: (): void => void (roles = loadRoles(false)),
    /** The ids of the user's roles. Once they are there the row is as it has to be; a look-up that failed is tried again. */
    roleIds: (): Promise<string> => covered(roles.then((found) => found || (roles = loadRoles()))),
    isMissing: () => !row.hasClass('dn') && !form.value(name),
    toChoosePerson: () => VekApiUI.openWindow('base', 'kq_sq_user', { title: '指定审批人', content: 'html/depot/kq_sq_user' }),
    /** What the chooser calls. */
    getPerson: (person: { id: string; name: string }) => form.fill(name, person.id, person.name),
  };
}
