import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, list, type List, money, oneAtATime, request, rowsOf, text } from 'kit';
import { askClerks, type Columns, describeClerk, drawHead, drawPodium, isNewChoice } from '../../../_ranking';
import { depotId, path, userId } from '../../../_services';

const columns: Columns = {
  0: { 销售额: 'saleSums' },
  1: { 新会员: 'newVipNum' },
  2: { 领券: 'couponReceiveNum' },
  3: { 用券: 'couponUsedNum' },
};

/** The counts that are shown beside the sales, as the template "results" names them. */
const counts = ['newVipNum', 'newFanNum', 'bringNewNum', 'couponReceiveNum', 'couponUsedNum', 'saleNums'];

let clerks: List<ServerRecord>;
/** The chosen scheme; empty for all schemes. */
let schemeId = '';
let kind = '0';

/** Compares the rank and the name: colleagues may share a rank, and the server sends no ids. */
const isPlaceOf = (own: ServerRecord, clerk: ServerRecord) =>
  !clerk.isOwn && ['rankId', 'clerkName'].every((field) => text(clerk, field) === text(own, field));

/** The clerks by what the schemes have brought them in a period. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    clerks = list({
      service: (params) => askClerks(`${path}/page/query/analysis/rank/all`, params),
      pageSize: 10,
      query({ page: pageIndex, size: pageSize, dates }) {
        kind = $('.kinds > .active').attr('val')!;
        if (pageIndex === 1) drawHead(columns[kind]!);
        if (isNewChoice()) page.showOwn();
        const period = { startTime: dates.start, endTime: dates.end };
        return { ...period, depotId, pageIndex, pageSize, orderType: 'DESC', schemeId, type: Number(kind), userId };
      },
      row: 'clerk',
      rows: ({ data: { clerks: found, own } }) =>
        found.map((clerk: ServerRecord) => ({ ...clerk, ...(isPlaceOf(own, clerk) && { note: '我的名次' }) })),
      fields: (clerk) => describeClerk(clerk, columns[kind]!),
      loaded(found) {
        drawPodium(found);
        if (found.page === 1) page.showOwn(found.result.data.own);
      },
    });
  },

  /** A figure that isn't known, or not yet, is shown as "-". */
  showOwn(own: ServerRecord = {}) {
    const found = Object.fromEntries(counts.map((name) => [name, text(own, name) || '-']));
    draw('.results', 'results', { ...found, sums: money(text(own, 'saleSums')) });
  },

  onKindClick: () => clerks.reload(),

  getSchemeData: oneAtATime(async () => {
    const paging = { pageIndex: 1, pageSize: 1000000 };
    VekApiUI.loader.show();
    const result = await request(`${path}/query/page/${depotId}/1/1000000`, { depot_id: depotId, ...paging, method_type: 'GET' });
    if (!result.success) return void VekApiUI.showToast(result.msg || '查询数据失败');
    await page.renderSchemeData(rowsOf(result.data));
  }),

  async renderSchemeData(schemes: ServerRecord[]) {
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '筛选拉新方案',
      textData: [{ scheme_name: '全部拉新方案', scheme_id: '' }, ...schemes],
      valueName: 'scheme_id',
      valueTextName: 'scheme_name',
      textDefault: schemeId,
    });
    if (!choice?.value) return;
    schemeId = text(choice.value, 'scheme_id');
    VekApi.data('scheme_id', schemeId);
    $('.scheme-name').text(text(choice.value, 'scheme_name'));
    clerks.reload();
  },
});
