/*
 * Ranks clerks by what one scheme brought them, within one store or across the whole country. Each
 * query first records the chosen tab and kind in `asked`; the service address, the table head and
 * the row fields then read that record rather than the live controls, so they agree with the
 * request.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { askClerks, type Columns, describeClerk, drawHead, drawPodium } from '../../../_ranking';
import { depotId, endsOf, path, userId } from '../../../_services';

const { date, schemeId } = device.page.params;

const columns: Columns = {
  0: { 销售额: 'saleSums', 单数: 'saleNums' },
  1: { 新会员: 'newVipNum', 新粉丝: 'newFanNum' },
  2: { 领券: 'couponReceiveNum', 新会员: 'newVipNum' },
  3: { 用券: 'couponUsedNum', 领券: 'couponReceiveNum' },
};
const national = '1';

let clerks: List<ServerRecord>;
let asked = { tab: '0', kind: '0' };

/** The clerks of the store, or of the whole country, by what one scheme has brought them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    clerks = list({
      service: (params) => askClerks(`${path}/page/query/analysis/rank/${asked.tab === national ? 'country' : 'depot'}`, params),
      tabs: { 店内排行: '0', 全国排行: national },
      pageSize: 15,
      query({ page: pageIndex, size: pageSize, tab }) {
        // The service gets its `params` from here, so its address already follows the new tab.
        asked = { tab, kind: $('.kinds > .active').attr('val')! };
        // The head depends on the kind alone, so later pages leave it as it is.
        if (pageIndex === 1) drawHead(columns[asked.kind]!);
        return { pageIndex, pageSize, depotId, ...endsOf(date), orderType: 'desc', schemeId, type: asked.kind, userId };
      },
      row: 'clerk',
      rows: ({ data }) => data.clerks,
      fields: (clerk) => ({
        ...describeClerk(clerk, columns[asked.kind]!),
        store: asked.tab === national && !clerk.isOwn && text(clerk, 'departmentName'),
      }),
      loaded: drawPodium,
    });
  },

  onClickLi: (_kind: string, isNew: boolean) => isNew && clerks.reload(),
});
