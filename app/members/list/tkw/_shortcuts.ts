/*
 * Draws four shortcuts above the list, fetches their figures and opens the list that belongs to a
 * tapped one. The counts use the same scope as the list, and nothing is asked for or opened
 * without a store.
 */
import { $, createRows, definePage, type RequestResult, VekApiUI } from 'core';
import { request, rowsOf, text } from 'kit';
import { listed } from '../_listed';
import { checkDepotChoose, getScope, storeId } from './_store';

/** The shortcuts above the list. Each is counted by the `count_type` of the same number. */
const shortcuts = ['新会员', '活跃会员', '生日会员', '高价值会员'].map((title, at) => ({ title, select_type: String(at + 1) }));

/**
 * The escaped `\${` leaves the placeholders in the string for `createRows` to fill.
 */
const cell = `<div class="kind" tap="openShortcut"><b class="figure" count="\${select_type}">-</b><div class="figure-name">\${title}</div></div>`;

export const drawShortcuts = (): void => void $('.views').append(createRows(cell, shortcuts));

export async function getVipCounts(): Promise<RequestResult | undefined> {
  if (!storeId()) return undefined;
  const result = await request('MiraBrelService.Vip.QueryVipCountService', { order_column: '1', order_type: '1', ...getScope() });
  // Makes one object of the rows: count_type "3" with count "12" becomes { 3: "12" }, matching the
  // `count` attribute of 生日会员.
  return { ...result, data: Object.fromEntries(rowsOf(result).map((row) => [text(row, 'count_type'), text(row, 'count')])) };
}

definePage({
  openShortcut(shortcut: (typeof shortcuts)[number]) {
    if (!checkDepotChoose()) return;
    VekApiUI.openWindow('base', 'index_vip_select_type', {
      ...shortcut,
      content: 'html/index_vip',
      depot_id: storeId(),
      vip_filter: listed._d_vip_filter,
    });
  },
});
