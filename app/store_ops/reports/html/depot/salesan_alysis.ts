import { $, definePage, html, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, Header, list, type List, onNewDay, onPull, recordOf, request, rowsOf, text } from 'kit';
import { periodTabs, periodText } from '../../../shared/periods';

const path = 'mira-service-mobile/api/mobile/clerksale';

/** The two lists: their services, titles, and figures with the headings in the order of the screen. */
const lists = {
  sales: {
    service: `${path}/clerksale`,
    title: '店员销售',
    figures: { BILL_FSUMS: '金额', BUY_NUM: '单数', BILL_NUM: '件数', KDJ: '客单价', KDNUM: '连带' },
  },
  large: {
    service: `${path}/tenthousand`,
    title: '万元单',
    figures: { BILL_FSUMS: '金额', NUMS: '单数', FSUMSSCALE: '金额占比', NUMSCALE: '单数占比' },
  },
};
type Name = keyof typeof lists;
const names = Object.keys(lists) as Name[];

const states = { 全部: '-2', 有销售: '1', 无销售: '0' };
const total = '合计';
const depotId = String(VekApi.getLoginUser().DEPARTID ?? '');

let saleState = states.有销售;

const paramsOf = (dates: { start: string; end: string }, sort: { by: string; raise: string }): ServerRecord => ({
  pageIndex: 1,
  pageSize: 10_000,
  orderColumn: sort.by || '1',
  orderType: sort.raise === '1' ? 0 : 1,
  depotId,
  date: `${dates.start},${dates.end}`,
  saleState,
});

/** The rows, with the totals in a last row. */
function withTotal(result: RequestResult): ServerRecord[] {
  const rows = rowsOf(result);
  const sums = recordOf(Vek.getVal(result.data, 'summary', '1') ?? result._s_?.summary);
  return rows.length ? [...rows, { ...sums, USER_NAME: total, mark_color: '#FFFFFF' }] : [];
}

/** Zeros are left out, so that the other figures are easier to find. */
function figureText(value: string): string {
  if (!Vek.isNumber(value)) return value;
  if (Number(value) === 0) return '';
  return value.includes('.') ? Vek.getFloatValue(value).toFixed(2) : value;
}

/** White stands for "no mark". */
const isMark = (color: string): boolean => /^#[\da-f]{3,8}$/i.test(color) && !/^#f+$/i.test(color);

function cells(name: Name, row: ServerRecord): ServerRecord {
  const figures = Object.keys(lists[name].figures).map((field) => [field, figureText(text(row, field))] as const);
  const shown = figures.map(([field, figure]) => [field, figure && field.endsWith('SCALE') ? `${figure}%` : figure]);
  const color = text(row, 'mark_color');
  return {
    ...Object.fromEntries(shown),
    state: figures.some(([, figure]) => figure) ? 0 : 1,
    kind: text(row, 'USER_NAME') === total ? 'total' : '',
    mark: isMark(color) ? html`<i class="mark" style="color: ${color}"></i>` : '',
  };
}

/** Makes each column as wide as its longest figure, so that no figure breaks. */
function widen(name: Name, rows: ServerRecord[]): void {
  for (const [at, field] of Object.keys(lists[name].figures).entries()) {
    const longest = Math.max(0, ...rows.map((row) => figureText(text(row, field)).length));
    $(`.${name}`)[0]!.style.setProperty(`--figure-${at + 1}`, String(longest));
  }
}

/** A list as a text to paste: the column headings, and a line for each clerk. */
function tableText(name: Name, result: RequestResult): string {
  const { title, figures } = lists[name];
  const rows = withTotal(result).map((row) => [
    text(row, 'USER_NAME'),
    ...Object.keys(figures).map((field) => figureText(text(row, field))),
  ]);
  const lines = [['店员', ...Object.values(figures)], ...(rows.length ? rows : [['暂无数据']])];
  return `\r\n${title}\r\n${lines.map((line) => `${line.map((cell) => `${cell} `).join('')}\r\n`).join('')}\r\n`;
}

/** The data for copying. They are loaded when the period changes, so that sorting the lists later doesn't change the copy. */
let copied: { days: string; tables: Promise<RequestResult[]> };

function loadCopy(): void {
  const dates = { start: VekApiUI._d_begdate!, end: VekApiUI._d_enddate! };
  const tables = names.map((name) => {
    const head = $(`.${name} .order-item.active`);
    const sort = { by: head.attr('val') ?? '', raise: head.find('[raise]').attr('raise') ?? '' };
    return request(lists[name].service, paramsOf(dates, sort));
  });
  copied = { days: periodText(), tables: Promise.all(tables) };
}

let shown: List<ServerRecord>[] = [];

/** The sales of each clerk in the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.showChoice('有销售');
    periodTabs({ changed: loadCopy });
    shown = names.map((name) =>
      list({
        service: lists[name].service,
        at: `.${name} .list`,
        row: name,
        query: ({ dates, sort }) => paramsOf(dates, sort),
        rows: withTotal,
        fields: (row) => cells(name, row),
        loaded: ({ rows }) => widen(name, rows),
      }),
    );
    loadCopy();
    onNewDay(loadCopy);
    onPull(page.refresh);
  },

  refresh() {
    for (const one of shown) one.reload();
    loadCopy();
  },

  async onRightBtnClick() {
    // `type: 0` means that none of the entries stands for dates.
    const items = Object.entries(states).map(([name, value]) => ({ name, value, type: 0 }));
    const menu = { items, value: saleState, name: '_sales_', position: 'topRight', marginRight: 8 };
    const chosen = await VekApiUI.chooseDateType(menu);
    if (!chosen) return;
    saleState = String(chosen.value);
    Header.showChoice(chosen.name);
    page.refresh();
  },

  /** Opens the bills behind a figure, of one clerk or of all. */
  onReportClick(row: ServerRecord, cell: HTMLElement) {
    if (!cell.textContent) return;
    const clerk = text(row, 'USER_NAME') === total ? '' : text(row, 'USER_NAME');
    const { _d_chooseDateType: day, _d_begdate: strday, _d_enddate: benday } = VekApiUI;
    VekApiUI.openWindow('base', 'shop_analysis', {
      title: `${clerk}销售单数明细`,
      content: 'html/depot/shop_analysis',
      orderType: $(cell).closest('.large').length ? '1' : '0',
      date: `${strday},${benday}`,
      depotId,
      userId: clerk && text(row, 'USER_ID'),
      day,
      strday,
      benday,
    });
  },

  async onShareOpClick() {
    const { days, tables } = copied;
    const results = await covered(tables);
    const failed = results.find(({ success }) => !success);
    if (!failed) {
      const text = names.map((name, at) => tableText(name, results[at]!)).join('');
      return VekApiUI.copyText(`日期: ${days.replace(/\s/g, '')}\r\n${text}`);
    }
    loadCopy();
    void VekApiUI.showToast(failed.msg || '查询数据失败');
  },

  help(_record: unknown, _icon: unknown, event: Event) {
    event.stopPropagation();
    void VekApiUI.alertPop({
      title: '说明',
      showHead: true,
      msg: '连带是每单的平均件数。多人合开的单按各自的份额计算，所以单数和件数会有小数。万元单是满一万元的销售单，占比按店员自己的全部销售计算。点数字查看对应的销售单。',
    });
  },
});
