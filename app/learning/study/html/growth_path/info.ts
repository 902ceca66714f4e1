/*
 * Lists the stages of the path given by path_id for the logged-in user and turns each server
 * record into the icon, label and progress shown. ready() creates the list and keeps it in stages,
 * whose refresh then answers the 'onRefreshList' event, which more_path sends on its back key. A
 * tap opens the stage's group window, or shows a hint if the stage is locked.
 */
import { definePage, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { type List, list, number, text } from 'kit';

/**
 * The default 0 serves the query. onItemClick hands on the parameter as it came.
 */
const { path_id, my_path = 0 } = device.page.params;
const locked = '2';
const states: Record<string, [icon: string, name: string]> = { 1: ['success', '已通过'], [locked]: ['unable', '未解锁'] };
let stages: List<ServerRecord>;

/** The stages of a growth path. Each stage is unlocked by finishing the one before. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    stages = list({
      service: 'mira-service-mobile/api/mobile/growthpath/app/growthmaterial',
      query: () => ({ userId: VekApi.getLoginUser().USERID, path_id, my_path }),
      fields(stage, index) {
        const state = text(stage, 'GROWTH_STATE');
        // A state other than 1 or 2, also an empty one, shows as in progress.
        const [icon, stateName] = states[state] ?? ['underway', '进行中'];
        const materials = rowsOf(Vek.getVal(stage, 'INFO_LISTS', '1'));
        // With 3 materials of which 2 have STORE_STATE '1', done is 2 and percent about 66.7.
        // Without materials, percent is set to 0, as 0 / 0 would give NaN.
        const done = materials.filter((material) => text(material, 'STORE_STATE') === '1').length;
        return {
          number: index + 1,
          icon: `../../css/home/images/growth_${icon}.png`,
          stateName,
          done,
          all: materials.length,
          percent: materials.length ? (done * 100) / materials.length : 0,
          isNew: number(stage, 'READ_STATE') === 1 && state !== locked,
        };
      },
    });
    VekApiUI.addEventCallback('onRefreshList', stages.refresh);
  },

  onItemClick(stage: ServerRecord) {
    if (text(stage, 'GROWTH_STATE') === locked) return page.onWarn();
    VekApiUI.openWindow('base', 'group_detail', {
      title: text(stage, 'GROUP_NAME'),
      content: 'html/growth_path/group_detail',
      group_id: text(stage, 'GROUP_ID'),
      path_id: text(stage, 'PATH_ID'),
      group_type: 2,
      my_path: device.page.params.my_path,
    });
  },

  onWarn: () => void VekApiUI.showToast('请完成此前全部关卡'),

  onRightBtnClick: () => VekApiUI.openWindow('base', 'more_path', { title: '更多方案', content: 'html/growth_path/more_path' }),

  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
