import $ from 'jquery';
import { definePage } from '../runtime/page';
import { Vek } from '../runtime/Vek';
import * as PopUp from '../ui/popup';
import { questions, type Question } from './filterQuestions';

/** What is asked for, field by field as the server's lists take it; "" sets no limit. */
export type FilterAnswer = Record<string, string>;

export interface FilterValue {
  name?: string;
  /** Of a range both ends, as "0,500"; one may be missing. "-1" is for the person to say, as `valueType` tells. */
  value?: string;
  valueType?: keyof typeof questions;
  /** More fields that are asked for while this value is chosen; a text is read as a literal. */
  ex_attr?: string | Record<string, string>;
  /** "1": chosen as long as nobody has chosen anything. */
  SELECTED?: string;
}

/** A row of the table that makes a panel. The server's records may have their fields in capitals. */
export interface FilterGroup {
  /** The field of the answer; a range has two, with "_beg" and "_end" behind it. */
  code: string;
  name: string;
  type?: 'range';
  /** "1": several values can be chosen. */
  multi?: string;
  /** The values, in a list or each under its name. */
  items: FilterValue[] | Record<string, string | FilterValue | undefined>;
}

interface Choice {
  name: string;
  value: string;
  extra: Record<string, unknown>;
  isDefault: boolean;
  question?: Question;
  /** What the ids stand for that the person chose. */
  names?: string;
  chip: JQuery;
}

/** Longer groups are folded at first, and very long ones can be searched. */
const [few, many] = [9, 30];
/** Not more than half a dozen Chinese letters fit into a third of the panel. */
const isLong = ({ name }: Choice) => name.replace(/[ -~]/g, '').length > 5;

const read = (record: unknown, name: string): string => {
  const value = Vek.getVal(record, name, '1');
  return Vek.isNullOrEmpty(value) ? '' : String(value);
};

