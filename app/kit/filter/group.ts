import { $, Vek } from 'core';
import { questions, type Question } from './questions';

/** The fields by which a list is filtered, as the server takes them; "" sets no limit. */
export type FilterAnswer = Record<string, string>;

export interface FilterValue {
  name?: string;
  /**
   * For a range both ends, as "0,500"; one may be missing. "-1": the user enters the value, in the way that `valueType`
   * names.
   */
  value?: string;
  valueType?: keyof typeof questions;
  /** More fields for the answer while this value is chosen; a text is read as an object literal. */
  ex_attr?: string | Record<string, string>;
  /** "1": this value is chosen at first. */
  SELECTED?: string;
}

/** A group of values in the panel. In the server's records the fields may be in capitals. */
export interface FilterGroup {
  /** The field of the answer. A range fills two fields: this name with "_beg" and with "_end" behind it. */
  code: string;
  name: string;
  type?: 'range';
  /** "1": several values can be chosen. */
  multi?: string;
  /** "1": the service can filter only by members who bought something, so the panel doesn't ask whether they did. */
  buyersOnly?: string;
  /** The values, in a list or by their names. Undefined when they could not be loaded. */
  items?: FilterValue[] | Record<string, string | FilterValue | undefined>;
}

interface Choice {
  name: string;
  value: string;
  extra: Record<string, unknown>;
  isDefault: boolean;
  question?: Question;
  /** The names for the ids that the user chose. */
  names?: string;
  chip: JQuery;
}

/** Groups with more values than `few` are folded at first; those with more than `many` also have a search field. */
const [few, many] = [9, 30];
/** A chip takes a third of the panel's width, and no more than five Chinese characters fit into it. */
const isLong = ({ name }: Choice) => name.replace(/[ -~]/g, '').length > 5;

const read = (record: unknown, name: string): string => {
  const value = Vek.getVal(record, name, '1');
  return Vek.isNullOrEmpty(value) ? '' : String(value);
};

