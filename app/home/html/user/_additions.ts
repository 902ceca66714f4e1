/** Menus that only some editions have. */
import type { MenuRow } from 'core';
import { look } from './_looks';

export const transfers: Record<string, MenuRow> = {
  C1CC0042: ['收货', look('home_35', 'icon-ff08', '#FF5D5A'), 'order_receive_list', 'html/order/receive/list'],
  C1CC0043: [
    '调拨发货',
    look('home_36', 'icon-ec09', '#FF5D5A'),
    'order_allocation_send_list',
    'html/order/allocation/send_list',
    { rightBtnIcon: 'icon-f311' },
  ],
};

export const inspections: Record<string, MenuRow> = {
  C1CC2007: ['巡店', look('home_46', 'icon-fa07', '#4AA7EF'), 'depot_inspect', 'html/depot/inspection', { title: '巡店管理' }],
  C1CC2008: ['巡店查询', look('home_47', 'icon-fd01', '#00BD9E'), 'inspection_records', 'html/depot/inspection_records'],
  C1CC2034: ['巡店报告', look('home_57', 'icon-fd01', '#00BD9E'), 'report_analysis', 'html/OA/report_analysis'],
};

/** The menu for selling goods that haven't arrived yet. The editions have different footers on its page. */
export const presale = (footer_name: string): Record<string, MenuRow> => ({
  C1CC0107: [
    '无货预售',
    look('whys', 'icon-ec09', '#FF5D5A'),
    'presale_shop_cart',
    'html/presale/shop_cart_frame',
    { footer_name, rightBtnIcon: 'icon-f311', makeup: '2' },
  ],
});
