import { answer } from '../runtime/callbacks';
import { Lang } from '../runtime/Lang';
import { userInfo } from '../runtime/start';
import type { ServerRecord } from '../runtime/types';
import { VekApi } from '../runtime/VekApi';
import { VekApiUI } from '../ui/VekApiUI';
import { getVekGrideHtml, type GridItem } from '../ui/widgets/grid';
import { task } from './care';
import { sendVipPhone, sendVipSms, sendVipWx } from './contact';
import { toAddWhRecord, vip } from './members';
import { chooseClerk } from './pickers';
import { checkStoreManager } from './session';
import { user } from './users';

type Fields = Record<string, any>;
type Done = ((...answer: any[]) => unknown) | null;

/** They name the care task for which the page was opened, and say whether contacts still count for it. */
const pageParams = () => globalThis.device?.page.params ?? {};
const isOff = (value: unknown) => [false, 0, '0', ''].includes(value as string);

/** Lists spell a member's fields in their own ways. */
function read(info: ServerRecord): Fields {
  const member: Fields = VekApi.extend({}, info, false, undefined, true);
  return { ...member, phone: member.vip_phone || member.vip_mobile, card: member.vip_code || member.card_id };
}

type PageOf = (member: Fields) => [window: string, title: string, page: string, params?: Fields];

const planPage = (window: string, title: string, page: string): PageOf =>
  ({ card, vip_name, vip_type_name, viptype_name, vip_photo }) =>
    [window, title, page, { vip_code: card, vip_name, crade_name: vip_type_name || viptype_name, vip_photo }];

/** What opens a page about the member. */
const pages: Record<string, PageOf> = {
  full_service: ({ phone }) => ['365ServiceWin', '365服务', 'html/365Service/index', { vip_phone: phone }],
  mark: () => ['vip_mark', '会员标签', 'html/vip/mark'],
  care: (member) => ['VipConcernWin', '会员关怀', 'html/vip/concern/list', { vip_info: member }],
  vip_infos: ({ card }) => ['vipInfosWin', '会员专属档案', 'html/vip/infos', { vip_code: card }],
  plan: planPage('plan', '会员返单计划', 'html/vip/plan'),
  insert: planPage('insert', '会员感动计划', 'html/vip/insert'),
  scoreCoupon: ({ card }) => ['coupon_exchange', Lang.get('JI_FEN_HUAN_QUAN')!, 'html/coupon/exchange', { vipListData: card }],
  vip_coupon: ({ card }) => ['send_coupons', '发优惠券', 'html/coupon/send_coupons', { vip_card: card }],
  vip_invite: () => ['vip_invite', '会员邀约', 'html/vip/invite/index'],
};

function openPage(code: string, member: Fields): void {
  if (!Object.hasOwn(pages, code)) return;
  const [window, title, content, params] = pages[code]!(member);
  VekApiUI.openWindow('base', window, { title, content, vip_id: member.vip_id, eventName: member.eventname, ...params });
}

type Reach = (member: Fields) => Promise<Fields | undefined>;

const hasPhone = ({ phone }: Fields): boolean => {
  if (!phone) void VekApiUI.showToast('操作失败,该会员暂无手机号');
  return Boolean(phone);
};

const reach = (send: typeof sendVipSms, wh_type: string): Reach => async (member) => {
  // WeChat finds its people by itself.
  if (send !== sendVipWx && !hasPhone(member)) return undefined;
  const { vip_id, phone, vip_name } = member;
  const made = await send(vip_id, phone, null, { vip_name, task_id: pageParams().task_id ?? '' });
  return made && { wh_type, wh_content: made.maintain_content, call_time: made.times && VekApi.getFloatValue(made.times / 1000) };
};

/**
 * Ways to reach a member, or several whose ids are joined with ",". Each answers what goes into the care record, or
 * nothing when nobody was reached. An edition may have others.
 */
export const memberContacts: Record<string, Reach> = {
  phone: reach(sendVipPhone, '3'),
  sms: reach(sendVipSms, '1'),
  wechat: reach(sendVipWx, '2'),
};

const kinds: Record<string, string> = { 1: '短信', 2: '微信', 3: '电话' };

/** Records a contact for each of the members. What could not be saved can be tried again. */
async function saveCare(record: Fields, saved: (vip_id: string) => unknown): Promise<boolean> {
  let left = '';
  if (await vip.addConcern(record, null, (ids) => (left = ids), saved)) return true;
  const again = await VekApiUI.confirmPop({
    title: `添加${kinds[record.wh_type]}关怀维护记录失败`,
    showHead: true,
    msg: '如果重试失败，请尝试手动添加记录，是否重试？',
    sureText: '重试',
  });
  return again === true && saveCare({ ...record, vip_id: left }, saved);
}

/** In a care task the first contact with a member does it. */
async function markDone(task_id: string, vip_id: string): Promise<void> {
  const { success } = await task.updateState({ task_id, clerk_id: userInfo?.USERID, state: '2', vip_id });
  if (!success) return;
  pageParams().task_canwh = false;
  VekApiUI.sendEvent(`onVipWh_${vip_id}`);
}

