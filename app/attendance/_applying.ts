// What the two forms of application have in common. A store manager can't decide on her own application, so she appoints an
// approver.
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
    /** Called when the page starts. The user can fill in the form meanwhile. */
    load: (): void => void (roles = loadRoles(false)),
    /**
     * Answers the ids of the user's roles. By then the row is shown or hidden as it has to be. If the roles could not be read
     * before, they are asked for again.
     */
    roleIds: (): Promise<string> => covered(roles.then((found) => found || (roles = loadRoles()))),
    isMissing: () => !row.hasClass('dn') && !form.value(name),
    toChoosePerson: () => VekApiUI.openWindow('base', 'kq_sq_user', { title: '指定审批人', content: 'html/depot/kq_sq_user' }),
    /** The page that lists the approvers calls this. */
    getPerson: (person: { id: string; name: string }) => form.fill(name, person.id, person.name),
  };
}
