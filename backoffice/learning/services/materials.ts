/*
 * Answers a query for study materials: it filters them by material, group and title, then nests
 * the matches under their groups, with the same untouched progress in every row.
 */
import { service } from '../../server/service';

service(
  'MiraBrelService.clerk.material.QueryClerkMaterialStoreService',
  { form: 'invoke', keys: 'userId group_id search_key info_id? path_id? my_path?' },
  ({ db, text, matches }) => {
    // An empty parameter lets every id through; a filled one has to equal the id.
    const fits = (name: string, id: string) => ['', id].includes(text(name));
    const found = db.materials.filter(
      ({ id, groupId, title }) => fits('info_id', id) && fits('group_id', groupId) && matches(title),
    );
    const groups = db.materialGroups.map(({ id: GROUP_ID, name: GROUP_NAME }) => ({
      GROUP_ID,
      GROUP_NAME,
      INFO_LISTS: found
        .filter(({ groupId }) => groupId === GROUP_ID)
        .map(({ id, title, pinned }) => ({
          info_id: id,
          INFO_TITLE: title,
          GROUP_ID,
          GROUP_NAME,
          IS_SET_TOP: Number(pinned),
          // Nobody has begun to study.
          READ_STATE: 1,
          STORE_STATE: 0,
          LAST_RECORD_ID: '',
          SUBMIT_STATE: '',
          achieve_accuracy: '',
        })),
    }));
    // Groups without a match are dropped, so a search without hits returns an empty list.
    return groups.filter(({ INFO_LISTS }) => INFO_LISTS.length);
  },
);
