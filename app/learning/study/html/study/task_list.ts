import { $, definePage, onSlideIcoClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, list, rowsOf, text } from 'kit';
import { lastRecord, materialFields, openDetails } from '../../_materials';

const materialsOf = (group: ServerRecord) => rowsOf(Vek.getVal(group, 'INFO_LISTS', '1'));

/** The learning tasks of the user, with the materials of each. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: userId, DEPARTID: depot_id } = VekApi.getLoginUser();
    const tasks = list({
      service: 'MiraBrelService.clerk.material.QueryClerkMaterialTaskService',
      query: () => ({ userId, depot_id }),
      fields(group) {
        const materials = materialsOf(group);
        return { all: materials.length, done: materials.filter((one) => text(one, 'STORE_STATE') === '1').length };
      },
      loaded: ({ list: place }) => page.showMaterials($(place).find('.card')),
    });
    VekApiUI.addEventCallback('onRefreshActiveTaskList', tasks.refresh);
  },

  /** Only the first task is unfolded. */
  showMaterials(cards: JQuery) {
    cards.each(
      (_, card) => void draw($(card).find('.materials'), 'material', materialsOf($(card).data('record')), materialFields),
    );
    cards.first().find('.materials').show().end().find('.slide-ico').addClass('dw');
  },

  toggle: (_group: ServerRecord, head: HTMLElement) => onSlideIcoClick(head),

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
