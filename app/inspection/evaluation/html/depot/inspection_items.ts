import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, save, text, worded } from 'kit';
import { openReport } from '../../_months';

/** One item to evaluate. */
type InspectionItem = ServerRecord;

const { depot_id } = device.page.params;
const visit = { depot_id, user_id: VekApi.getLoginUser().USERID };
const services = 'com.kelo.app.service_ckdepot';

const isFilled = (item: InspectionItem) => ['已填写', '1'].includes(text(item, 'isWrite'));

let items: List<InspectionItem>;
/** 1 when the report was handed in. */
let log_state = 0;
/** Whether a tap opens the item. In a report that was handed in, items without an evaluation stay empty. */
const leadsOn = (item: InspectionItem) => !log_state || isFilled(item);

/**
 * The items to evaluate at a store. The server keeps one report for each store and inspector, which the inspector hands in here.
 */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    items = list({
      service: worded(`${services}.VqQueryCkDepotDetailService`, '获取巡店项目列表失败'),
      query: visit,
      rows(result) {
        log_state = text(result, 'log_state') === '1' ? 1 : 0;
        return result.data;
      },
      fields: (item, at) => ({
        number: at + 1,
        state: isFilled(item) ? '1' : '0',
        isFilled: isFilled(item),
        isOpen: !isFilled(item),
        leadsOn: leadsOn(item),
      }),
      loaded({ rows }) {
        $('.count').text(rows.filter(isFilled).length);
        $('.foot-bar')
          .toggleClass('dn', !rows.length)
          .find('.btn')
          .toggleClass('dn', log_state === 1);
      },
    });
  },

  /** Called after an evaluation was saved. */
  refresh() {
    $('.foot-bar').addClass('dn');
    items.reload();
  },

  onDetailItemClick(item: InspectionItem) {
    if (!leadsOn(item)) return;
    VekApiUI.openWindow('base', 'inspection_item', {
      title: '巡店内容',
      content: 'html/depot/inspection_item',
      depot_id,
      detail_id: text(item, 'id'),
      name: text(item, 'name'),
      index: String(items.records().indexOf(item) + 1),
      log_state,
    });
  },

  async onCommitInspect() {
    if (!items.records().some(isFilled)) return void VekApiUI.showToast('请先填写巡店内容,再提交报告');
    const committed = await save({
      service: `${services}.VqUpdateCkDepotLogService`,
      params: visit,
      confirm: { title: '提示', showHead: true, msg: '提交后不能修改，确定提交?' },
      failed: '提交巡店报告失败',
    });
    if (!committed) return;
    VekApiUI.sendEvent('onCommitInspect', {});
    openReport({ id: text(committed.data, 'log_id') }, { depot_id, closePreWin: true });
  },
});
