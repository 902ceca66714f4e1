/*
 * Serves the learning park: groups and areas, searchable lists of materials, their content and
 * files, and a log of study times. Lists are filtered here, while `materialRow` and `lessonRow`
 * add the user's progress. Calls for a single material go through `askedMaterial`, which the
 * answer services use too, so an unknown id gets the same refusal everywhere.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { lessonRow, materialRow } from '../rows';
import type { Material } from '../tables/materials';
import { keysOf } from '../../whose';

export function askedMaterial({ db, text }: Ask): Material {
  const material = byId(db.materials, text('info_id'));
  if (!material) throw new Refusal('该知识已下架');
  return material;
}

/**
 * Encoding the whole path turns its slashes into %2F as well, so the receiver has to decode it
 * before use.
 */
const fileRows = ({ files }: Material) =>
  files.map(({ id, title, path, size }) => ({
    ATTACHMENT_ID: id,
    ATTACHMENT_TITLE: title,
    ATTACHMENT_URL: encodeURIComponent(path),
    FSIZE: size,
  }));

service(
  'MiraBrelService.clerk.material.QueryClerkMaterialStoreService',
  { form: 'invoke', ...keysOf('userId group_id search_key info_id? path_id? my_path?') },
  ({ db, user, text, matches }) => {
    const fits = (name: string, id: string) => ['', id].includes(text(name));
    const found = db.materials.filter(
      ({ id, groupId, title }) => fits('info_id', id) && fits('group_id', groupId) && matches(title),
    );
    // Progress is read with kind "1", for which `recordsOf` ignores the group. Groups without a
    // matching material are left out at the end.
    return db.materialGroups
      .map(({ id: groupId, name: groupName }) => ({
        GROUP_ID: groupId,
        GROUP_NAME: groupName,
        INFO_LISTS: found
          .filter((material) => material.groupId === groupId)
          .map((material) => materialRow(db, user.id, material, { kind: '1', groupId, groupName })),
      }))
      .filter(({ INFO_LISTS }) => INFO_LISTS.length);
  },
);

// Areas keep the order in which they first appear, and their ids follow from that: the first is
// 5201, the second 5202. Reordering the groups can therefore change an area's id.
service(
  'mira-service-mobile/api/mobile/learninggroup/app/query/learninggroup',
  { form: 'microservice', keys: 'userId state group_type' },
  ({ db }) =>
    [...new Set(db.materialGroups.map(({ area }) => area))].map((area, at) => ({
      CLASSIFY_ID: String(5201 + at),
      CLASSIFY_NAME: area,
      subList: db.materialGroups
        .filter((group) => group.area === area)
        .map(({ id, name, icon }) => ({ GROUP_ID: id, GROUP_NAME: name, ICON_IMG: icon || null })),
    })),
);

/** The grades that clerks can reach, the lowest first. */
service('MiraBrelService.background.questions.QueryClerkClassesService', { form: 'invoke', keys: '' }, ({ db }) => {
  // The map holds one entry for each level that some user has reached; if the names differ, the
  // last one read stays.
  const grades = new Map(db.users.flatMap(({ grades: reached }) => reached.map(({ level, name }) => [level, name])));
  // Sorts by number, because as text level 10 would come before level 2.
  return [...grades].sort(([a], [b]) => a - b).map(([level, NAME]) => ({ CODE: String(level), NAME }));
});

service(
  'MiraBrelService.service.background.PageQueryLearningStoreMobileService',
  { form: 'invoke', ...keysOf('pageIndex pageSize user_id clerk_level group_id str_search') },
  (ask) => {
    const { db, user, text } = ask;
    const level = text('clerk_level');
    // No level means no filter, while "0" asks for the materials whose own level is "".
    const found = db.materials.filter(
      (one) =>
        one.groupId === text('group_id') && (!level || one.level === (level === '0' ? '' : level)) && ask.matches(one.title),
    );
    // The empty group does no harm, as records of kind "1" are found without it.
    return pageOf(ask, found, (material) => lessonRow(db, user.id, material, { kind: '1', groupId: '' }));
  },
);

service(
  'MiraBrelService.background.learning.QueryLearningStoreService',
  { form: 'invoke', ...keysOf('info_id user_id') },
  (ask) => {
    const material = askedMaterial(ask);
    return {
      INFO_ID: material.id,
      INFO_TITLE: material.title,
      SUBHEAD_TITLE: material.subtitle,
      CONTENT: encodeURIComponent(material.body),
      IS_SECRET: material.secret ? '1' : '0',
      ANSWER_TIME: material.minutes || '',
      questionCount: material.questions.length,
      attachment: fileRows(material),
    };
  },
);

service(
  'MiraBrelService.clerk.material.QueryClerkMaterialContentService',
  { form: 'invoke', ...keysOf('info_id user_id') },
  (ask) => {
    const material = askedMaterial(ask);
    // The content is JSON inside the reply, with the body encoded once more, so it takes parsing
    // and then decoding to read it.
    return { CONTENT: JSON.stringify({ CONTENT: encodeURIComponent(material.body) }), ATTACHMENT: fileRows(material) };
  },
);

// Each call adds a row, also for a material studied before. An unknown material is refused before
// anything is stored.
service(
  'MiraBrelService.background.learning.InsertLearningStoreRecordService',
  { form: 'invoke', ...keysOf('user_id info_id ref_id type') },
  (ask) => void ask.db.studyMinutes.push({ userId: ask.user.id, materialId: askedMaterial(ask).id, at: now() }),
);
