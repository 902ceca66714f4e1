/*
 * Shows one inspector's figures and stores, from the patrol services if `report_type` is "2" and
 * from the check services otherwise. Both branches send the same filter and the logged-in user,
 * but the inspector is called `check_user_id` in the first and `check_user` in the second.
 */
import { definePage, html, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';
import { openCalendar, report_type } from '../../_periodReport';
import { given, strong, visitsOf } from '../../_common';
import { showInspector } from '../../_inspector';

const { USERID: user_id } = VekApi.getLoginUser();
/**
 * The page's `user_id` parameter is the inspector the report is about, not the logged-in user in
 * the constant `user_id`.
 */
const inspector = text(device.page.params, 'user_id');
const filter = given('business_unit', 'area', 'manage_type', 'query_date', 'beg_date', 'end_date', 'plan_id');

/**
 * The results keep the order of the names, which the callers rely on when they take them apart.
 */
const figuresOf = (row: ServerRecord, ...names: string[]) => names.map((name) => strong(text(row, name)));

/**
 * Counts of 4, 10 and 7 read 提报整改店铺4家,整改项10项,已整改完成7项.
 */
function findings(figures: ServerRecord) {
  const [stores, items, mended] = figuresOf(figures, 'rectify_depot', 'rectify_item', 'is_rectify_item');
  return html`提报整改店铺${stores}家,整改项${items}项,已整改完成${mended}项`;
}

function mending(store: ServerRecord) {
  const [items, mended] = figuresOf(store, 'rectify_item', 'is_rectify_item');
  return html`整改${items}项,已整改完成${mended}项`;
}

/** What one inspector did in the report's period, and where. */
export const page = definePage({
  ready() {
    // The report's plan goes along, so that the calendar can keep to it.
    const open = (store: ServerRecord) => openCalendar(store, given('plan_id'));
    if (report_type === '2')
      return showInspector({
        figures: 'MiraBrelService.patrol.QueryPatrolReportPersonDetailTopService',
        stores: 'MiraBrelService.patrol.PageQueryPatrolReportPersonDetailDepotListService',
        query: { ...filter, user_id, check_user_id: inspector },
        counts: findings,
        did: mending,
        open,
      });
    showInspector({
      figures: 'MiraBrelService.checkDepot.QueryManagerCheckUserDataTitleService',
      stores: 'MiraBrelService.checkDepot.PageQueryManagerUserCheckDepotsService',
      query: { ...filter, user_id, check_user: inspector },
      did: (store) => visitsOf(store),
      open,
    });
  },
});
