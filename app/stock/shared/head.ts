// The head of a bill: the kit's `<form>`, whose rows have the names of the server's fields in small letters. A page has only one.
import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { catchUp, covered, failureBlock, form, latest, nextYear, queue, recordOf, request, rowsOf, text } from 'kit';
import { giveUp, type Params, read as readSettled, send, sendText, track } from './changes';

type Values = Record<string, string>;

interface HeadOptions {
  /** Whether the server has the bill. Until then the rows only keep what is entered, and nothing is saved. */
  exists: () => boolean;
  /** The code of the service that reads the head, with its parameters. */
  read: () => [code: string, params: Params];
  /**
   * The code of the service that saves the head, with its parameters. `values` is what the server has in all rows, with the
   * change; `record` is the head as it was read.
   */
  save: (values: Values, record: ServerRecord) => [code: string, params: Params];
  /** The message when saving fails without a reason. */
  failed?: string;
  /** For rows that keep an id: the fields with the texts that are shown instead. */
  labels?: Values;
  /** Called with each head that was read. */
  loaded?: (record: ServerRecord) => void;
}

export interface Head {
  /** Reads the head and shows it. Until then there is no form, so that no empty rows are saved in place of the server's. */
  load(): Promise<void>;
  /** Saves these rows if the bill exists, and then shows them. `shown` has the texts of rows that keep an id. */
  change(changes: Values, shown?: Values): Promise<boolean>;
  chooseDay(name: string): Promise<void>;
  /** Lets the clerk choose one of these entries for a row. The row keeps the first of the two fields and shows the second. */
  choose(name: string, title: string, entries: Entries, fields: [kept: string, shown: string]): Promise<void>;
}

/** Loads the entries of a chooser. Undefined after a failure, which is shown. */
export type Entries = () => Promise<ServerRecord[] | undefined>;

/** The entries that a service offers, without those that have no name. They are remembered once there are some. */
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

/** A copy of the record with these values. A field that the record has keeps its spelling, in small or capital letters. */
export function withFields(record: ServerRecord, values: ServerRecord): ServerRecord {
  const spelt = new Map(Object.keys(record).map((name) => [name.toLowerCase(), name]));
  const changes = Object.entries(values).map(([name, value]) => [spelt.get(name.toLowerCase()) ?? name, value]);
  return { ...record, ...Object.fromEntries(changes) };
}

/** The head without the rows that nobody has filled in. The server sends 0 for them. */
const filledIn = (record: ServerRecord): ServerRecord =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => String(value) !== '0'));

export function headForm({ exists, read, save, failed = '保存单据信息失败', labels = {}, loaded }: HeadOptions): Head {
  const place = $('form');
  /** The head as the server sent it last. A row in which somebody is typing keeps its former value here. */
  let known: ServerRecord | undefined;
  /** The values that this page has sent last. If the server has one of them although no answer came, it isn't a colleague's. */
  let sent: Values = {};
  const readLatest = latest(() => readSettled(...read()));
  const changes = queue();

  /**
   * Updates the rows to what the server has now. Only rows that are being saved can replace a colleague's text; false when they
   * shouldn't.
   */
  async function heed(now: ServerRecord, saved: Values = {}): Promise<boolean> {
    const own = Object.entries(sent).filter(([name, value]) => value === text(now, name));
    const before = withFields(known!, Object.fromEntries(own));
    const mayGoOut = await catchUp(before, now, { labels, saved });
    const typed = Object.entries(form.values()).filter(([name, value]) => !(name in saved) && value !== text(now, name).trim());
    known = withFields(now, Object.fromEntries(typed.map(([name]) => [name, text(before, name)])));
    return mayGoOut;
  }

  async function load(isQuiet = false): Promise<void> {
    place.siblings('.head-note').remove();
    // The form is hidden until it is filled: what was typed before would be lost.
    if (!known) place.addClass('dn').before('<div class="load-more loading head-note">正在加载</div>');
    const result = await readLatest();
    if (!result) return;
    const found = result.success && recordOf(result.data);
    place.siblings('.head-note').remove();
    // The head that was read before stays on the screen.
    if (!found && known) return void (isQuiet || VekApiUI.showToast(`获取单据信息失败：${result.msg}`));
    place.toggleClass('dn', !found);
    if (!found) {
      const msg = `获取单据信息失败：${result.msg || '没有收到答复'}`;
      return void place.before(failureBlock('nodata failed head-note', { msg }, load));
    }
    const now = filledIn(found);
    if (known) await heed(now);
    else form.fillFrom((known = now), labels);
    loaded?.(found);
  }

  /** Saves these rows. Each change sends the whole head, so all other rows are sent as the server has them by now. */
  async function saveRows(changed: Values, shown: Values): Promise<boolean> {
    if (!known) {
      void VekApiUI.showToast('单据信息还没有加载');
      return false;
    }
    const { success, data, msg } = await request(...read());
    const found = success && recordOf(data);
    if (!found) {
      giveUp(msg || failed);
      return false;
    }
    const now = filledIn(found);
    const saved = Object.fromEntries(Object.entries(changed).map(([name, value]) => [name, shown[labels[name]!] ?? value]));
    if (!(await heed(now, saved))) return false;
    const values = Object.fromEntries(Object.keys(form.values()).map((name) => [name, text(now, name)]));
    const [service, params] = save({ ...values, ...changed, ...shown }, found);
    sent = { ...sent, ...changed, ...shown };
    const isSaved = await send({ service, params, failed });
    if (isSaved) known = withFields(known, { ...changed, ...shown });
    void load(true);
    return isSaved;
  }

  /** Saves rows, and then shows them. A typed text stands in its row already, and the clerk may be typing on. */
  async function put(changed: Values, shown: Values, isTyped: boolean): Promise<boolean> {
    if (exists() && !(await saveRows(changed, shown))) return false;
    if (!isTyped) for (const [name, value] of Object.entries(changed)) form.fill(name, value, shown[labels[name]!] ?? value);
    return true;
  }

  const change = (changed: Values, shown: Values = {}, isTyped = false): Promise<boolean> =>
    track(changes.run(() => put(changed, shown, isTyped)));

  place
    .on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', 'input[name], textarea[name]', ({ currentTarget: field }) => {
      const typed = form.value(field.name);
      if (!exists() || !known || typed === text(known, field.name).trim()) return;
      sendText(field, change({ [field.name]: typed }, {}, true));
    });

  return {
    load,
    change,

    async chooseDay(name) {
      const day = form.value(name);
      const choice = await VekApiUI.showDateChoose({ type: 'date', endyear: nextYear(), ...(day && { date: day }) });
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
