/*
 * Tells the mobile app which menus a user may open, as a flat list or arranged in groups. Both
 * calls look up the user named by `userId` and let `grants` choose, so they can't disagree about
 * what is allowed.
 */
import type { Database } from '../data';
import { byId } from '../data/lookup';
import { managerRole, type User } from '../data/people';
import { service } from '../service';

/** The menus that a user may open, in the order in which they show. */
function grants(db: Database, user: User | undefined) {
  // Users of type 3 get the menus of type 0. An unknown user has no type and so matches no menu.
  const type = user?.type === '3' ? '0' : user?.type;
  return db.menus.filter((menu) => menu.userType === type && (!menu.managersOnly || user?.roleIds.includes(managerRole)));
}

const entry = ({ code, groupId }: { code: string; groupId: string }) =>
  ({ storeId: code, groupId, storeType: 0, menuAlianName: '', menugrpUrl: '' });

service('mira-service-mobile/api/mobile/menugroup/app/query/user/menu', (ask) =>
  grants(ask.db, byId(ask.db.users, ask.text('userId'))).map(entry));

service('mira-service-mobile/api/mobile/menugroup/app/query/menu', (ask) => {
  const granted = grants(ask.db, byId(ask.db.users, ask.text('userId')));
  const parent = ask.text('parentId');
  // A parent of "-1" asks for all groups, another value for the group with that id. Groups without
  // a granted menu drop out before `orderIndex` is counted, so the numbers have no gaps.
  return ask.db.menuGroups
    .filter(({ id }) => (parent === '-1' || parent === id) && granted.some((menu) => menu.groupId === id))
    .map(({ id, name }, at) => ({
      groupId: id,
      groupName: name,
      groupParentId: '-1',
      orderIndex: at + 1,
      item: granted.filter((menu) => menu.groupId === id).map(entry),
    }));
});
