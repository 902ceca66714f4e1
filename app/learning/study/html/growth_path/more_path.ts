import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type List, list, number, text } from 'kit';
import { searchInCapitals } from '../../../shared/search';

let paths: List<ServerRecord>;

/** The growth paths that the user can follow. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    paths = list({
      service: 'mira-service-mobile/api/mobile/growthpath/app/growthpath',
      query: ({ search }) => ({ user_id: VekApi.getLoginUser().USERID, search_key: search }),
      fields: (path) => ({ isOwn: number(path, 'MY_PATH') === 1, isNew: number(path, 'READ_STATE') === 1 }),
    });
    VekApiUI.addEventCallback('onRefreshActiveTaskList', paths.refresh);
  },

  /** Closes the path's window and opens it again above this one, so that the back key leads to this page. */
  onItemClick(path: ServerRecord) {
    device.windows.close('growth_path_info');
    VekApiUI.openWindow('base', 'growth_path_info', {
      title: '成长路径',
      content: 'html/growth_path/info',
      path_id: text(path, 'PATH_ID'),
      my_path: text(path, 'MY_PATH'),
      rightBtnText: '更多',
    });
  },

  doSearch: searchInCapitals(() => paths.reload()),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshList'),
});
