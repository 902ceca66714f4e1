// The parts that all pages about sales and targets share: a summary, and a ranking of the store's clerks. Pages import
// `_sales.css`.
import { $, byRole, html, type RequestResult, type ServerRecord, Vek, VekApi } from 'core';
import { draw, flag, number, oneOrMany, rowsOf, text, worded } from 'kit';
import { recordOfPeriod } from './_period';
import rankingMarkup from './_ranking.html';
import summaryMarkup from './_sales.html';

export const failure = '查询导购的业绩失败';

/** Asks for the user's own sales with "0", or for the store's with "1". By default a manager sees the store's sales. */
export function askAs(given: string, ask: (role: string) => Promise<RequestResult>): Promise<RequestResult> {
  const askAndShow = (role: string) => {
    $('.whose').text(role === '1' ? '本店业绩' : '我的业绩');
    return ask(role);
  };
  return ['0', '1'].includes(given) ? askAndShow(given) : byRole((isManager) => askAndShow(isManager ? '1' : '0'));
}

/** Asks a service for the user's or the store's sales, by the page's parameter `role_id`. */
export const ofRole = (service: string) => (params: ServerRecord) => {
  const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
  return askAs(text(device.page.params, 'role_id'), (role_id) =>
    worded(service, failure)({ user_id, depot_id, role_id, ...params }),
  );
};

type Ask = (params: ServerRecord) => Promise<RequestResult>;

interface Summary {
  service: Ask;
  query: () => ServerRecord;
  /** The names of the blocks. */
  names: string[];
  /** Finds the record of each block in the reply. */
  blocks?: (data: unknown) => (ServerRecord | undefined)[];
  /** The index of the block whose rate of completion is shown. */
  rated?: number;
  /** The label of the user's own place. The place itself comes with the ranking. */
  standing?: string;
}

/** The measures, each in a row of its own: three large sums don't fit beside each other. */
const measures = { 目标: 'plan_sums', 已售: 'bill_ssum', 差额: 'differ' };
const cellsOf = (words: string[]) => words.map((one) => html`<div class="common-list-item-col">${one}</div>`);

export function showSummary({ service, query, names, blocks = oneOrMany, rated = 0, standing = '排名' }: Summary): void {
  $('.period-bar').after(summaryMarkup);
  $('.standing-name').text(standing);
  recordOfPeriod({
    at: '.summary',
    row: 'summary',
    query,
    async service(params) {
      const result = await service(params);
      return { ...result, data: { blocks: blocks(result.data) } };
    },
    fields: (shown) => ({
      rate: `${text(shown.blocks[rated], 'percents') || 0}%`,
      width: Math.max(0, number(shown.blocks[rated], 'percents')),
      rated: names.length > 1 ? names[rated] : '',
      heads: html`${cellsOf(names)}`,
    }),
    loaded(shown) {
      const rows = Object.entries(measures).map(([name, field]) => ({
        name,
        cells: html`${cellsOf(names.map((_, at) => text(shown.blocks[at], field)))}`,
      }));
      draw('.blocks', 'block', rows);
    },
  });
}

interface Ranking {
  service: Ask;
  query: () => ServerRecord;
  /** The text with a clerk's amount. `hasTotal` adds a row with the totals. */
  amount?: (clerk: ServerRecord) => string | number;
  hasTotal?: boolean;
}

const orDash = (value: number, unit = '') => (value ? `${value}${unit}` : '-');

/** Ranks the store's clerks by their sales. The returned function loads the ranking anew. */
export function showRanking({ service, query, hasTotal = true, ...given }: Ranking): () => void {
  const amount = given.amount ?? ((clerk) => orDash(number(clerk, 'bill_ssum')));
  const sum = (clerks: ServerRecord[], name: string) =>
    Vek.getFloatValue(clerks.reduce((all, clerk) => all + number(clerk, name), 0));

  function drawClerks(clerks: ServerRecord[]): void {
    if (!clerks.length) return void $('.ranking .rows').html('<div class="nodata">暂无数据</div>');
    const rows = clerks.map((clerk) => ({
      user_name: text(clerk, 'user_name'),
      state: flag(clerk, 'IS_SELECTED') ? 'cur_clerk' : '',
      pieces: orDash(number(clerk, 'bill_num')),
      amount: amount(clerk),
      share: orDash(number(clerk, 'percent'), '%'),
      width: Math.max(0, number(clerk, 'percent')),
    }));
    const total = { user_name: '合计', state: 'total', share: '100%', width: 100 };
    const sums = { pieces: sum(clerks, 'bill_num'), amount: sum(clerks, 'bill_ssum') };
    draw('.ranking .rows', 'rank_tmpl', hasTotal ? [...rows, { ...total, ...sums }] : rows, ({ width }) => ({ width }));
  }

  $(document.body).append(rankingMarkup);
  return recordOfPeriod({
    at: '.ranking',
    row: 'ranking',
    empty: '暂无数据',
    query,
    service,
    loaded(reply) {
      const place = text(reply, 'top');
      $('.standing').text(place).parent().toggleClass('dn', !place);
      drawClerks(rowsOf(Vek.getVal(reply, 'list', '1')));
    },
  });
}
