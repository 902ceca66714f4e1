// Lets the user choose several members of the page's `<div class="list choosable">`. The page has a button with
// `tap="toggleChoosing"`, and a `foot-bar` with a tick `tap="chooseAll"` and the button that acts on the chosen members.
import { $, definePage, type ServerRecord } from 'core';
import { text } from 'kit';

export interface SelectionRules {
  /** The text of the button that begins the choosing. */
  start?: string;
  /** The text of the button for this number of chosen members. */
  action: (count: number) => string;
  /** "All" means the rows that are loaded, not the whole list. Each of these rows can be unticked again. */
  isOfLoadedRows?: boolean;
  /** If the user has ticked every member one by one, "all" is ticked too. With `isOfLoadedRows` the loaded rows are enough. */
  fillsUp?: boolean;
  /** The ticks stay when the choosing ends, and "all" also holds for the next list. */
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

  /** Whether the whole list is chosen, including members whose rows aren't loaded. */
  isWholeList: () => isAll && !rules.isOfLoadedRows,

  /** The records of the ticked rows. */
  getTicked: (): ServerRecord[] =>
    ticked()
      .parent()
      .toArray()
      .map((row) => $.data(row, 'record')),

  /** Called for a row that is about to be drawn. A chosen member stays chosen when the list is read anew. */
  tickOf(member: ServerRecord): string {
    const isChosen = selection.isWholeList() || selection.getTicked().some((one) => idOf(one) === idOf(member));
    return isChosen ? 'checked' : '';
  },

  /** The list calls this after each page, with the number of all its members. */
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
    // If every loaded row is ticked, there may still be members whose rows aren't loaded.
    else if (rules.fillsUp && (rules.isOfLoadedRows || count >= total)) isAll = true;
    $('.foot-bar .tick').toggleClass('checked', isAll);
    $('.foot-bar .btn').text(rules.action(selection.isWholeList() ? total : count));
  },
});
