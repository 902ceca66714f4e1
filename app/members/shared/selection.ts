// Lets the person choose several members of the page's `<div class="list choosable">`. The page has a button with
// `tap="toggleChoosing"`, and a `foot-bar` with a tick `tap="chooseAll"` and the button that acts on the chosen.
import { $, definePage, type ServerRecord } from 'core';
import { text } from 'kit';

export interface SelectionRules {
  /** What the button says that begins it. */
  start?: string;
  /** What the button says for so many members. */
  action: (count: number) => string;
  /** "All" are the rows that are loaded, not the whole list, and each of them can be taken back. */
  isOfLoadedRows?: boolean;
  /** Who has ticked every member, or every row where "all" are these, has chosen all. */
  fillsUp?: boolean;
  /** Ticks stay when the choosing ends, and "all" also holds for the next list. */
  lasts?: boolean;
}

const idOf = (member: ServerRecord) => text(member, 'vip_id');

let rules: SelectionRules = { action: String };
let total = 0;
let isAll = false;

const ticks = () => $('.list .row > .tick');
const ticked = () => ticks().filter('.checked');

export const selection = definePage({
  setRules: (given: SelectionRules) => void (rules = given),

  isChoosing: () => $('.list').hasClass('show-choose'),

  /** Whether the whole list is chosen, with the members that nobody has scrolled to. */
  isWholeList: () => isAll && !rules.isOfLoadedRows,

  /** The records of the ticked rows. */
  getTicked: (): ServerRecord[] =>
    ticked()
      .parent()
      .toArray()
      .map((row) => $.data(row, 'record')),

  /** For a row that is about to be drawn. Who was chosen stays so when the list is read anew. */
  tickOf(member: ServerRecord): string {
    const isChosen = selection.isWholeList() || selection.getTicked().some((one) => idOf(one) === idOf(member));
    return isChosen ? 'checked' : '';
  },

  /** The list tells this after each page, with the number of all its members. */
  onRowsDrawn(count: number) {
    total = count;
    selection.calculateSelectVipCount();
  },

  setChoosing(isOn: boolean) {
    $('.list').toggleClass('show-choose', isOn);
    $('.foot-bar').toggleClass('dn', !isOn);
    $('[tap="toggleChoosing"]').text(isOn ? '取消' : (rules.start ?? '多选'));
    if (!rules.lasts) selection.tickAll(false);
  },

  toggleChoosing(): void {
    selection.setChoosing(!selection.isChoosing());
  },

  chooseAll(): void {
    selection.tickAll(!isAll);
  },

  tickAll(value: boolean) {
    isAll = value;
    ticks().toggleClass('checked', value);
    selection.calculateSelectVipCount();
  },

  tick(row: HTMLElement) {
    if (selection.isWholeList()) return;
    $(row).children('.tick').toggleClass('checked');
    selection.calculateSelectVipCount();
  },

  calculateSelectVipCount() {
    const count = ticked().length;
    if (!count || count < ticks().length) isAll = false;
    // Ticking each row that is loaded says nothing about members whom nobody has seen yet.
    else if (rules.fillsUp && (rules.isOfLoadedRows || count >= total)) isAll = true;
    $('.foot-bar .tick').toggleClass('checked', isAll);
    $('.foot-bar .btn').text(rules.action(selection.isWholeList() ? total : count));
  },
});
