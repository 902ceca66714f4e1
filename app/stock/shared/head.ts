// The head of a bill: the kit's `<form>`, whose rows are named as the server's fields in small letters. The page has one.
import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { catchUp, covered, failureBlock, form, queue, recordOf, request, rowsOf, text } from 'kit';
import { giveUp, type Params, read as readSettled, send, sendText, track } from './changes';

type Values = Record<string, string>;

interface HeadOptions {
  /** Whether the server has the bill. Until then the rows only keep what is entered. */
  exists: () => boolean;
  /** The code that answers the head, and what it is sent. */
  read: () => [code: string, params: Params];
  /** The code that saves it. It gets what the server has in all rows, with the change, and the head as it was read. */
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
  /** Saves these rows, where the bill exists, and then shows them. `shown` are the texts of rows that keep an id. */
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

export function headForm({ exists, read, save, failed = '保存单据信息失败', labels = {}, loaded }: HeadOptions): Head {
  const place = $('form');
  /** The head as the server last answered it, but for what has come since into a row in which somebody is typing. */
  let known: ServerRecord | undefined;
  /** What this page has sent last of each row. Though no answer came, it isn't a colleague's. */
  let sent: Values = {};
  let latest = 0;
  const changes = queue();

  /** Brings the rows up to date. Only those that are saved can put something else in the place of what stands there now. */
  async function heed(now: ServerRecord, saved: Values = {}): Promise<boolean> {
    const own = Object.entries(sent).filter(([name, value]) => value === text(now, name));
    const before = withFields(known!, Object.fromEntries(own));
    const mayGoOut = await catchUp(before, now, { labels, saved });
    const typed = Object.entries(form.values()).filter(([name, value]) => !(name in saved) && value !== text(now, name).trim());
    known = withFields(now, Object.fromEntries(typed.map(([name]) => [name, text(before, name)])));
    return mayGoOut;
  }

  async function load(isQuiet = false): Promise<void> {
    const own = ++latest;
    place.siblings('.head-note').remove();
    // What was typed into a form that isn't filled yet would be lost.
    if (!known) place.addClass('dn').before('<div class="load-more loading head-note">正在加载</div>');
    const result = await readSettled(...read());
    if (own !== latest) return;
    const found = result.success && recordOf(result.data);
    place.siblings('.head-note').remove();
    // What was read before still stands.
    if (!found && known) return void (isQuiet || VekApiUI.showToast(`获取单据信息失败：${result.msg}`));
    place.toggleClass('dn', !found);
    if (!found) {
      const msg = `获取单据信息失败：${result.msg || '没有收到答复'}`;
      return void place.before(failureBlock('nodata failed head-failed head-note', { msg }, load));
    }
    const now = filledIn(found);
    if (known) await heed(now);
    else form.fillFrom((known = now), labels);
    loaded?.(found);
  }

  /** Each change sends the whole head: all other rows go out as the server has them by now. */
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

  /** What was typed stands in its row already, and the person may be typing on. */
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
