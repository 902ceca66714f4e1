// Lets the user choose several styles of a list, for an operation on all of them.
import { $ } from 'core';

const ticks = () => $('.list .tick');

export const isOn = (): boolean => $('.list').hasClass('show-choose');

export const styleIds = (): string[] =>
  ticks()
    .filter('.checked')
    .toArray()
    .map((tick) => $(tick).closest('.row').attr('style_id')!);

export function recount(): void {
  const count = styleIds().length;
  $('.foot-bar .count').text(count);
  // An empty list has 0 ticks of 0, which must not show as everything chosen.
  $('.foot-bar .tick').toggleClass('checked', count > 0 && count === ticks().length);
}

export function turn(on: boolean): void {
  $('.list').toggleClass('show-choose', on);
  $('.foot-bar').toggleClass('dn', !on);
  $('.list-title .btn').text(on ? '取消' : '批量设置');
  // Turning the mode on or off starts from an empty choice, and the count has to follow.
  ticks().removeClass('checked');
  recount();
}

export function toggleRow(row: HTMLElement): void {
  $(row).find('.tick').toggleClass('checked');
  recount();
}

export function toggleAll(): void {
  // Goes by the box as `recount` left it: with 2 of 3 rows ticked it is clear, so a tap ticks all
  // three and the next clears them.
  ticks().toggleClass('checked', !$('.foot-bar .tick').hasClass('checked'));
  recount();
}
