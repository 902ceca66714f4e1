import {
  Brel,
  isStoreUser,
  Lang,
  registry,
  sendVipPhone,
  sendVipSms,
  sendVipWx,
  type ServerRecord,
  userInfo,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { type Care, isOff, pageParams, recordCare } from './care';

type Fields = Record<string, any>;
type Done = ((...answer: any[]) => unknown) | null;
type Action = (member: Fields, done?: Done) => unknown;

/** Lists spell a member's fields in upper or lower case. */
function copyOf(vip_info: ServerRecord): Fields {
  const member: Fields = VekApi.extend({}, vip_info, true, undefined, true);
  return { ...member, vip_id: String(member.vip_id ?? '') };
}

/** Opens a page about the member. */
const opening =
  (window: string, title: string, content: string, paramsOf?: (member: Fields) => Fields): Action =>
  (member) =>
    VekApiUI.openWindow('base', window, {
      title,
      content,
      vip_id: member.vip_id,
      eventName: member.eventname,
      ...paramsOf?.(member),
    });

const cardOf = (member: Fields): string => member.vip_code || member.card_id;
const phoneOf = (member: Fields): string => member.vip_phone || member.vip_mobile || '';

const planOf = (member: Fields) => ({
  vip_code: cardOf(member),
  vip_name: member.vip_name,
  crade_name: member.vip_type_name || member.viptype_name,
  vip_photo: member.vip_photo,
});
const openReturnPlan = opening('plan', '会员返单计划', 'html/vip/plan', planOf);
const openTouchPlan = opening('insert', '会员感动计划', 'html/vip/insert', planOf);
const openYearCare = opening('365ServiceWin', '365服务', 'html/365Service/index', (member) => ({ vip_phone: phoneOf(member) }));

const ways = {
  phone: { send: sendVipPhone, wh_type: '3' },
  sms: { send: sendVipSms, wh_type: '1' },
  wechat: { send: sendVipWx, wh_type: '2' },
} as const;
type Way = keyof typeof ways;

/** For WeChat no phone number is needed. */
function canReach(way: Way, phone: string): boolean {
  if (phone || way === 'wechat') return true;
  void VekApiUI.showToast('操作失败,该会员暂无手机号');
  return false;
}

/**
 * Asks for a clerk, or for several with `multi` "1". With the action "changeVipExtendClerk" the chosen clerk looks after these
 * members from then on. If neither the user nor the page has a store, the user chooses among the clerks of the store `home`.
 */
export function doChooseClerk(
  vip_ids: string | Fields,
  callback?: Done,
  action?: string,
  multi?: string | number,
  home?: string,
): Promise<ServerRecord | undefined> {
  if (VekApi.isObject(vip_ids)) return doChooseClerk(vip_ids.vip_ids, vip_ids.callback, vip_ids.action, vip_ids.multi);
  const { depot_id, depot_ids } = pageParams();
  const store = isStoreUser() ? userInfo?.DEPARTID : depot_id || depot_ids || VekApiUI._d_depot_filter?.depot_ids || home;
  return Brel.chooseClerk(
    { eventName: 'onvipChooseClerkChoosed', vip_ids, action, multi, depot_id: store },
    callback ?? undefined,
  );
}

const giveToClerk: Action = ({ vip_id, department_id }, done) =>
  doChooseClerk(vip_id, () => Vek.callFunction(done), 'changeVipExtendClerk', '', department_id);

// --------------------------------------------------------------------------------------------- Buttons of care lists

/**
 * After the first contact the member is done in the task, and later contacts from this page don't change the task. The task's
 * list of members loads anew either way.
 */
function onMarked(vip_id: string, success: boolean): void {
  if (success) pageParams().task_canwh = false;
  VekApiUI.sendEvent(`onVipWh_${vip_id}`);
}

const lookAfter =
  (way: Way): Action =>
  async (member, done) => {
    const { vip_id, vip_name } = member;
    const phone = member.vip_mobile || phoneOf(member);
    const { send, wh_type } = ways[way];
    const made = canReach(way, phone) && (await send(vip_id, phone, null, { vip_name, task_id: pageParams().task_id ?? '' }));
    if (!made) return;
    const care: Care =
      way === 'phone'
        ? { wh_type, call_time: VekApi.getFloatValue((made.times ?? 0) / 1000) }
        : { wh_type, wh_content: made.maintain_content };
    if (await recordCare(member, care, onMarked)) Vek.callFunction(done);
  };

const buttons: Record<string, Action> = {
  phone: lookAfter('phone'),
  sms: lookAfter('sms'),
  wechat: lookAfter('wechat'),
  exclerk: giveToClerk,
  mark: opening('vipLabelWin', '会员标签', 'html/vip/mark'),
  concern: opening('VipConcernWin', '会员关怀', 'html/vip/concern/list', (vip_info) => ({ vip_info })),
  add_wh_record: Brel.toAddWhRecord,
  planback: openReturnPlan,
  planmove: openTouchPlan,
  '365service': openYearCare,
};

/**
 * Runs a button of a care list, by its name. `done` is called when the contact was recorded or the clerk changed. An edition
 * takes buttons over with `doCustomVipOpClick`, which answers false for them.
 */
export async function doVipOpClick(name: string, vip_info: ServerRecord, done?: Done): Promise<void> {
  const member = copyOf(vip_info);
  const { task_id, task_canwh } = pageParams();
  if (task_id && !isOff(task_canwh)) member.ref_id = task_id;
  if (registry.doCustomVipOpClick?.(name, member, done) === false) return;
  if (Object.hasOwn(buttons, name)) await buttons[name]!(member, done);
}

// ------------------------------------------------------------------------------------------------ Tiles of `VipOpts`

/** Outside a care task, the page that makes the contact also records it. */
const reach =
  (way: Way): Action =>
  (member, done) => {
    if (pageParams().task_id) return doVipOpClick(way, member, done);
    const phone = phoneOf(member);
    return canReach(way, phone) && ways[way].send(member.vip_id, phone, done, { vip_name: member.vip_name });
  };

const tiles: Record<string, Action> = {
  call: reach('phone'),
  sms: reach('sms'),
  wechat: reach('wechat'),
  concern({ vip_id, is_vip_concern, isconcern }, done) {
    const state = String(is_vip_concern ?? '') || isconcern;
    return Brel.user.vipConcern(vip_id, state, null, (now) => Vek.callFunction(done, 'concern', now));
  },
  full_service: openYearCare,
  mark: opening('vip_mark', '会员标签', 'html/vip/mark'),
  vip_infos: opening('vipInfosWin', '会员专属档案', 'html/vip/infos', (member) => ({ vip_code: cardOf(member) })),
  plan: openReturnPlan,
  insert: openTouchPlan,
  scoreCoupon(member) {
    const vipListData = cardOf(member);
    if (!vipListData) return void VekApiUI.showToast('无卡编号');
    return opening('coupon_exchange', Lang.get('JI_FEN_HUAN_QUAN')!, 'html/coupon/exchange', () => ({ vipListData }))(member);
  },
  vip_coupon: opening('send_coupons', '发优惠卷', 'html/coupon/send_coupons', (member) => ({ vip_card: cardOf(member) })),
  vip_invite: opening('vip_invite', '会员邀约', 'html/vip/invite/index'),
  vip_exclerk: giveToClerk,
  add_wh_record: (member, done) => Brel.toAddWhRecord({ ...member, clerk_id: member.clerk_id || userInfo?.USERID }, done),
};

/**
 * Does for a member what the tile with this code says. After "concern" `done` gets the code and the new state: "0" when the user
 * follows the member now. After a contact `done` gets the contact's result.
 */
export async function onCommonVipOpClick(code: string, vip_info: ServerRecord, done?: Done): Promise<void> {
  if (Object.hasOwn(tiles, code)) await tiles[code]!(copyOf(vip_info), done);
}
