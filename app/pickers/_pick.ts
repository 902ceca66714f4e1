import { $, createRows, definePage, VekApiUI, type RequestResult, type ServerRecord } from 'core';
import { list, request, text } from 'kit';
import { moveFocus } from './_arrows';

type Fields = Record<string, any>;
type ListOptions<T extends ServerRecord> = Parameters<typeof list<T>>[0];

interface PickOptions<T extends ServerRecord> extends ListOptions<T> {
  /** The fields that hold a record's id and name. */
  id: string;
  name: string;
  /** Whether several can be chosen. They stay chosen during a search for others, unless the window's footer counts them. */
  multi?: boolean;
  /** The records that are chosen at first, unless the window's footer counts them; their ids are enough. */
  chosen?: Fields[];
  /** Called at each tap with the record, and with false when it is no longer chosen. */
  picked?: (record: T, isChosen: boolean) => void;
  /** Called with the number of chosen records and of all, whenever one of them may have changed. */
  changed?: (chosen: number, total: number) => void;
  /**
   * Called with the chosen records: at the tap on a row or, where several can be chosen, by the window's footer
   * `foot_select_btn`. A page with another way to confirm leaves this out and asks for `chosen`.
   */
  done?: (chosen: T[]) => void;
}

export interface PickList<T> {
  /** The chosen records, in the order of the list. */
  chosen(): T[];
  /** Chooses these records in place of the former ones. */
  choose(records: T[]): void;
  /** All records of the list, also those that aren't loaded yet; undefined after a failure, which is shown. */
  all(): Promise<T[] | undefined>;
  reload(): void;
  /** Reads anew what is shown. */
  refresh(): void;
}

const atOnce = 500;
/** How many chosen records are shown at most. More don't fit on the screen anyway. */
const shownChips = 40;
const chip = '<div class="vek-op checked" tap="pick" repeat><span class="text-ov">${label}</span></div>';

/** The rows of all lists on the page call this function. Each list has stored its own one at its elements. */
definePage({
  pick(record: unknown, element: HTMLElement) {
    const holder = $(element)
      .parents()
      .toArray()
      .find((parent) => $.data(parent, 'pick'));
    ($.data(holder!, 'pick') as (picked: unknown) => void)(record);
  },
});

/**
 * A list to choose from, loaded page by page as the kit's `list` is, whose options it takes:
 *
 *     pickList({ service: '…QueryClerkListService', query, id: 'clerk_id', name: 'clerk_name', multi, done });
 *
 * The page holds `<div class="list"></div>` and a template `row` with `tap="pick"`. What is chosen has the class
 * `checked`; `<i class="tick-mark" if="${multi}"></i>` shows it where several can be chosen, and `<div class="picked">`
 * keeps them all in sight.
 */
export function pickList<T extends ServerRecord>(options: PickOptions<T>): PickList<T> {
  const { service, fields, loaded, id, name, multi = false, picked, changed, done } = options;
  const box = $(options.at ?? '.list');
  const tray = $('.picked');
  const idOf = (record: Fields) => text(record, id);
  /**
   * Whether the window's footer counts the choices. It counts the ticks that the list shows, and its "all" means the loaded rows.
   */
  const hasCount = multi && /foot_select_btn/.test(device.page.params.footer_file);
  const chosen = new Map(hasCount ? [] : options.chosen?.map((record) => [idOf(record), record as T]));

  /** The list's latest request, with the search and the filters to which its rows belong. */
  let asked: Fields = {};
  let total = 0;

  /** A record without an id can't be chosen, and isn't shown. */
  async function ask(query: Fields): Promise<RequestResult> {
    const result = await request(service, query);
    const found = result.data?.data;
    return Array.isArray(found) ? { ...result, data: { ...result.data, data: found.filter(idOf) } } : result;
  }

  const rows = () => box.find<HTMLElement>('[tap="pick"]');
  const recordOf = (row: HTMLElement): T => $.data(row, 'record');
  const records = () => rows().toArray().map(recordOf);

  /** The chosen records in the order of the list. Those that the list doesn't show now come last. */
  function inOrder(): T[] {
    const places = new Map(records().map((record, place) => [idOf(record), place]));
    const placeOf = (record: T) => places.get(idOf(record)) ?? places.size;
    return [...chosen.values()].sort((one, other) => placeOf(one) - placeOf(other));
  }

  function show(): void {
    const all = rows().toArray();
    for (const row of all) {
      const isChosen = chosen.has(idOf(recordOf(row)));
      row.classList.toggle('checked', isChosen);
      row.setAttribute('aria-selected', String(isChosen));
    }
    changed?.(chosen.size, total);
    if (!multi) return;
    const named = [...chosen.values()]
      .filter((record) => text(record, name))
      .slice(-shownChips)
      .reverse();
    tray.empty().append(createRows(chip, named, (record) => ({ label: text(record, name) })));
    if (!hasCount) return;
    const isAll = all.length > 0 && all.every((row) => row.classList.contains('checked'));
    void VekApiUI.callFunction(device.page.window, '', 'onSlectAll', [isAll, chosen.size]);
  }

  function pick(record: T): void {
    const isChosen = !multi || !chosen.has(idOf(record));
    if (!multi) chosen.clear();
    if (isChosen) chosen.set(idOf(record), record);
    else chosen.delete(idOf(record));
    show();
    picked?.(record, isChosen);
    if (!multi) done?.([record]);
  }

  function choose(these: T[]): void {
    chosen.clear();
    for (const record of these) chosen.set(idOf(record), record);
    show();
  }

  async function all(): Promise<T[] | undefined> {
    const here = records();
    if (here.length >= total) return here;
    VekApiUI.loader.show();
    const found: T[] = [];
    for (let pageIndex = 1; found.length < total; pageIndex++) {
      const result = await ask({ ...asked, pageIndex, pageSize: atOnce });
      if (!result.success) {
        void VekApiUI.showToast(result.msg || '查询数据失败');
        return undefined;
      }
      const more: T[] = result.data?.data ?? [];
      if (!more.length) break;
      found.push(...more);
    }
    return found;
  }

  box.add(tray).data('pick', pick);
  box.attr({ role: 'listbox', 'aria-multiselectable': String(multi) });
  // The keys work from the search box too. The handler must not return false, because the key would then be swallowed.
  $(document).on('keydown', (event) => {
    if (box.is(':visible')) moveFocus(event, rows());
  });
  // Takes the keyboard from the page that has opened this one.
  window.focus();
  if (multi && done) {
    definePage({
      onFooterSelectAll(isAll: boolean) {
        choose(isAll === false ? [] : records());
        return chosen.size;
      },
      onFootCommitBtn: () => done(inOrder()),
    });
  }

  const { reload, refresh } = list<T>({
    ...options,
    async service(query) {
      asked = query;
      // A list that starts anew has other rows, so the ticks are removed.
      if (hasCount && !rows().length) choose([]);
      const result = await ask(query);
      // After a failed first page there is nothing to choose from.
      if (!result.success && !rows().length) changed?.(chosen.size, (total = 0));
      return result;
    },
    fields: (record, index) => ({ ...fields?.(record, index), multi: Number(multi) }),
    loaded(found) {
      total = found.total;
      // A record that was chosen by its id alone gets its name here.
      for (const record of found.rows) if (chosen.has(idOf(record))) chosen.set(idOf(record), record);
      show();
      loaded?.(found);
    },
  });

  return {
    chosen: inOrder,
    choose,
    all,
    reload,
    refresh,
  };
}