/** A record, or the text of one; what else the text may be is not for the server to say. */
const readExtra = (extra: unknown): object => (Vek.isObject(extra) ? extra : /^\s*\{/.test(String(extra)) ? Vek.eval(extra) : {});

function readChoice(item: unknown): Choice {
  const value = read(item, 'value');
  const name = read(item, 'name') || value.replace(',', '~');
  const question = value === '-1' ? questions[read(item, 'valueType') as keyof typeof questions] : undefined;
  return {
    name,
    value: question ? '' : value,
    extra: { ...readExtra(Vek.getVal(item, 'ex_attr', '1')) },
    isDefault: read(item, 'SELECTED') === '1',
    question,
    chip: $('<div class="vek-op" role="option" tap>').text(name),
  };
}

function readChoices(items: unknown): Choice[] {
  const named = ([name, value]: [string, unknown]) => (Vek.isObject(value) ? { name, ...value } : { name, value });
  const list = Vek.isObject(items) ? Object.entries(items).filter(([, value]) => value !== undefined).map(named) : items;
  if (!Array.isArray(list)) return [];
  return [{ name: '全部' }, ...list.filter((item) => read(item, 'name') || read(item, 'value'))].map(readChoice);
}

/** Leaves the values that hold the typed text. */
const createSearch = (choices: Choice[]): JQuery =>
  $<HTMLInputElement>('<input class="filter-search" type="search" placeholder="搜索" enterkeyhint="search">').on('input', function () {
    const word = this.value.trim().toLowerCase();
    for (const { chip, name } of choices) chip.toggleClass('dn', !name.toLowerCase().includes(word));
  });

function createGroup(record: FilterGroup, given: FilterAnswer, isOpen: boolean) {
  const [code, title] = [read(record, 'code'), read(record, 'name')];
  const [isRange, isMulti] = [read(record, 'type') === 'range', read(record, 'multi') === '1'];
  const fields = isRange ? [`${code}_beg`, `${code}_end`] : [code];
  /** What a choice says in each of the fields. */
  const partsOf = ({ value }: Choice) => (isRange ? [...value.split(','), ''].slice(0, 2) : [value]);
  const choices = readChoices(Vek.getVal(record, 'items', '1'));
  const all = choices[0];
  let chosen = choices.slice(0, 1);

  function show(): void {
    for (const choice of choices) {
      const isChosen = chosen.includes(choice);
      choice.chip.toggleClass('checked', isChosen).attr('aria-selected', String(isChosen));
    }
  }

  /** Takes what the person said for a choice, and shows it there. */
  function say(choice: Choice, said: { value: string; names?: string }): void {
    Object.assign(choice, said);
    const { chip, name, names, value } = choice;
    chip.addClass('said').text(name).append($('<b>').text(names ?? value.replace(',', ' ~ ')));
  }

  /** The last value that is chosen stays so. */
  function choose(choice: Choice): void {
    const others = chosen.filter((one) => one !== choice && one !== all);
    if (!isMulti || choice === all) chosen = [choice];
    else if (choice.question || !chosen.includes(choice)) chosen = [...others, choice];
    else if (others.length) chosen = others;
    show();
  }

  async function tap(choice: Choice): Promise<void> {
    const said = await choice.question?.({ title, isRange, isMulti, value: choice.value });
    if (said) say(choice, said);
    if (said || !choice.question) choose(choice);
  }

  /** Chooses what was asked for before. What isn't in the list was said by the person. */
  function restore(): void {
    const wanted = fields.map((field) => read(given, field));
    const isSame = (part: string, at: number) => part === wanted[at] || (isMulti && (!part || wanted[at]!.split(',').includes(part)));
    const fitting = choices.filter(({ extra }) => Object.entries(extra).every(([field, value]) => ['', String(value)].includes(read(given, field))));
    const listed = fitting.filter((choice) => choice.value && partsOf(choice).every(isSame));
    const own = wanted.some(Boolean) && fitting.find(({ question }) => question);
    if (own && !listed.length) say(own, { value: wanted.join(), names: given[`${code}_name`] });
    const isNew = fields.every((field) => Vek.getVal(given, field, '1') === undefined);
    const found = listed.length ? listed : own ? [own] : choices.filter(({ isDefault }) => isDefault && isNew);
    if (found.length) chosen = isMulti ? found : found.slice(0, 1);
    show();
  }

  const chips = $('<div class="vek-ops" role="listbox">').attr({ 'aria-label': title, 'aria-multiselectable': String(isMulti) });
  const head = $('<div class="filter-title">').text(title);
  chips.toggleClass('wide', choices.some(isLong));
  chips.append(choices.map(({ chip }) => chip)).on('click', '.vek-op', function () {
    void tap(choices[$(this).index()]!);
  });
  const search = choices.length > many ? createSearch(choices) : $();
  if (choices.length > few) {
    chips.toggleClass('folded', !isOpen);
    $('<div class="slide-ico" tap aria-label="更多">').toggleClass('dw', isOpen).appendTo(head).on('click', function () {
      search.val('').trigger('input');
      $(this).toggleClass('dw', !chips.toggleClass('folded').hasClass('folded'));
    });
  }
  restore();

  return {
    element: $('<div>').append(head, search, chips),
    write(answer: FilterAnswer) {
      const inOrder = choices.filter((choice) => chosen.includes(choice));
      delete answer[`${code}_name`];
      for (const { extra, names } of inOrder) Object.assign(answer, extra, names && { [`${code}_name`]: names });
      fields.forEach((field, at) => (answer[field] = inOrder.map((choice) => partsOf(choice)[at]).filter(Boolean).join()));
    },
    reset: () => all && choose(all),
  };
}

type Groups = FilterGroup | FilterGroup[] | false;
/** Asks the server for groups; undefined when it failed. */
type Load = () => Promise<Groups | undefined>;

const markup = `
  <div class="dialog-mask side" tap="leave"><div class="drawer" role="dialog" aria-modal="true" aria-label="筛选" tabindex="-1">
    <div class="filter"></div>
    <div class="btns"><button type="button" class="btn" tap="reset">重置</button><button type="button" class="btn primary" tap="confirm">确定</button></div>
  </div></div>`;

/**
 * Makes a page a panel of filters that comes in from the right. The page is a table of groups and nothing else:
 *
 *     export const page = filterPanel(() => [{ code: 'sex', name: '性别', items: { 男: '1', 女: '2' } }]);
 *
 * Groups that the server has to be asked for are a function; the others show at once. The opener gives the last answer
 * as `filters`. The next one also has what no group asks for, unless the panel `isWhole`. Without a choice it is -1.
 */
export function filterPanel(getGroups: () => (Groups | Load)[], { isWhole = false } = {}) {
  const { filters, selectFilters, expandAll, expands } = device.page.params;
  let given: FilterAnswer = { ...(filters ?? selectFilters) };
  /** What each row of the table has become; those that still load are missing. */
  const drawn: ReturnType<typeof createGroup>[][] = [];

  const page = definePage({
    ready() {
      $(document.body).html(markup);
      PopUp.open(page.cancel);
      const { top, bottom } = device.facts.safeArea();
      $('.drawer').css({ paddingTop: top, paddingBottom: bottom });
      const table = page.getGroups();
      if (!table.length) $('.filter').addClass('nodata').text('暂无数据');
      for (const [at, groups] of table.entries()) {
        const place = $('<div>').appendTo('.filter');
        if (typeof groups === 'function') void page.load(at, place, groups);
        else page.draw(at, place, groups);
      }
    },

    getGroups,

    async load(at: number, place: JQuery, ask: Load) {
      place.addClass('load-more loading').empty();
      const groups = await ask();
      if (groups !== undefined) return page.draw(at, place, groups);
      const again = $('<button type="button" class="btn soft small">重试</button>').on('click', () => void page.load(at, place, ask));
      place.removeClass('loading').append('加载失败', again);
    },

    draw(at: number, place: JQuery, groups: Groups) {
      const isOpen = ({ code }: FilterGroup) => String(expandAll) === '1' || read(expands, code) === '1';
      drawn[at] = [groups || []].flat().map((group) => createGroup(group, given, isOpen(group)));
      place.removeClass().append(drawn[at].map(({ element }) => element));
    },

    leave: PopUp.leave,

    /** Nothing is asked for any more, also not what only the opener knows. */
    reset() {
      given = {};
      for (const group of drawn.flat()) group.reset();
    },

    confirm() {
      // Nobody can tell what belongs to a row that hasn't come: until then all stays.
      const isComplete = Object.keys(drawn).length === $('.filter').children().length;
      const answer: FilterAnswer = isWhole && isComplete ? {} : { ...given };
      for (const group of drawn.flat()) group.write(answer);
      PopUp.answer(answer);
    },

    cancel: () => PopUp.answer(-1),
  });
  return page;
}
