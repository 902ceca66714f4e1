/*
 * Lists the daily reports of the stores as posts, and leads from there to reading one or writing
 * today's. The role check started in `ready` decides which service each request of the list goes
 * to, and whether the header gets its button. The filter stores its choice in `depot_type`, which
 * the list's query reads anew for each request. Both kinds of report page open under one window
 * name, and `refreshCircle` makes the list refresh through an event named after this window.
 */
import { $, checkStoreManager, definePage, onVekOpClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { dayOf, Header, type List, oneAtATime, request, recordOf, rowsOf, text, today } from 'kit';
import { circle, ofAll, ofManagers, unshared } from '../../_circle';

const { USERID: user_id, DEPARTID: ownStore } = VekApi.getLoginUser();
const title = '销售圈(店铺日报)';
const openReport = (content: string, params: ServerRecord) =>
  VekApiUI.openWindow('base', 'sale_depot_completion', { title, content: `html/community/${content}`, ...params });

/** "2" for the reports of all stores, "1" for those of the area. */
let depot_type = '2';
let posts: List<ServerRecord>;

/** The daily reports of the stores. A manager writes a new report from here. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const isManager = checkStoreManager();
    posts = circle({
      // The list is built at once, but its requests wait for the role check. Later requests await
      // the same promise, so the role is asked for once.
      service: async (asked) =>
        (await isManager)
          ? request(ofManagers, { ...asked, user_id, department_id: ownStore })
          : request(ofAll, { ...asked, depot_id: ownStore }),
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, type: depot_type }),
      open: page.toDepotDetails,
    });
    const { window: own, frame } = device.page;
    VekApiUI.addEventCallback(`refresh_${own}`, () => posts.refresh(), own, frame);
    void page.showArea();
    if (await isManager) Header.setButton({ rightBtnIcon: 'icon-f311' });
  },

  async showArea() {
    const { success, data } = await request('keloBrelService.depotsale.QueryCityDownService', { depot_id: ownStore });
    // A failed request or a missing name leaves the area hidden, without a message.
    const area = success ? text(recordOf(data), 'area_name') : '';
    if (area) $('.areas .dn').text(area).removeClass('dn');
  },

  depotFilterItemClick(_record: unknown, item: HTMLElement) {
    if (item.matches('.checked')) return;
    onVekOpClick(item);
    // This has to come before the reload, whose query reads `depot_type`.
    depot_type = item.getAttribute('val')!;
    posts.reload();
  },

  onRightBtnClick: oneAtATime(async () => {
    VekApiUI.loader.show();
    const result = await request('com.kelo.service.comment.JudgeDailyService', { depot_id: ownStore });
    if (!result.success) return void VekApiUI.showToast('查询失败');
    // A row in the answer is a report already sent today. After a failed check nothing opens
    // either, as it isn't known whether one exists.
    if (rowsOf(result).length) return void VekApiUI.showToast('今日日报已经发送过了');
    openReport('sale_depot_completionold', { rightBtnIcon: 'icon-f005' });
  }),

  toDepotDetails(report: ServerRecord) {
    const [sid, depot_id, date] = [text(report, 'id'), text(report, 'depot_id'), dayOf(Vek.getVal(report, 'days', '1'))];
    if (!sid) return void VekApiUI.showToast('日报数据异常，获取日报编号失败');
    if (!depot_id) return void VekApiUI.showToast('日报数据异常，获取店铺编号失败');
    if (!date) return void VekApiUI.showToast('日报数据异常，获取日期失败');
    // An unshared report of an earlier day gets the button too, but with `canShare` false, so a
    // tap there only explains the refusal.
    openReport('sale_depot_completion', {
      sid,
      depot_id,
      date,
      action: 'edit',
      depot_name: text(report, 'depot_name'),
      // A report can be shared only on its own day.
      ...(text(report, 'state') === unshared && { rightBtnText: '分享', canShare: date === today() }),
    });
  },
});
