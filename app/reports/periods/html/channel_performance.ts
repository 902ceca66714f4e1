import { $, definePage, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, number, recordOf, rowsOf, text, worded } from 'kit';
import { listOfPeriod, periodKeys, showPeriod } from '../_period';
import { day, month, type PeriodKind, week, year } from '../_periodKinds';
import { askAs, failure, showRanking, showSummary } from '../_sales';

const { params } = device.page;
const dateType = text(params, 'dateType') || '1';
const roleId = text(params, 'roleId');

/** The kinds of periods by the server's date types, with the names of the blocks in the summary. */
const kinds: Record<string, [PeriodKind, ...names: string[]]> = {
  1: [day, '当日', '当月'],
  2: [week, '当周', '当月'],
  3: [month, '当月'],
  5: [year, '全年'],
};
const [kind, ...names] = kinds[dateType] ?? kinds[1]!;

/** The channel whose clerks are ranked; empty for all channels. */
let queryType = '';
let reloadRanking: () => void;

const ask = (what: string) => (asked: ServerRecord) =>
  askAs(roleId, (role) => {
    const service = `mira-service-mobile/api/mobile/allchannelsperfor/sub/${what}`;
    return worded(service, failure)({ ...asked, roleId: role });
  });

/** The sales and targets of all channels together. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showPeriod(kind, text(params, 'date'));
    showSummary({
      service: ask('quota'),
      query: page.getParams,
      names,
      blocks: page.blocksOf,
      rated: names.length - 1,
      standing: '年排名',
    });
    $('.channels-title').text(roleId === '0' ? '导购各渠道业绩完成情况' : '门店各渠道业绩完成情况');
    listOfPeriod({
      service: ask('completion'),
      query: page.getParams,
      at: '.channels',
      row: 'channel_tmpl',
      fields: (channel) => ({ pieces: number(channel, 'BILL_NUM'), amount: number(channel, 'BILL_FSUMS') }),
    });
    reloadRanking = showRanking({
      service: ask('top'),
      query: () => ({ ...page.getParams(), queryType }),
      amount: (clerk) => text(clerk, 'bill_fsums'),
      hasTotal: false,
    });
    draw($('<div>').insertAfter('.clerks > .card-head'), 'filter');
  },

  getParams(): ServerRecord {
    const { USERID: userId, DEPARTID: depotId } = VekApi.getLoginUser();
    return { dateType, userId, depotId, ...periodKeys() };
  },

  /** The records of the two blocks. A single record in a list belongs to the last block; one outside a list belongs to both. */
  blocksOf(data: unknown): (ServerRecord | undefined)[] {
    const rows = rowsOf(data);
    const [first, last] = rows.length === 1 ? [undefined, rows[0]] : rows.length ? rows : [recordOf(data), recordOf(data)];
    return names.length > 1 ? [first, last] : [last];
  },

  onStateItemClick(_: unknown, item: HTMLElement) {
    onVekOpClick(item);
    queryType = item.getAttribute('val')!;
    reloadRanking();
  },

  toChannelDetail(channel: ServerRecord) {
    VekApiUI.openWindow('base', `performance_complete${Date.now()}`, {
      title: dateType === '1' ? '订单列表' : '每日业绩完成情况',
      content: 'html/performance_complete',
      datas: { ...page.getParams(), queryType: text(channel, 'TYPE_ID'), roleId },
      roleId,
    });
  },
});
