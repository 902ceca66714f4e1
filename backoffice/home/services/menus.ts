/*
 * Builds the app's menu for a user. `grants` picks the menus that the user may open, and the calls
 * return them either as a flat list or as a tree of groups and folders made by `items`. Groups are
 * pruned by what was granted.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { MenuGroup } from '../tables/menus';
import { managerRole } from '../../clerks/tables/people';
import { service, type Ask } from '../../server/service';

/** The menus that the asked user may open, in display order. */
function grants({ db, text }: Ask) {
  const user = byId(db.users, text('userId'));
  // Users of type "3" share the menus of type "0". An unknown user has no type and so matches no
  // menu.
  const type = user?.type === '3' ? '0' : user?.type;
  return db.menus.filter((menu) => menu.userType === type && (!menu.managersOnly || user?.roleIds.includes(managerRole)));
}

type Grant = ReturnType<typeof grants>[number];

/**
 * The menu's code travels in `storeId`; folders carry 0 there and -1 as `storeType`, which tells
 * the two apart.
 */
const entry = ({ code, groupId }: Grant) => ({ storeId: code, groupId, storeType: 0, menuAlianName: '', menugrpUrl: '' });

/** What a group shows to this user: its menus, followed by its folders. */
function items(db: Database, granted: Grant[], { id }: MenuGroup): object[] {
  // Calls itself for each subfolder and stops at one without children, so the parent links must
  // never form a circle.
  const folders = db.menuGroups
    .filter(({ parentId }) => parentId === id)
    .map((folder) => ({
      storeId: 0,
      storeType: -1,
      storeName: folder.name,
      menugrpId: folder.id,
      groupId: folder.id,
      item: items(db, granted, folder),
    }));
  // Folders are filled before they are checked, so one that holds nothing but empty folders
  // disappears too.
  return [...granted.filter(({ groupId }) => groupId === id).map(entry), ...folders.filter(({ item }) => item.length)];
}

service(
  'mira-service-mobile/api/mobile/menugroup/app/query/user/menu',
  { form: 'microservice', keys: 'userId searchstr' },
  (ask) => grants(ask).map(entry),
);

service(
  'mira-service-mobile/api/mobile/menugroup/app/query/menu',
  {
    form: 'microservice',
    keys: 'userId searchstr parentId',
    whose: { parentId: 'anybody: only menus that the caller is granted are shown' },
  },
  (ask) => {
    const granted = grants(ask);
    const parent = ask.text('parentId');
    // "-1" asks for all top groups; any other id gives that group itself. `orderIndex` is set
    // before empty groups drop out, so numbers can skip: with the second of three empty, 1 and 3
    // remain.
    return ask.db.menuGroups
      .filter((group) => (parent === '-1' ? group.parentId === '-1' : group.id === parent))
      .map((group, at) => ({
        groupId: group.id,
        groupName: group.name,
        groupParentId: group.parentId,
        orderIndex: at + 1,
        item: items(ask.db, granted, group),
      }))
      .filter(({ item }) => item.length);
  },
);

/** All menus of a user type, in the old form. */
service('BB5Q', { form: 'invokeOld', keys: 'searchstr end user_type' }, ({ db, text }) =>
  db.menus.filter(({ userType }) => userType === text('user_type')).map(({ code }) => ({ STORE_ID: code })),
);
