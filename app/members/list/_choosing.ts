import { $, definePage, sendVipSms, VekApiUI, type ServerRecord } from 'core';
import { phoneOf, read } from '../_facts';

interface Source {
  /** How many members the list has, scrolled to or not. */
  total(): number;
  /** All of them; undefined when they can't be read, which is shown. */
  getAll(): Promise<ServerRecord[] | undefined>;
  getQuery(): Record<string, unknown>;
}

/** Lets the person choose several members of the page's list, to write to them. */
export function createChoosing({ total, getAll, getQuery }: Source) {
  let isAll = false;
  const list = $('.list');
  const ticks = () => list.find('.row > .tick');
  const isOn = () => list.hasClass('show-choose');

  function show(): void {
    const count = isAll ? total() : ticks().filter('.checked').length;
    $('.foot-bar .btn').text(count ? `发短信（${count}）` : '发短信').prop('disabled', !count);
  }

  function tickAll(value: boolean): void {
    isAll = value;
    ticks().add('.foot-bar .tick').toggleClass('checked', value);
    show();
  }

  function toggle(value: boolean): void {
    list.toggleClass('show-choose', value);
    $('.foot-bar').toggleClass('dn', !value);
    $('[tap="toggleChoosing"]').text(value ? '取消' : '多选');
    tickAll(false);
  }

  async function write(): Promise<void> {
    const chosen = ticks().filter('.checked').parent().toArray().map((row) => $.data(row, 'record'));
    const members = isAll ? await getAll() : chosen;
    const reachable = members?.filter(phoneOf);
    if (!reachable) return;
    if (!reachable.length) return VekApiUI.showToast('所选会员无手机号码信息');
    await sendVipSms(reachable.map((member) => read(member, 'vip_id')).join(), reachable.map(phoneOf).join(), null, {
      index_vip_filter: getQuery(), selectAll: isAll ? '1' : '0', is_index_vip: '1', selectAllNum: String(members!.length),
    });
  }

  definePage({
    toggleChoosing: () => toggle(!isOn()),
    chooseAll: () => tickAll(!isAll && ticks().length > 0),
    writeToChosen: write,
  });

  return {
    isOn,
    leave: () => toggle(false),
    tick(row: HTMLElement) {
      if (isAll) return;
      $(row).children('.tick').toggleClass('checked');
      show();
    },
    /** Of a new row: who has chosen all has also chosen those who come with a later page. */
    tickClass: () => (isAll ? 'checked' : ''),
  };
}
