import { pageObject } from './runtime/Brel';
import { pageStart, startSteps } from './runtime/start';
import type { Platform } from './script/common_custom_tkw';
import { task } from './services/care';
import { activity, common } from './services/comments';
import { resetInput } from './services/controls';
import * as fiscal from './services/fiscal';
import { getGoldreward } from './services/gold';
import { style } from './services/goods';
import { registries } from './services/goodsButtons';
import { toAddWhRecord, vip } from './services/members';
import { VipOpts } from './services/memberTiles';
import { phone } from './services/notices';
import { password } from './services/passwords';
import { getDepotPayType, toChoosePayTypes } from './services/payTypes';
import { Menu } from './services/Menu';
import * as pickers from './services/pickers';
import { getSaleDepots, setRightTopBillSaleDepotInfo, updateBillSaleDepot } from './services/sellers';
import * as stores from './services/stores';
import * as tables from './services/tables';
import { user } from './services/users';
import { getWaterMark } from './services/watermark';
import { confirmPermission } from './ui/permissions';

/** The page object: the page's start, its hooks, and the business members that all features share. */
export const Brel = Object.assign(pageObject, {
  ...pageStart, confirmPermission, Menu,
  ...stores, ...pickers, ...tables, user, password, resetInput,
  date: fiscal.date, setInitData: fiscal.setInitData,
  getDepotPayType, toChoosePayTypes, getSaleDepots, setRightTopBillSaleDepotInfo, updateBillSaleDepot,
  common, activity, getGoldreward, task, toAddWhRecord, VipOpts,
  vip: vip as typeof vip & Partial<Platform['vip']>,
  style: style as typeof style & Partial<Platform['style']>,
  device: phone, getWaterMark,
  _d_: registries,
  // Only one edition has these.
  wx: undefined as Platform['wx'] | undefined,
  sms: undefined as Platform['sms'] | undefined,
});

// The date strips, which the start lays out, begin with these dates.
startSteps.unshift(() => Brel.setInitData());
