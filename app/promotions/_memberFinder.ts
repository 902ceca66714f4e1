// Finds the member whom a clerk wants to serve, by a search or in the list of the store's members.
import { $, Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, onPull, text } from 'kit';
import { describeMember, factsLine } from '../members/shared/memberRow';
import markup from './_memberFinder.html';

interface FinderOptions {
  /** Called with the member that was tapped or chosen. */
  open: (member: ServerRecord) => void;
  /** Whether pulling the page down lists all members when there is no search text. */
  pullsAll?: boolean;
}

let members: List<ServerRecord> | undefined;
/** The search text of the present list. */
let asked = '';

const box = () => $<HTMLInputElement>('#vipCardNo');
const typed = () => String(box().val()).trim();

/** Searches for the text in the box. */
export function searchMembers(): void {
  asked = typed();
  box().val(asked).trigger('input');
  if (members) return members.reload();
  members = list({
    service: (query) => Brel.vip.queryVipByKey(query),
    pageSize: 10,
    row: 'member',
    query: ({ page: pageIndex, size: pageSize }) => ({ search: asked, pageIndex, pageSize, query_type: 0 }),
    fields: (member) => ({
      ...describeMember(member),
      more: factsLine(text(member, 'department_name'), text(member, 'card_id')),
      onlyOpens: true,
    }),
  });
}

/** Fills the page's `<div class="member-finder"></div>`. */
export function memberFinder({ open, pullsAll }: FinderOptions): void {
  $('.member-finder').append(markup);
  VekApiUI.initLayout();

  const refresh = () => (typed() || pullsAll ? searchMembers() : device.events.refreshed());
  onPull(refresh);

  definePage({
    /** The enter key also takes the cursor out of the box, so the search for this text may be running already. */
    doSearch() {
      if (typed() && !(typed() === asked && $('.list').hasClass('loading'))) searchMembers();
    },

    onSearchLeft() {
      if (typed() && typed() !== asked) searchMembers();
    },

    openMember: open,

    /** The list of members stays open, so that the clerk can serve one member after the other. */
    toVipList() {
      const params = { title: '选择VIP', content: 'html/shop/vip_list', isClose: '0' };
      const question = { url: 'base', name: 'shop_vip', inWindow: true, eventName: 'ON_SHOP_VIP_CHOOSE', params };
      void VekApiUI.ask<ServerRecord>(question, (member) => text(member, 'card_id') && open(member));
    },
  });
}
