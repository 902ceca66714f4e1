/*
 * Lists sales against targets for companies, stores or clerks, with one page for all three levels.
 * The ids in the page's parameters decide the level once, at loading, and with it the service and
 * the labels. A tap on a row opens the same page one level lower in a new window, by passing that
 * row's id, until a clerk's row leads to a different page.
 */
import { $, Brel, definePage, getCommonNumber, isStoreUser, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { chosenDays, offerStores, ownStore, sameDays, user_id } from '../../_scope';

const path = 'MiraBrelService.indicator_analysis';
const { params } = device.page;
const { name, dealer_ids, depot_ids, clerk_ids } = params;

/** What the rows stand for: the clerks of a store, the stores of a company, or companies. */
const levels = {
  clerk: { unit: '导购', service: 'QueryClerkArchieveAnalysisService', query: { department_id: depot_ids } },
  store: { unit: '店铺', service: 'QueryArchiveAnalysisService', query: { select_type: '2' } },
  company: { unit: '公司', service: 'QueryArchiveAnalysisService', query: { select_type: '1' } },
};
/**
 * Store ids win over company ids, so a page that gets both lists clerks.
 */
const level = depot_ids ? 'clerk' : dealer_ids ? 'store' : 'company';
const { unit, service, query } = levels[level];
const { USERTYPE } = VekApi.getLoginUser();

/** Zeros are shown as "-", so that the other figures are easier to find. */
const cellOf = (row: ServerRecord, field: string, sign = '') => {
  const value = text(row, field);
  // Text that is no number is shown as it is. An empty value becomes "-" only in columns with a
  // sign and otherwise stays empty.
  if (!Vek.isNumber(value)) return value || (sign && '-');
  const rounded = Vek.getFloatValue(value);
  return rounded ? `${rounded}${sign}` : '-';
};

/**
 * Set by `getPageDatas`; `refresh` must not run before that.
 */
let units: List<ServerRecord>;

/** The sales and targets of companies, stores or clerks. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (name) $('.heading').text(String(name)).removeClass('dn');
    $('.unit-name').text(unit);
    $('.ipt').attr('placeholder', `请输入${unit}名称/编号`);
    offerStores(level === 'company' && String(USERTYPE) !== '1' && !params.depot_id, page.refresh);
    Brel.on('CommonTabClick', () => page.refresh());
    page.getPageDatas();
  },

  refresh: () => units.reload(),

  getPageDatas() {
    units = list({
      service: `${path}.${service}`,
      pageSize: 15,
      // Later spreads override earlier keys: `query` turns the `select_type` of 1 into "2" for
      // stores, while clerks keep the 1. The store filter comes last and counts only on the
      // company level, the only one that can offer it.
      query: ({ page: pageIndex, size: pageSize, sort, search: check_name }) => ({
        ...Brel.getDepotV2Query({ user_id, depot_ids, dealer_ids, clerk_ids }),
        ...chosenDays(),
        pageIndex,
        pageSize,
        select_type: 1,
        order_column: sort.by,
        order_type: sort.raise,
        check_name: check_name.trim(),
        ...query,
        ...(level === 'company' && VekApiUI._d_depot_filter),
      }),
      fields: (row) => ({
        target: getCommonNumber(text(row, 'plan_sums'), '', 2, 0, 1, '1'),
        sold: cellOf(row, 'sale_sums'),
        reached: cellOf(row, 'finish_rate', '%'),
        share: cellOf(row, 'contribution_rate', '%'),
      }),
      loaded: ({ list: rows }) => Brel.doScrollFixTable(rows),
    });
  },

  doSearch() {
    // The trimmed text is written back first, so the box shows what is searched for.
    const box = $<HTMLInputElement>('.ipt');
    box.val(String(box.val()).trim());
    page.refresh();
  },

  toViewTaskDetail(row: ServerRecord) {
    const id = text(row, 'id');
    // A row without an id has no next level to open.
    if (!id) return;
    if (level === 'clerk') return page.openClerk(id, text(row, 'name'));
    // Staff of a store may see no other store, so each row leads to their own clerks.
    const [key, next] = isStoreUser() ? ['depot', ownStore] : level === 'store' ? ['depot', id] : ['dealer', id];
    // The key decides what the next page lists. A store with the id 12 opens a window ending in
    // `_depot_12` with `depot_ids` 12, which gives its clerks; a company passes `dealer_ids` and
    // gives its stores.
    page.openNext(`_${key}_${next}`, {
      title: '完成率分析',
      content: 'html/analysis/sales_tkw',
      name: isStoreUser() ? '本店' : text(row, 'name'),
      [`${key}_ids`]: next,
    });
  },

  openClerk(id: string, clerk: string) {
    page.openNext(`_clerk_${id}`, {
      title: '导购综合分析',
      content: 'html/analysis/sales_tkws',
      name: clerk,
      clerk_ids: id,
      clerk_id: id,
      department_id: depot_ids,
    });
  },

  /** Opens the next level in a new window with the same days. */
  openNext(suffix: string, next: ServerRecord & { title: string; content: string }) {
    // The suffix is added to the current window's name, so the windows of different rows and
    // levels don't share one name. Store staff pass on the user id that this page was opened with,
    // others their own.
    VekApiUI.openWindow('base', `${device.page.window}${suffix}`, {
      ...next,
      user_id: isStoreUser() ? params.user_id : user_id,
      ...sameDays(),
    });
  },
});
