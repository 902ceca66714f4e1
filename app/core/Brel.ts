import { pageObject } from './runtime/Brel';
import { Menu } from './runtime/Menu';
import { loadCss, loadScript } from './runtime/start';
import type { Platform } from './script/common_custom_tkw';
import { task } from './services/care';
import { activity, common } from './services/comments';
import { getGoldreward } from './services/gold';
import { style } from './services/goods';
import { toAddWhRecord, vip } from './services/members';
import { phone } from './services/notices';
import { getDepotPayType, toChoosePayTypes } from './services/payTypes';
import { getSaleDepots, setRightTopBillSaleDepotInfo, updateBillSaleDepot } from './services/sellers';
import { getWaterMark } from './services/watermark';
import { confirmPermission } from './ui/permissions';

/** The page object: the page's start, its hooks, and the business members that all features share. */
export const Brel = Object.assign(pageObject, {
  loadCss, loadScript, confirmPermission, Menu,
  getDepotPayType, toChoosePayTypes, getSaleDepots, setRightTopBillSaleDepotInfo, updateBillSaleDepot,
  common, activity, getGoldreward, task, vip, toAddWhRecord,
  style: style as typeof style & Partial<Platform['style']>,
  device: phone, getWaterMark,
  // Only one edition has these.
  wx: undefined as Platform['wx'] | undefined,
  sms: undefined as Platform['sms'] | undefined,
});
