// What all pages on sales against their target show, with sales.css: whose sales, how they stand, and the store's clerks.
import { $, byRole, html, type RequestResult, type ServerRecord, Vek, VekApi } from 'core';
import { draw, figure, flag, number, oneOrMany, rowsOf, text, worded } from 'kit';
import { recordOfPeriod } from './_period';
import rankingMarkup from './_ranking.html';
import summaryMarkup from './_sales.html';

export const failure = '查询导购的业绩失败';

/** Asks for the user's own sales, "0", or the store's, "1". Where the opener doesn't say, a manager sees the store's. */
export function askAs(given: string, ask: (role: string) => Promise<RequestResult>): Promise<RequestResult> {
  const askAndShow = (role: string) => {
    $('.whose').text(role === '1' ? '本店业绩' : '我的业绩');
    return ask(role);
  };
  return ['0', '1'].includes(given) ? askAndShow(given) : byRole((isManager) => askAndShow(isManager ? '1' : '0'));
}

/** Asks a service as `role_id` of the page says. */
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
  /** What each of its blocks is called. */
  names: string[];
  /** The record of each block. */
  blocks?: (data: unknown) => (ServerRecord | undefined)[];
  /** The block whose rate of completion is shown. */
  rated?: number;
  /** What the viewer's place is called, which the ranking tells. */
  standing?: string;
}

/** A row for each measure: side by side three sums of a whole store would have no room. */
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
        cells: html`${cellsOf(names.map((_, at) => figure(text(shown.blocks[at], field))))}`,
      }));
      draw('.blocks', 'block', rows);
    },
  });
}

interface Ranking {
  service: Ask;
  query: () => ServerRecord;
  /** The amount of a row, and whether the rows are added up. */
  amount?: (clerk: ServerRecord) => string | number;
  hasTotal?: boolean;
}

const orDash = (value: number, unit = '') => (value ? `${figure(value)}${unit}` : '-');

/** The clerks of the store by what they have sold. What is returned asks for them again. */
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
    const sums = { pieces: figure(sum(clerks, 'bill_num')), amount: figure(sum(clerks, 'bill_ssum')) };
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
      $('.standing').text(text(reply, 'top'));
      drawClerks(rowsOf(Vek.getVal(reply, 'list', '1')));
    },
  });
}
