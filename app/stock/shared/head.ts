// The head of a bill: the kit's `<form>`, whose rows are named as the server's fields in small letters. The page has one.
import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, failureBlock, form, recordOf, request, rowsOf, text } from 'kit';
import { giveUp, type Params, send, settled, track } from './turns';

type Values = Record<string, string>;

interface HeadOptions {
  /** Whether the server has the bill. Until then the rows only keep what is entered. */
  exists: () => boolean;
  /** The code that answers the head, and what it is sent. */
  read: () => [code: string, params: Params];
  /** The code that saves it. It gets what all rows hold with the change, and the head as it was read. */
  save: (values: Values, record: ServerRecord) => [code: string, params: Params];
  /** What is said when that fails without a reason. */
  failed?: string;
  /** The fields that rows with a chooser show for the ids that they keep. */
  labels?: Values;
  /** Called with each head that was read. */
  loaded?: (record: ServerRecord) => void;
}

export interface Head {
  /** Shows what the server has. Until that has come there is no form, so that no blanks are saved in its place. */
  load(): Promise<void>;
  /**
   * Saves these rows, where the bill exists, and then shows them. `shown` are the texts of rows that keep an id. Where
   * nobody knows whether the server has them, the head is read anew.
   */
  change(changes: Values, shown?: Values): Promise<boolean>;
  chooseDay(name: string): Promise<void>;
  /** Lets the person choose one of these. The row keeps the first of the two fields and shows the second. */
  choose(name: string, title: string, entries: Entries, fields: [kept: string, shown: string]): Promise<void>;
}

/** The entries of a chooser, or undefined when they can't be had, which has been told. */
export type Entries = () => Promise<ServerRecord[] | undefined>;

/** The choices that a code answers. They are asked for once there are some; those without a name are none. */
export function entriesOf(code: string, name: string, params: Params = { depot_id: VekApi.getLoginUser().DEPARTID }): Entries {
  let known: ServerRecord[] = [];
  return async () => {
    if (known.length) return known;
    const { success, data, msg } = await covered(request(code, params));
    if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
    return (known = rowsOf(data).filter((entry) => text(entry, name)));
  };
}

/** The goods categories of the user's store. Most bills keep the name, `DICT_NAME`. */
export const categories = entriesOf('BB4C', 'DICT_NAME');

/** A copy of the record with these fields, in the letters in which it spells them. */
export function withFields(record: ServerRecord, values: ServerRecord): ServerRecord {
  const spelt = new Map(Object.keys(record).map((name) => [name.toLowerCase(), name]));
  const changes = Object.entries(values).map(([name, value]) => [spelt.get(name.toLowerCase()) ?? name, value]);
  return { ...record, ...Object.fromEntries(changes) };
}

/** The server has 0 for what nobody has filled in. */
const filledIn = (record: ServerRecord): ServerRecord =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => String(value) !== '0'));

/**
 * Each change sends all rows. What a colleague has changed since `before` comes into those that the person has left alone.
 * Where both have changed the same row she is asked; false when hers gives way.
 */
export async function heedColleague(
  before: ServerRecord,
  now: ServerRecord,
  own: string[],
  labels: Values = {},
): Promise<boolean> {
  for (const name of Object.keys(form.values())) {
    const [was, is] = [before, now].map((head) => text(head, name).trim()) as [string, string];
    const value = form.value(name);
    if (was === is || value === is) continue;
    if (own.includes(name)) {
      const row = form.rowOf(name).find('.form-label').text();
      const question = { msg: `同事刚改过“${row}”，要换成您填的吗？`, sureText: '换成我的', cancelText: '保留同事的' };
      if (await VekApiUI.confirmPop(question)) continue;
    } else if (value !== was) continue;
    form.fill(name, is, text(now, labels[name] ?? name, name));
    if (own.includes(name)) return false;
  }
  return true;
}

export function headForm({ exists, read, save, failed = '保存单据信息失败', labels = {}, loaded }: HeadOptions): Head {
  const place = $('form');
  let record: ServerRecord | undefined;
  let latest = 0;
  let last: Promise<unknown> = Promise.resolve();

  async function load(): Promise<void> {
    const own = ++latest;
    place.siblings('.head-note').remove();
    // What was typed into a form that isn't filled yet would be lost.
    if (!record) place.addClass('dn').before('<div class="load-more loading head-note">正在加载</div>');
    await settled();
    const result = await request(...read());
    if (own !== latest) return;
    const found = result.success && recordOf(result.data);
    place.siblings('.head-note').remove();
    // What was read before still stands.
    if (!found && record) return void VekApiUI.showToast(`获取单据信息失败：${result.msg}`);
    place.toggleClass('dn', !found);
    if (!found) {
      const msg = `获取单据信息失败：${result.msg || '没有收到答复'}`;
      return void place.before(failureBlock('nodata failed head-failed head-note', { msg }, load));
    }
    record = found;
    form.fillFrom(filledIn(record), labels);
    loaded?.(record);
  }

  /** A colleague may have changed the head since. False when this change can't be made, or gives way to that one. */
  async function readAnew(changed: string[]): Promise<boolean> {
    const { success, data, msg } = await request(...read());
    const now = success && recordOf(data);
    if (!now) {
      giveUp(msg || failed);
      return false;
    }
    const before = record!;
    record = now;
    return heedColleague(filledIn(before), filledIn(now), changed, labels);
  }

  /** What was typed stands in its row already, and the person may be typing on. */
  async function put(changes: Values, shown: Values, isTyped: boolean): Promise<boolean> {
    if (exists()) {
      if (!record) {
        void VekApiUI.showToast('单据信息还没有加载');
        return false;
      }
      if (!(await readAnew(Object.keys(changes)))) return false;
      const call = save({ ...form.values(), ...changes, ...shown }, record);
      if (!(await send(...call, failed, isTyped ? undefined : load))) return false;
      record = withFields(record, { ...changes, ...shown });
    }
    if (isTyped) return true;
    for (const [name, value] of Object.entries(changes)) form.fill(name, value, shown[labels[name]!] ?? value);
    return true;
  }

  /** Each change sends the whole head, so it has to know what has come of the one before. */
  function change(changes: Values, shown: Values = {}, isTyped = false): Promise<boolean> {
    const turn = last.then(() => put(changes, shown, isTyped));
    last = turn.catch(() => {});
    return track(turn);
  }

  // A text that could not be saved stays, and is sent again when its row is left again.
  place
    .on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', 'input[name], textarea[name]', ({ currentTarget: { name } }) => {
      if (!exists() || !record || form.value(name) === text(filledIn(record), name).trim()) return;
      void change({ [name]: form.value(name) }, {}, true);
    });

  return {
    load,
    change,

    async chooseDay(name) {
      const day = form.value(name);
      const choice = await VekApiUI.showDateChoose({ type: 'date', ...(day && { date: day }) });
      if (choice?.date) await change({ [name]: choice.date });
    },

    async choose(name, title, entries, [valueName, valueTextName]) {
      const textData = await entries();
      if (!textData) return;
      const options = { textTitle: title, modalOpacity: '0.5', textData, valueName, valueTextName };
      const choice = await VekApiUI.showMiddleMenu<ServerRecord>({ ...options, textDefault: form.value(name) });
      if (!choice?.value) return;
      const label = labels[name];
      await change({ [name]: text(choice.value, valueName) }, label ? { [label]: text(choice.value, valueTextName) } : {});
    },
  };
}
