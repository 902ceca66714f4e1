import { $, byRole, definePage, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, type List, onPull, request, rowsOf } from 'kit';
import { handedIn, showReports } from '../../_reports';

const { DEPARTID: depot_id, USERID = '' } = VekApi.getLoginUser();
const box = () => $('.input-con .ipt');

/** The clerk whose reports are shown, or "" for the whole store. At first it depends on the user's role. */
let clerk: string | undefined;
let reports: List<ServerRecord>;

/** The daily reports of the store's clerks. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reports = showReports({ at: '.reports', service: page.askReports });
    onPull(() => page.doSearch());
  },

  askReports: (params: ServerRecord) =>
    byRole((isManager) => {
      clerk ??= isManager ? '' : USERID;
      return request(handedIn, { ...params, user_id: clerk });
    }),

  doSearch() {
    box().val(String(box().val()).trim().toUpperCase());
    reports.reload();
  },

  /** Loads the clerks when the panel is first opened. After a failure the next opening tries again. */
  async onLoadClerkQueryFilterList() {
    const place = $('.clerks');
    if (place.children().length) return;
    place.html('<div class="load-more loading">正在加载</div>');
    const result = await request('com.kelo.app.service.clerkreport.QueryDepotClerkService', { depot_id });
    place.empty();
    if (!result.success) return void VekApiUI.showToast(result.msg || '获取店员失败');
    const clerks = [{ USER_ID: '', USER_NAME: '全部' }, ...rowsOf(result)];
    draw(place, 'clerk', clerks, ({ USER_ID }) => ({ state: String(USER_ID) === clerk ? 'checked' : '' }));
  },

  onTypeOpClick(chosen: ServerRecord, option: HTMLElement) {
    onVekOpClick(option);
    $('.input-con .slide-ico.dw').trigger('click');
    clerk = String(chosen.USER_ID);
    page.doSearch();
  },
});
