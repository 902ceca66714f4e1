import { $, definePage, type ServerRecord, VekApi, Vek, VekApiUI } from 'core';
import { draw, list, type List, number, onPull, recordOf, text } from 'kit';
import { withPosition } from '../../../shared/nearbyStores';
import { clocksOf } from '../../_clocks';
import { createReportMonths, openReport } from '../../_months';

const { USERID: user_id, USERNAME, USERPHOTO } = VekApi.getLoginUser();
const services = 'com.kelo.app.service_ckdepot';
/** The texts that the server sends where it knows nothing. */
const unknown = ['', '该店铺地址坐标不明确', '无巡店记录'];
const known = (store: ServerRecord, name: string) => (unknown.includes(text(store, name)) ? '--' : text(store, name));

let stores: List<ServerRecord> | undefined;

const months = createReportMonths({
  service: `${services}.VQQueryUserCkLogSignedService`,
  params: (day) => ({ user_id, queryDate: day.slice(0, 7) }),
  failure: '获取签到记录失败',
  reports: (reply) => Vek.getVal(reply, 'signedList', '1'),
  fields: clocksOf,
  loaded: (reply) => page.showUser(Vek.getVal(reply, 'user', '1')),
});

/** An inspector's home page: the stores in her charge, where she clocks in and evaluates, and her reports by month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.showUser(undefined);
    // The first tab is chosen before there is a list. The list then loads by itself.
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [
        { name: '管辖店铺', attr: { type: '0' } },
        { name: '巡店记录', attr: { type: '1' } },
      ],
      onTabClick: (tab) => ($(tab).attr('type') === '1' ? void months.show() : page.refresh()),
    });
    stores = list({
      service: withPosition(`${services}.VqQueryUserDepotService`),
      at: '.stores',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search }) => ({ pageindex, pagesize, user_id, checkName: search }),
      fields(store) {
        const [lastCheckDate, ofAnybody] = [known(store, 'lastCheckDate'), text(store, 'lastCkDepotDate')];
        return { distance: known(store, 'distance'), lastCheckDate, ofOthers: ofAnybody !== lastCheckDate && ofAnybody };
      },
    });
    // The number of visits stands above both tabs, so the month is loaded at once.
    void months.show();
    onPull(() => ($('.calendar').is(':visible') ? months.renew() : page.refresh()));
    VekApiUI.addEventCallback('onCommitInspect', () => {
      months.renew();
      page.refresh();
    });
  },

  /** Loads the stores anew, from where the phone is now. */
  refresh: () => stores?.reload(),

  doSearch() {
    $('.ipt')
      .val((_, typed) => typed.trim())
      .trigger('input');
    page.refresh();
  },

  /** Shows the inspector with the number of her visits in the shown month. An unknown number is shown as "-", not as 0. */
  showUser(user: unknown) {
    const found = recordOf(user);
    draw('.user', 'user', {
      user_name: text(found, 'user_name') || USERNAME,
      user_img: found ? text(found, 'user_img') : USERPHOTO,
      count: found ? number(found, 'ckDepot_Count') : '-',
    });
  },

  toAttendWindow(store: ServerRecord) {
    const params = { title: '巡店打卡', content: 'html/OA/depot_attendce', depot_id: text(store, 'department_id') };
    VekApiUI.openWindow('base', 'depot_attendce', params);
  },

  toInspectItemWindow(store: ServerRecord) {
    const params = { title: '巡店项目', content: 'html/depot/inspection_items', depot_id: text(store, 'department_id') };
    device.windows.close('depot_attendce');
    VekApiUI.openWindow('base', 'inspection_items', params);
  },

  toInspectRecord: (report: ServerRecord) => openReport(report, { depot_id: text(report, 'depot_id') }),
});
