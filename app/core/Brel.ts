import { pageObject } from './runtime/Brel';
import { pageStart, startSteps } from './runtime/start';
import type { Platform } from './script/common_custom_tkw';
import { task } from './services/members/care';
import { activity, common } from './services/community/comments';
import { resetInput } from './services/page/controls';
import * as fiscal from './services/settings/fiscal';
import { getGoldreward } from './services/community/gold';
import { style } from './services/goods/goods';
import { registries } from './services/goods/buttons';
import { toAddWhRecord, vip } from './services/members/members';
import { VipOpts } from './services/members/memberTiles';
import { phone } from './services/menus/notices';
import { password } from './services/session/passwords';
import { getDepotPayType, toChoosePayTypes } from './services/cashier/payTypes';
import { Menu } from './services/menus/Menu';
import { MsgMenu } from './services/menus/MsgMenu';
import * as pickers from './services/page/pickers';
import { getSaleDepots, setRightTopBillSaleDepotInfo, updateBillSaleDepot } from './services/cashier/sellers';
import * as stores from './services/stores/stores';
import * as tables from './services/lists/tables';
import { user } from './services/session/users';
import { getWaterMark } from './services/page/watermark';
import { confirmPermission } from './ui/permissions';

/** The page object: the page's start, its hooks, and the business members that all features share. */
export const Brel = Object.assign(pageObject, {
  ...pageStart,
  confirmPermission,
  Menu,
  MsgMenu,
  ...stores,
  ...pickers,
  ...tables,
  user,
  password,
  resetInput,
  date: fiscal.date,
  setInitData: fiscal.setInitData,
  getDepotPayType,
  toChoosePayTypes,
  getSaleDepots,
  setRightTopBillSaleDepotInfo,
  updateBillSaleDepot,
  common,
  activity,
  getGoldreward,
  task,
  toAddWhRecord,
  VipOpts,
  vip: vip as typeof vip & Partial<Platform['vip']>,
  style: style as typeof style & Partial<Platform['style']>,
  device: phone,
  getWaterMark,
  _d_: registries,
  // Only one edition sets these.
  wx: undefined as Platform['wx'] | undefined,
  sms: undefined as Platform['sms'] | undefined,
});

// The page's start draws the date strips, so their dates must be set before.
startSteps.unshift(() => Brel.setInitData());
