/*
 * Gives a page its list of sales bills, with periods, a search and a total; the page supplies the
 * services, the filter and the paging through `showSales`. The chosen period, its days and the
 * list are module variables, so a page can have one such list. The handlers below change that
 * state first and then reload, and the query reads it afresh each time. The query for the first
 * page also asks for the total, which keeps both under the same filter.
 */
import { $, datesOf, definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { figure, Header, latest, list, type List, number, onNewDay, recordOf, request, rowsOf, text } from 'kit';
import { goodsRow, yuan } from '../_goods';
import markup from './_sales.html';

interface Days {
  start: string;
  end: string;
}

interface Sales {
  rows: string;
  total: string;
  /** The filter that both services are sent. */
  filter(days: Days, search: string): ServerRecord;
  /** The paging that the service of the rows is sent besides. */
  paging(page: number, size: number): ServerRecord;
  /** The period to begin with: "1" today, "2" this week, "3" this month, "4" any days. `days` replaces its usual days. */
  period: string;
  days?: Days;
  fields?(bill: ServerRecord): ServerRecord;
}

const custom = '4';
let chosen: string;
let days: Days;
let bills: List<ServerRecord> | undefined;

/**
 * Does nothing until `showSales` has made the list, so tabs may be given it as their handler
 * before that.
 */
export const reloadSales = (): void => bills?.reload();

/**
 * " ab12 " becomes "AB12".
 */
const asCode = (typed: string) => typed.trim().toUpperCase();
const daysOf = (period: string) => datesOf(period, true) as Days;

/**
 * Writes `days` into the two day buttons, so `days` has to be set before this is called. The
 * buttons show only for period "4".
 */
function showPeriod(period: string): void {
  chosen = period;
  for (const tab of $('.periods .common-tab')) tab.classList.toggle('active', tab.getAttribute('val') === period);
  $('.date-types-txt').toggleClass('dn', period !== custom);
  for (const box of $<HTMLButtonElement>('.date-types-txt button')) box.textContent = days[box.name as keyof Days];
}

function billFields(bill: ServerRecord): ServerRecord {
  // Date and time are separated by a space and go on two lines; a value without a space stays on
  // one.
  const soldAt = text(bill, 'order_setdate').split(' ');
  return {
    soldAt: html`${soldAt.map((part, at) => html`${at > 0 && html`<br>`}${part}`)}`,
    clerk: text(bill, 'clerk_name'),
    lines: html`${rowsOf(Vek.getVal(bill, 'decailist', '1')).map((line) => goodsRow(line))}`,
    due: yuan(bill, 'order_ssums'),
    paid: yuan(bill, 'order_fsums'),
  };
}

/** Adds the periods, the total and the bills to a page that has the search box. */
export function showSales({ rows, total, filter, paging, period, fields, ...given }: Sales): void {
  $(document.body).append(markup);
  days = given.days ?? daysOf(period);
  showPeriod(period);
  // Keeps "today" or "this week" right on a page that stays open past midnight. Days that the user
  // picked herself are left alone.
  onNewDay(() => chosen !== custom && (days = daysOf(chosen)));
  Header.setButton({ rightBtnIcon: 'icon-f012' });
  VekApiUI.addEventCallback('onOrderPaySuccess', reloadSales);

  const failed = html`<button type="button" class="btn small soft" tap="reloadSales">获取失败，点击重试</button>`;
  const readTotal = latest((wanted: ServerRecord) => request(total, wanted));

  async function showTotal(wanted: ServerRecord): Promise<void> {
    const place = $('.total .figure').text('…');
    const result = await readTotal(wanted);
    // There is no result when a later request has overtaken this one. The place is then left for
    // that one to fill.
    if (!result) return;
    const { success, data } = result;
    // A service that is sent a page size puts its answer into a page.
    const sums = recordOf(data?.data ?? data);
    place.html(success ? html`${figure(number(sums, 'BILL_FSUMS'))}<i class="unit">元</i>` : failed);
  }

  bills = list({
    service: rows,
    pageSize: 15,
    query({ page, size, search }) {
      const wanted = filter(days, asCode(search));
      // Further pages have the same filter and so the same total. It isn't awaited, so the rows
      // don't wait for it.
      if (page === 1) void showTotal(wanted);
      return { ...wanted, ...paging(page, size) };
    },
    // The page's own fields come last and replace the usual ones of the same name, such as `paid`
    // or `clerk`.
    fields: (bill) => ({ ...billFields(bill), ...fields?.(bill) }),
  });
}

definePage({
  reloadSales,

  doSearch(typed?: string) {
    const box = $('.input-con .ipt');
    box.val(asCode(typed ?? String(box.val())));
    reloadSales();
  },

  /** Period "4" begins with the days that were chosen last. */
  choosePeriod(_record: unknown, tab: HTMLElement) {
    const period = tab.getAttribute('val')!;
    if (period !== custom) days = daysOf(period);
    showPeriod(period);
    reloadSales();
  },

  // The button's name, "start" or "end", tells which day is replaced; the other one stays. Picking
  // a day under "this week" therefore turns it into period "4". The local `chosen` is the dialog's
  // answer and hides the module's period of that name.
  async chooseDay(_record: unknown, { name }: HTMLButtonElement) {
    const chosen = await VekApiUI.showDateChoose({ type: 'date', date: days[name as keyof Days] });
    if (!chosen?.date) return;
    days = { ...days, [name]: chosen.date };
    showPeriod(custom);
    reloadSales();
  },

  // The detail page gets these four fields as text. A bill that lacks its id or its code opens
  // nothing.
  openOrder(bill: ServerRecord) {
    const names = ['order_id', 'order_code', 'bill_type', 'order_fsums'];
    const params = Object.fromEntries(names.map((name) => [name, text(bill, name)]));
    if (!params.order_id || !params.order_code) return;
    VekApiUI.openWindow('base', 'order_detail', { title: '零售单详情', content: 'html/order/retail/detail', ...params });
  },

  async onRightBtnClick() {
    const title = '调货通知';
    const chosen = await VekApiUI.showRightSlideMenu({ menus: [{ MENU_TEXT: title, MENU_ICO: 'icon-truck' }] });
    if (chosen?.data.index !== 0) return;
    VekApiUI.openWindow('base', 'order_allocation_notify_list', { title, content: 'html/order/allocation/notify_list' });
  },
});