/** The extra fields as an object, or as the text of one. Any other text of the server is not evaluated. */
const readExtra = (extra: unknown): object => (Vek.isObject(extra) ? extra : /^\s*\{/.test(String(extra)) ? Vek.eval(extra) : {});

const createChip = (name: string): JQuery => $('<div class="vek-op" role="option" tap>').text(name);
const mark = (chips: JQuery, isChosen: boolean) => chips.toggleClass('checked', isChosen).attr('aria-selected', String(isChosen));

function readChoice(item: unknown): Choice {
  const value = read(item, 'value');
  const name = read(item, 'name') || value.replaceAll(',', '~');
  const question = value === '-1' ? questions[read(item, 'valueType') as keyof typeof questions] : undefined;
  return {
    name,
    value: question ? '' : value,
    extra: { ...readExtra(Vek.getVal(item, 'ex_attr', '1')) },
    isDefault: read(item, 'SELECTED') === '1',
    question,
    chip: createChip(name),
  };
}

function readChoices(items: unknown, hasAll: boolean): Choice[] {
  const named = ([name, value]: [string, unknown]) => (Vek.isObject(value) ? { name, ...value } : { name, value });
  const list = Vek.isObject(items)
    ? Object.entries(items)
        .filter(([, value]) => value !== undefined)
        .map(named)
    : items;
  if (!Array.isArray(list)) return [];
  return [...(hasAll ? [{ name: '全部' }] : []), ...list.filter((item) => read(item, 'name') || read(item, 'value'))].map(
    readChoice,
  );
}

/** A field that hides all values whose names don't contain the typed text. */
const createSearch = (choices: Choice[]): JQuery =>
  $<HTMLInputElement>('<input class="filter-search" type="search" placeholder="搜索" enterkeyhint="search">').on(
    'input',
    function () {
      const word = this.value.trim().toLowerCase();
      for (const { chip, name } of choices) chip.toggleClass('dn', !name.toLowerCase().includes(word));
    },
  );

/**
 * The groups that ask when members were active, and the field in which each says whether members bought something ("1")
 * or not ("0").
 */
const buyingFields = new Map([
  ['active', 'active_if_buy'],
  ['lastconsume', 'isNotBuy'],
]);

/** For a period of activity that the user enters, she also chooses whether members bought something in it. */
function createKinds(choice: Choice, field: string, given: FilterAnswer): JQuery {
  const kinds = (
    [
      ['有消费', '1'],
      ['无消费', '0'],
    ] as const
  ).map(([name, hasBought]) => {
    const chip = createChip(name).on('click', () => {
      choice.extra = { [field]: hasBought };
      mark(chip.parent().children(), false);
      mark(chip, true);
    });
    return chip;
  });
  const block = $('<div class="vek-ops wide" role="listbox" aria-label="时间段内">')
    .css('marginTop', 'var(--gap-s)')
    .append(kinds);
  kinds[read(given, field) === '0' ? 1 : 0]!.triggerHandler('click');
  return block;
}

export interface GroupOptions {
  /** The user can enter no day after today. */
  upToToday?: boolean;
  /** When the user takes back the last chosen value, "全部" is chosen. Without this option the last value stays chosen. */
  fallsBack?: boolean;
  /** False leaves "全部" out, and the first value is chosen at the beginning. */
  hasAll?: boolean;
  /** Called with a group's code after a tap on one of its values. */
  onTap?: (code: string) => void;
}

/** Draws a group in which the values of `given` are chosen. `write` puts the current choice into an answer. */
export function createGroup(
  record: FilterGroup,
  given: FilterAnswer,
  {
    isOpen,
    upToToday = false,
    fallsBack,
    hasAll = true,
    onTap,
    foldsAfter = few,
  }: GroupOptions & { isOpen: boolean; foldsAfter?: number },
) {
  const [code, title] = [read(record, 'code'), read(record, 'name')];
  const [isRange, isMulti] = [read(record, 'type') === 'range', read(record, 'multi') === '1'];
  const fields = isRange ? [`${code}_beg`, `${code}_end`] : [code];
  /** The value of a choice for each of the fields. */
  const partsOf = ({ value }: Choice) => (isRange ? [...value.split(','), ''].slice(0, 2) : [value]);
  const choices = readChoices(Vek.getVal(record, 'items', '1') ?? [], hasAll);
  const all = choices[0];
  const buyingField = read(record, 'buyersOnly') === '1' ? undefined : buyingFields.get(code);
  const ownPeriod = buyingField ? choices.find(({ question }) => question) : undefined;
  const kinds = ownPeriod ? createKinds(ownPeriod, buyingField!, given) : $();
  let chosen = choices.slice(0, 1);

  function show(): void {
    for (const choice of choices) mark(choice.chip, chosen.includes(choice));
    kinds.toggleClass('dn', !chosen.includes(ownPeriod!));
  }

  /** Takes the value that the user entered for a choice, and shows it on the chip. */
  function say(choice: Choice, said: { value: string; names?: string }): void {
    Object.assign(choice, said);
    const { chip, name, names, value } = choice;
    chip
      .addClass('said')
      .text(name)
      .append($('<b>').text(names ?? value.replace(',', ' ~ ')));
  }

  function choose(choice: Choice): void {
    const others = chosen.filter((one) => one !== choice && one !== all);
    if (!isMulti || choice === all) chosen = [choice];
    else if (choice.question || !chosen.includes(choice)) chosen = [...others, choice];
    else if (others.length) chosen = others;
    else if (fallsBack) chosen = [all!];
    show();
  }

  async function tap(choice: Choice): Promise<void> {
    const said = await choice.question?.({ title, isRange, isMulti, value: choice.value, upToToday });
    // If the user cancels, the choice from before stays.
    if (choice.question && !said) return;
    choose(choice);
    if (said) say(choice, said);
    onTap?.(code);
  }

  /** Chooses the values of the last answer. A value that isn't in the list was entered by the user. */
  function restore(): void {
    const wanted = fields.map((field) => read(given, field));
    const isSame = (part: string, at: number) =>
      part === wanted[at] || (isMulti && (!part || wanted[at]!.split(',').includes(part)));
    const isListed = (choice: Choice) => choice.value && partsOf(choice).every(isSame);
    // Two values may have the same range and differ only in their extra fields.
    const fits = ({ extra }: Choice) =>
      Object.entries(extra).every(([field, value]) => ['', String(value)].includes(read(given, field)));
    const asking = choices.filter(({ question }) => question);
    const own = wanted.some(Boolean) && (asking.find(fits) ?? asking[0]);
    const fitting = choices.filter(isListed).filter(fits);
    const listed = fitting.length || (own && fits(own)) ? fitting : choices.filter(isListed);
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
  if (choices.length > foldsAfter) {
    chips.toggleClass('folded', !isOpen);
    $('<div class="slide-ico" tap aria-label="更多">')
      .toggleClass('dw', isOpen)
      .appendTo(head)
      .on('click', function () {
        search.val('').trigger('input');
        $(this).toggleClass('dw', !chips.toggleClass('folded').hasClass('folded'));
      });
  }
  restore();

  return {
    element: $('<div>').append(head, search, chips, kinds),
    write(answer: FilterAnswer) {
      const inOrder = choices.filter((choice) => chosen.includes(choice));
      if (choices.some(({ names }) => names)) delete answer[`${code}_name`];
      for (const { extra, names } of inOrder) Object.assign(answer, extra, names && { [`${code}_name`]: names });
      fields.forEach(
        (field, at) =>
          (answer[field] = inOrder
            .map((choice) => partsOf(choice)[at])
            .filter(Boolean)
            .join()),
      );
    },
    reset: () => all && choose(all),
  };
}
