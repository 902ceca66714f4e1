import { $, definePage, html, isStoreUser, type Markup, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, number, record, request, text } from 'kit';
import { askOfClerk, clerkId, departmentId, path, periodOf } from '../../../_invitations';

const { params } = device.page;
const title = String(params.title || '邀约管理');
const { DEPARTID } = VekApi.getLoginUser();

// The date strip begins with the period that was chosen in the window below. The strip's codes are higher by one.
const chosen = params.timeValue ?? (params.start_date ? 3 : 0);
Object.assign(params, { dateType: String(Number(chosen) + 1), begDate: params.start_date, endDate: params.end_date });

const period = () => ({ start_date: VekApiUI._d_begdate!, end_date: VekApiUI._d_enddate! });
const timeValue = () => String(Number(VekApiUI._d_chooseDateType) - 1);

/** "1.23万元" */
function moneyText(sum: number): Markup {
  if (!sum) return html`0`;
  const [value, unit] = sum >= 10_000 ? [VekApi.getFloatValue(sum / 10_000), '万元'] : [VekApi.getFloatValue(sum, 1), '元'];
  return html`${value}<span class="unit">${unit}</span>`;
}

const counts = ['INVITE_NUM', 'SUCCESS_NUM', 'BUY_NUM', 'BILL_NUM'];
const countsOf = (figures: ServerRecord, none: string) =>
  Object.fromEntries(counts.map((name) => [name, number(figures, name) || none]));

/** The store whose figures are shown; empty for all that the user may see. */
const store = departmentId || (isStoreUser() ? String(DEPARTID) : '');

/** The clerk whose figures are shown; empty for all clerks, and undefined until it is known. */
let shownClerk: string | undefined;
let totals: ServerRecord = {};

/** The results of the invitations: of all stores, of one store, or of one clerk. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: (asked) =>
        askOfClerk((clerk) => {
          if (shownClerk === undefined && !clerk) page.showDetail();
          shownClerk = clerk;
          return request(`${path}/query/inversion/total`, { clerkId: clerk, departmentId: store, ...asked });
        }),
      query: ({ dates: { start, end } }) => periodOf({ start_date: start, end_date: end }),
      fields: (found) => ({ ...countsOf(found, '0'), BUY_SUM: moneyText(number(found, 'BUY_SUM')) }),
      loaded: (found) => void (totals = found),
    });
  },

  /** Shows the figures of each store or, within one store, of each clerk. */
  showDetail() {
    $('.heading').text(store ? '店铺邀约效果' : '整体邀约效果');
    $('.clerk_col').text(store ? '导购' : '店铺');
    $('.detail').removeClass('dn');
    list({
      service: `${path}/page/query/inversion/${store ? 'clerk' : 'depot'}`,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, dates: { start, end }, sort }) => ({
        pageIndex,
        pageSize,
        ...periodOf({ start_date: start, end_date: end }),
        orderColumn: sort.by,
        orderType: sort.raise,
        ...(store && { departmentId: store }),
      }),
      fields: (row) => ({
        name: text(row, 'CLERK_NAME', 'DEPARTMENT_NAME'),
        ...countsOf(row, ''),
        BUY_SUM: number(row, 'BUY_SUM') ? moneyText(number(row, 'BUY_SUM')) : '',
      }),
    });
  },

  open(window: string, name: string, content: string) {
    const own = isStoreUser() && !clerkId && (shownClerk ? { clerkId: shownClerk } : { departmentId: DEPARTID });
    VekApiUI.openWindow('base', window, {
      title: title.replace('邀约管理', name),
      content,
      ...own,
      ...(clerkId && { clerkId }),
      ...(departmentId && { departmentId }),
      ...period(),
    });
  },
  openBuyers: () =>
    number(totals, 'BUY_NUM') > 0 && page.open('invite_vip_list', '邀约购买会员', 'html/vip/invite/invite_vip_list'),
  openOrders: () => number(totals, 'BILL_NUM') > 0 && page.open('invite_orders', '邀约购买详情', 'html/vip/invite/invite_orders'),

  /** Opens the store or the clerk of a row in a window of its own. */
  onListItemClick(row: ServerRecord) {
    const clerk = text(row, 'CLERK_NAME');
    const owner = clerk ? `导购${clerk}` : text(row, 'DEPARTMENT_NAME');
    VekApiUI.openWindow('base', `invite_manage${Date.now()}`, {
      title: `${owner}的邀约管理`,
      content: 'html/vip/invite/invite_manage',
      clerkId: text(row, 'CLERK_ID'),
      departmentId: departmentId || text(row, 'DEPARTMENT_ID'),
      timeValue: timeValue(),
      ...period(),
    });
  },
});
