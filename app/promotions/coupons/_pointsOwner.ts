// The member whose points become coupons. The clerk finds her by card or mobile number, and her points are read anew after an
// exchange that wasn't made.
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, latest, recordOf, request, text } from 'kit';
import { showMember, showMemberPoints } from '../_memberPoints';

interface SearchCallbacks {
  found: () => unknown;
  failed: (msg: string, retry: () => unknown) => unknown;
}

export const noMember = '请选择会员或输入有效的会员卡号';

export let member: ServerRecord | undefined;
let callbacks: SearchCallbacks;
/** The latest search text. */
let asked = '';
let isSearching = false;

const box = () => $<HTMLInputElement>('#vipCardNo');

const read = (search: string) => {
  const v1 = { search, department_id: VekApi.getLoginUser().DEPARTID };
  return request('miraBillsVipService.vip.archives.QueryVipInformation', { v1 });
};
const readLatest = latest((search: string) => covered(read(search)));

/** Shows the member in the search panel and in the exchange form. */
function setMember(found?: ServerRecord): void {
  member = found;
  $('.next').toggleClass('dn', !found);
  $('.finder > .nodata').toggleClass('dn', Boolean(found));
  $('.found').empty();
  if (!found) return;
  showMember('.found', found);
  showMemberPoints('.exchange > .member', found);
}

/** Searches for this card or mobile number, or else for the one in the box. */
export async function findMember(search = String(box().val())): Promise<void> {
  asked = search.trim();
  if (!asked) return;
  box().val(asked).trigger('input');
  setMember();
  isSearching = true;
  const result = await readLatest(asked);
  if (!result) return;
  isSearching = false;
  const found = result.success ? recordOf(result.data) : undefined;
  if (text(found, 'CARD_ID')) {
    setMember(found);
    await callbacks.found();
  } else callbacks.failed(result.success ? noMember : result.msg || '查询会员失败', findMember);
}

/** Prepares the search box. One of the callbacks runs after each search. */
export function prepareSearch(given: SearchCallbacks): void {
  callbacks = given;
  definePage({
    /** The enter key also takes the cursor out of the box, which has started the search already. */
    doSearch: () => void (isSearching || findMember()),

    onSearchLeft() {
      if (String(box().val()).trim() !== asked) void findMember();
    },

    /** Drops the member when the clerk types another number, so that the exchange can't go on with the wrong one. */
    onTyped(typed: string) {
      if (!member || typed.trim() === asked) return;
      asked = '';
      setMember();
    },

    async toChooseVip() {
      const params = { title: '选择VIP', content: 'html/shop/vip_list' };
      const question = { url: 'base', name: 'choose_vip_list', inWindow: true, eventName: 'ON_SHOP_VIP_CHOOSE', params };
      const card = text(await VekApiUI.ask(question), 'card_id');
      if (card) await findMember(card);
    },
  });
}

/** Shows the member's present points, which a colleague may have spent. The chosen coupons stay. */
export async function showPoints(): Promise<void> {
  const { success, data } = await read(text(member, 'CARD_ID'));
  const now = success ? recordOf(data) : undefined;
  // The clerk may have searched for another member meanwhile.
  if (text(now, 'VIP_ID') === text(member, 'VIP_ID')) setMember(now);
}