async function lookAfter(way: string, member: Fields, done?: Done): Promise<void> {
  const contact = await memberContacts[way]!(member);
  // Who writes to a whole list leaves no record with each of its members.
  if (!contact || !member.vip_id || String(member.isallvip) === '1') return;
  const depot_id = member.department_id || VekApiUI._d_depot_filter?.depot_ids || userInfo?.DEPARTID;
  const record = { depot_id, vip_id: member.vip_id, wh_status: '1', ref_id: member.ref_id, ...contact };
  const isInTask = member.ref_id && !isOff(member.updatestate) && !isOff(pageParams().task_canwh);
  if (await saveCare(record, (vip_id) => isInTask && markDone(member.ref_id, vip_id))) answer(done);
}

/**
 * Asks for a clerk, or for several with `multi` "1". With the action "changeVipExtendClerk" the chosen one looks after
 * these members from then on.
 */
export function doChooseClerk(
  vip_ids: string | Fields, callback?: Done, action?: string, multi?: string | number,
): Promise<ServerRecord | undefined> {
  if (typeof vip_ids === 'object') return doChooseClerk(vip_ids.vip_ids, vip_ids.callback, vip_ids.action, vip_ids.multi);
  const { depot_id, depot_ids } = pageParams();
  const isOfStore = String(userInfo?.USERTYPE) === '2';
  const store = isOfStore ? userInfo?.DEPARTID : depot_id || depot_ids || VekApiUI._d_depot_filter?.depot_ids;
  return chooseClerk({ vip_ids, action, multi, depot_id: store }, callback ?? undefined);
}

const giveToClerk = ({ vip_id }: Fields, done?: Done) => doChooseClerk(vip_id, () => answer(done), 'changeVipExtendClerk');

/** A button of a care list, by its name. `done` is called when the contact was recorded or the clerk changed. */
export async function doVipOpClick(name: string, vip_info: ServerRecord, done?: Done): Promise<void> {
  const member = read(vip_info);
  const { task_id, task_canwh } = pageParams();
  if (task_id && !isOff(task_canwh)) member.ref_id = task_id;
  if (Object.hasOwn(memberContacts, name)) {
    await lookAfter(name, member, done);
  } else if (name === 'exclerk') {
    await giveToClerk(member, done);
  } else if (name === 'add_wh_record') {
    await toAddWhRecord(member, done as () => unknown);
  } else {
    openPage({ concern: 'care', planback: 'plan', planmove: 'insert', '365service': 'full_service' }[name] ?? name, member);
  }
}

/**
 * Does for a member what the tile of this code says. After "concern" `done` gets the code and the new state: "0" when the
 * user follows the member now. After a contact it gets how that went.
 */
export async function onCommonVipOpClick(code: string, vip_info: ServerRecord, done?: Done): Promise<void> {
  const member = read(vip_info);
  const { vip_id, phone, card, vip_name } = member;
  const calls = { call: sendVipPhone, sms: sendVipSms, wechat: sendVipWx };
  if (Object.hasOwn(calls, code)) {
    if (pageParams().task_id) return doVipOpClick(code === 'call' ? 'phone' : code, vip_info, done);
    if (code === 'wechat' || hasPhone(member)) await calls[code as keyof typeof calls](vip_id, phone, done, { vip_name });
  } else if (code === 'concern') {
    await user.vipConcern(vip_id, member.is_vip_concern || member.isconcern, null, (state) => answer(done, code, state));
  } else if (code === 'vip_exclerk') {
    await giveToClerk(member, done);
  } else if (code === 'add_wh_record') {
    await toAddWhRecord({ ...member, clerk_id: member.clerk_id || userInfo?.USERID }, done as () => unknown);
  } else if (code === 'scoreCoupon' && !card) {
    void VekApiUI.showToast('无卡编号');
  } else {
    openPage(code, member);
  }
}

/** The buttons of care lists, by name, with the class of their icon. */
export const memberButtons: Record<string, [itemText: string, iconClass: string]> = {
  phone: ['打电话', 'icon-phone'],
  sms: ['发短信', 'icon-sms'],
  wechat: ['发微信', 'icon-wechat'],
  mark: ['打标签', 'icon-tag'],
  concern: ['会员关怀', 'icon-ec20'],
  add_wh_record: ['添加关怀记录', 'icon-edit'],
  exclerk: ['修改专属导购', 'icon-ed22'],
};

type Buttons = (markup: string, buttons: GridItem[]) => unknown;

/**
 * The buttons that the user has for a member, as tiles in four columns; their attribute `name` says which. A tap runs the
 * page's `onVipOpClick`. `filter` may refuse a button by its name, `change` may answer another list.
 */
export async function doGetVipOpBtns(
  user_id?: string | Buttons | null, callback?: Buttons | null, filter?: ((name: string, button: GridItem) => unknown) | null,
  change?: ((buttons: GridItem[]) => GridItem[] | void) | null,
): Promise<string> {
  if (typeof user_id === 'function') return doGetVipOpBtns('', user_id, filter, change);
  const type = String(userInfo?.USERTYPE);
  const isOffice = type === '0' || type === '1';
  if (!isOffice && type !== '2') return '';
  // Whoever looks after members reaches them; whoever answers for a store gives them to its clerks.
  const canGive = isOffice || (await checkStoreManager(user_id));
  const own = Object.entries(memberButtons)
    .filter(([name]) => (name === 'exclerk' ? canGive : !isOffice))
    .map(([name, [itemText, iconClass]]): GridItem => ({ itemText, iconClass, attr: { name } }))
    .filter((button) => !filter || !isOff(filter(button.attr!.name as string, button)));
  const items = change?.(own) ?? own;
  const markup = getVekGrideHtml({ col: 4, items, tap: 'onVipOpClick' });
  answer(callback, markup, items);
  return markup;
}
