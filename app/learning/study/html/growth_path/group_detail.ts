/*
 * Lists the materials of one group with a search box, and opens the details of the one that is
 * tapped. The same page serves two sources: `group_type` decides which service fills the list.
 */
import { definePage, recordOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { type List, list, request, text } from 'kit';
import { lastRecord, materialFields, openDetails } from '../../_materials';
import { searchInCapitals } from '../../../shared/search';

const { group_id, group_type, path_id, my_path = 0 } = device.page.params;
const growthPath = 'mira-service-mobile/api/mobile/growthpath';
/**
 * The parameter may arrive as a number or as text, so it is compared as text.
 */
const isOfPark = String(group_type) === '1';
/**
 * Set in `ready`. The search reaches it through a function, because it is still undefined while
 * the page is being defined.
 */
let materials: List<ServerRecord>;

/** The materials of a stage in a growth path, or of a group in the learning park. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    materials = list({
      service: isOfPark ? 'MiraBrelService.clerk.material.QueryClerkMaterialStoreService' : `${growthPath}/app/growthmaterial`,
      query: ({ search }) => ({ userId: VekApi.getLoginUser().USERID, group_id, search_key: search, path_id, my_path }),
      row: 'material',
      rows: ({ data }) => Vek.getVal(recordOf(data), 'INFO_LISTS', '1'),
      fields: materialFields,
    });
    VekApiUI.addEventCallback('onRefreshActiveTaskList', materials.refresh);
  },

  openMaterial(material: ServerRecord) {
    openDetails({
      info_id: text(material, 'info_id'),
      record_id: lastRecord(material),
      state: text(material, 'STORE_STATE'),
      learn_type: group_type,
      group_id,
      group_name: text(material, 'group_name'),
      path_id: path_id ?? '',
      max_rate: text(material, 'achieve_accuracy'),
      is_set_top: text(material, 'is_set_top'),
    });
    // Reports the material as read within its path. Nobody waits for the reply, so a failure
    // doesn't keep the details from opening.
    if (path_id) void request(`${growthPath}/readGrowthStore`, { path_id, group_id, info_id: text(material, 'info_id') });
  },

  doSearch: searchInCapitals(() => materials.reload()),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshList'),
});
