// Lets the user choose members by their ids, so that also members can be chosen whose rows aren't loaded. The rows have a tick;
// the page has a `foot-bar` with a tick `tap="chooseAll"` and the button that acts on the chosen members.
import { $, definePage, type RequestResult, VekApiUI } from 'core';
import { type Loaded, onDoubt, oneAtATime, rowsOf } from 'kit';
import { idOf } from './_members';

interface Rules {
  /** Asks for all members of the list. */
  askAll(): Promise<RequestResult>;
  /** The text of the button. */
  action(count: number, total: number): string;
  /** Called after "all" was ticked or unticked. */
  changedAll?(): void;
}

let rules: Rules;
let ids = new Set<string>();
let total = 0;
/**
 * Counts how often the choice was cleared. If that happens while all members are being read, they belong to a former list and
 * must not be chosen.
 */
let clearings = 0;

const isAll = () => total > 0 && ids.size === total;

function show(): void {
  for (const row of $('.choosable .vip-list-item'))
    $(row)
      .children('.tick')
      .toggleClass('checked', ids.has(idOf($.data(row, 'record'))));
  $('.foot-bar .tick').toggleClass('checked', isAll());
  $('.foot-bar .btn').toggleClass('disabled', !ids.size).text(rules.action(ids.size, total));
}

export const chosen = definePage({
  startChoosing(given: Rules) {
    rules = given;
    onDoubt(chosen.forgetGone);
    show();
  },

  ids: (): string[] => [...ids],
  isAll,

  /** Called for a row that is about to be drawn. */
  tickOf: (id: string): string => (ids.has(id) ? 'checked' : ''),

  /** The list calls this after each page. */
  onRows(loaded: Pick<Loaded<unknown>, 'total'>) {
    total = loaded.total;
    show();
  },

  clear() {
    clearings++;
    ids = new Set();
    show();
  },

  /** A member who has got a clerk meanwhile is no longer in the list, so she must not stay chosen. */
  async forgetGone() {
    const asked = clearings;
    const { success, data } = await rules.askAll();
    if (!success || asked !== clearings) return;
    const listed = new Set(rowsOf(data).map(idOf));
    ids = new Set([...ids].filter((id) => listed.has(id)));
    show();
  },

  tick(id: string) {
    if (!ids.delete(id)) ids.add(id);
    show();
  },

  chooseAll: oneAtATime(async () => {
    if (isAll()) {
      chosen.clear();
      return rules.changedAll?.();
    }
    const asked = clearings;
    VekApiUI.loader.show();
    const { success, msg, data } = await rules.askAll();
    if (asked !== clearings) return;
    if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
    ids = new Set(rowsOf(data).map(idOf));
    show();
    rules.changedAll?.();
  }),
});
