/*
 * Serves growth paths with their stages, learning tasks with their materials, and the number of
 * pending tasks. The handlers work out no progress of their own: they ask the progress helpers on
 * each call and shape the outcome into rows, which carry the kind "2" for a path's stage and "0"
 * for a task. The one write made directly here notes in db.growthReads that a user has opened a
 * material of a path.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { isDone, materialsOf, pendingTasks, stagesOf, tasksOf, unreadOf } from '../progress';
import { lessonRow, materialRow } from '../rows';
import { keysOf } from '../../whose';

const growth = 'mira-service-mobile/api/mobile/growthpath';

/** The growth path that a call names. If it names none, the user's own plan. */
const askedPath = ({ db, user, text }: Ask) =>
  text('path_id') ? byId(db.growthPaths, text('path_id')) : db.growthPaths.find(({ userIds }) => userIds.includes(user.id));

service(
  `${growth}/app/growthmaterial`,
  { form: 'microservice', ...keysOf('userId path_id? my_path', 'userId group_id search_key path_id? my_path') },
  (ask) => {
    const { db, user, text, matches } = ask;
    // The first path stands in only when the call names none and the user has no plan. A path_id
    // that matches nothing stays undefined and gives an empty list, so a wrong id never shows
    // another path.
    const path = askedPath(ask) ?? (text('path_id') ? undefined : db.growthPaths[0]);
    if (!path) return [];
    const unread = unreadOf(db, user.id, path);
    // The states are worked out for the whole path before one stage is picked, since a stage can
    // be locked by those ahead of it. An empty group_id keeps every stage.
    const stages = stagesOf(db, user.id, path).filter(({ id }) => !text('group_id') || id === text('group_id'));
    // Only a call for one particular stage is refused when that stage is locked. The list of the
    // whole path still includes locked stages, with GROWTH_STATE 2.
    if (text('group_id') && stages[0]?.state === '2') throw new Refusal('请完成此前全部关卡');
    // A stage's READ_STATE is 1 as soon as one of its materials is unread. It looks at all
    // materials of the stage, so a search that hides some titles doesn't change it.
    return stages.map((stage) => ({
      PATH_ID: path.id,
      GROUP_ID: stage.id,
      GROUP_NAME: stage.name,
      GROWTH_STATE: Number(stage.state),
      READ_STATE: Number(stage.materialIds.some((id) => unread.includes(id))),
      INFO_LISTS: materialsOf(db, stage)
        .filter(({ title }) => matches(title))
        .map((material) => ({
          ...materialRow(db, user.id, material, { kind: '2', groupId: stage.id, groupName: stage.name }),
          READ_STATE: Number(unread.includes(material.id)),
        })),
    }));
  },
);

service(`${growth}/readGrowthStore`, { form: 'microservice', ...keysOf('path_id group_id info_id') }, ({ db, user, text }) => {
  const [pathId, materialId] = [text('path_id'), text('info_id')];
  // Opening a material again adds nothing, but the same material on another path gets a record of
  // its own.
  const isKnown = db.growthReads.some((one) => one.userId === user.id && one.pathId === pathId && one.materialId === materialId);
  if (!isKnown) db.growthReads.push({ userId: user.id, pathId, materialId });
});

service(`${growth}/app/growthpath`, { form: 'microservice', keys: 'user_id search_key' }, ({ db, user, matches }) =>
  db.growthPaths
    .filter(({ name }) => matches(name))
    .map((path) => ({
      PATH_ID: path.id,
      PATH_NAME: path.name,
      MY_PATH: Number(path.userIds.includes(user.id)),
      // 1 when the user hasn't opened any material of the path.
      READ_STATE: Number(unreadOf(db, user.id, path).length === path.stages.flatMap(({ materialIds }) => materialIds).length),
    })),
);

service(
  'MiraBrelService.clerk.material.QueryClerkMaterialTaskService',
  { form: 'invoke', keys: 'userId depot_id' },
  ({ db, user }) =>
    tasksOf(db, user).map((task) => ({
      GROUP_ID: task.id,
      GROUP_NAME: task.name,
      INFO_LISTS: materialsOf(db, task).map((material) =>
        materialRow(db, user.id, material, { kind: '0', groupId: task.id, groupName: task.name }),
      ),
    })),
);

service(
  'MiraBrelService.service.background.PageQueryLearningTaskMobileService',
  { form: 'invoke', ...keysOf('pageIndex pageSize userId select_type group_id str_search') },
  (ask) => {
    const { db, user, text, matches } = ask;
    // The search covers just the tasks that tasksOf gives for this user, so any other group_id
    // ends in an empty page instead of an error.
    const task = tasksOf(db, user).find(({ id }) => id === text('group_id'));
    const place = { kind: '0', groupId: task?.id ?? '' };
    // With select_type "2" the materials that are done pass, with any other value those that
    // aren't. Both filters run before paging, so pages are cut from the matching materials alone.
    const found = (task ? materialsOf(db, task) : []).filter(
      ({ id, title }) => isDone(db, user.id, id, place) === (text('select_type') === '2') && matches(title),
    );
    return pageOf(ask, found, (material) => ({ ...lessonRow(db, user.id, material, place), GROUP_ID: place.groupId }));
  },
);

service(
  'MiraBrelService.background.learning.QueryLearningPendingTaskNumService',
  { form: 'invoke', keys: 'user_id depot_id learn_type' },
  ({ db, user }) => ({ PENDING: pendingTasks(db, user) }),
);

/** The number on the badge of the home tab's tile. */
service(
  'mira-service-mobile/api/mobile/store/query/material/num',
  { form: 'microservice', keys: 'depotId userId' },
  ({ db, user }) => ({ count: pendingTasks(db, user) }),
);
