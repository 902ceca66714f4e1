/*
 * Lists the logged-in user's learning tasks as cards and opens a chosen material. After the list
 * is drawn, its cards go to `showMaterials`, which fills in the material rows. The ids of unfolded
 * tasks live in module state, so they outlast a redraw, such as the one that the refresh event
 * from a detail page sets off.
 */
import { $, definePage, onSlideIcoClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, list, rowsOf, text } from 'kit';
import { lastRecord, materialFields, openDetails } from '../../_materials';

const idOf = (group: ServerRecord) => text(group, 'GROUP_ID');
const materialsOf = (group: ServerRecord) => rowsOf(Vek.getVal(group, 'INFO_LISTS', '1'));
/** The ids of the unfolded tasks. */
let unfolded: Set<string> | undefined;

/** The user's learning tasks, each with its materials. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: userId, DEPARTID: depot_id } = VekApi.getLoginUser();
    const tasks = list({
      service: 'MiraBrelService.clerk.material.QueryClerkMaterialTaskService',
      query: () => ({ userId, depot_id }),
      fields(group) {
        const materials = materialsOf(group);
        // Only the state '1' counts as done: materials with the states 1, 0 and 1 give `all` 3 and
        // `done` 2.
        return { all: materials.length, done: materials.filter((one) => text(one, 'STORE_STATE') === '1').length };
      },
      loaded: ({ list: place }) => page.showMaterials($(place).find('.card')),
    });
    VekApiUI.addEventCallback('onRefreshActiveTaskList', tasks.refresh);
  },

  /** Unfolds the first task at the beginning. Later the tasks stay as the user has left them. */
  showMaterials(cards: JQuery) {
    // The set is made once, on the first call. A task that moves to the front later is therefore
    // not unfolded by itself.
    const open = (unfolded ??= new Set([idOf(cards.first().data('record'))]));
    cards.each((_, card) => {
      const group = $(card).data('record');
      const isOpen = open.has(idOf(group));
      draw($(card).find('.materials'), 'material', materialsOf(group), materialFields).toggle(isOpen);
      $(card).find('.slide-ico').toggleClass('dw', isOpen);
    });
  },

  // Records the new state under the task's id, which is where `showMaterials` looks at the next
  // redraw.
  toggle: (group: ServerRecord, head: HTMLElement) =>
    onSlideIcoClick(head, (isOpen) => void unfolded?.[isOpen ? 'add' : 'delete'](idOf(group))),

  openMaterial: (material: ServerRecord) =>
    openDetails({
      info_id: text(material, 'info_id'),
      record_id: lastRecord(material),
      state: text(material, 'STORE_STATE'),
      learn_type: '0',
      group_id: text(material, 'group_id'),
      group_name: text(material, 'group_name'),
      max_rate: text(material, 'achieve_accuracy'),
    }),

  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
