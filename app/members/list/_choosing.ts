import { $, definePage, sendVipSms, VekApiUI, type ServerRecord } from 'core';
import { text } from 'kit';
import { phoneOf } from '../_facts';
import { getAllVips, listed } from './_listed';

let isAll = false;
const ticks = () => $('.list .row > .tick');
const ticked = () => ticks().filter('.checked');

/** Lets the person choose several members of the page's list, to write to them. */
export const choosing = definePage({
  isChoosing: () => $('.list').hasClass('show-choose'),

  /** Of a new row: who has chosen all has also chosen those who come with a later page. */
  tickClass: () => (isAll ? 'checked' : ''),

  setChoosing(isOn: boolean) {
    $('.list').toggleClass('show-choose', isOn);
    $('.foot-bar').toggleClass('dn', !isOn);
    $('[tap="toggleChoosing"]').text(isOn ? '取消' : '多选');
    choosing.tickAll(false);
  },

  toggleChoosing(): void {
    choosing.setChoosing(!choosing.isChoosing());
  },

  chooseAll(): void {
    choosing.tickAll(!isAll);
  },

  tickAll(value: boolean) {
    isAll = value;
    ticks().toggleClass('checked', value);
    choosing.calculateSelectVipCount();
  },

  tick(row: HTMLElement) {
    if (isAll) return;
    $(row).children('.tick').toggleClass('checked');
    choosing.calculateSelectVipCount();
  },

  calculateSelectVipCount() {
    const count = isAll ? listed.total : ticked().length;
    // Ticking each row that is loaded says nothing about members whom nobody has seen yet.
    isAll = count > 0 && count >= listed.total;
    $('.foot-bar .tick').toggleClass('checked', isAll);
    $('.foot-bar .btn').text(count ? `发短信（${count}）` : '发短信');
  },

  async writeToChosen() {
    const rows: ServerRecord[] = ticked()
      .parent()
      .toArray()
      .map((row) => $.data(row, 'record'));
    if (!rows.length) return VekApiUI.showToast('请先选择会员');
    const members = isAll && rows.length < listed.total ? await getAllVips() : rows;
    if (!members) return;
    const reachable = members.filter((member) => text(member, 'vip_id') && phoneOf(member));
    if (!reachable.length) return VekApiUI.showToast('所选会员无手机号码信息');
    await sendVipSms(reachable.map((member) => text(member, 'vip_id')).join(), reachable.map(phoneOf).join(), null, {
      index_vip_filter: listed._d_quer_filter,
      selectAll: isAll ? '1' : '0',
      is_index_vip: '1',
      selectAllNum: String(members.length),
    });
  },
});
