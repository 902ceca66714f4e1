import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, oneAtATime, request, rowsOf, text } from 'kit';

export interface CityChooser {
  /** The code of the chosen city; empty for all cities. */
  code(): string;
  /** Shows another city's name for a while. Without `name` it shows the chosen city's name again. */
  showName(name?: string): void;
}

/** Lets the page's `<div class="slide-ico city" tap="onSelectCity">城市</div>` choose one of the cities of the user's stores. */
export function createCityChooser(changed: () => unknown): CityChooser {
  let cities: ServerRecord[] | undefined;
  let chosen: ServerRecord | undefined;
  const code = () => text(chosen, 'department_town');
  const showName = (name = '') => void $('.city').text(name || text(chosen, 'area_name') || '城市');

  definePage({
    onSelectCity: oneAtATime(async () => {
      if (!cities) {
        const { USERID: user_id } = VekApi.getLoginUser();
        const { success, data } = await covered(request('com.kelo.app.service_ckdepot.QueryDepartment_TownService', { user_id }));
        if (!success) return void VekApiUI.showToast('获取城市列表失败');
        cities = [{ area_name: '全部', department_town: '' }, ...rowsOf(data)];
      }
      const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
        textTitle: '请选择城市',
        textData: cities,
        valueName: 'department_town',
        valueTextName: 'area_name',
        textDefault: code(),
        showInput: true,
      });
      if (!choice?.value) return;
      chosen = choice.value;
      showName();
      changed();
    }),
  });

  return { code, showName };
}
