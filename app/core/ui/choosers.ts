import type { JsonRecord } from '../../../device/contract';
import { format, getDate } from '../runtime/dates';
import { Vek } from '../runtime/Vek';
import { ask, tell } from './ask';
import { stamp } from './events';
import { announceChoice, state } from './state';
import { showToast } from './toast';
import { belowHeader, headerHeight } from './windows';

type Callback<T> = (answer: T) => unknown;

/** What was chosen from a list: its position, or -1 when the person chose nothing. */
export interface Choice<T = any> {
  index: number;
  value: T;
  choose_type?: string;
}

interface InputAnswer {
  /** 1 confirmed, -1 cancelled. */
  index: number;
  /** The text, or both ends of a range. */
  value: any;
  /** The dialog, for who has to close it. */
  frameName: string;
}

interface DateAnswer {
  type: string;
  value: string;
  name: string;
  start?: string;
  end?: string;
  date?: string;
}

/** The pop-up has slid away by then, and the callback may open the next one. */
const settle = <T>(answer: T) => new Promise<T>((resolve) => setTimeout(resolve, 150, answer));

/** The options may be left out. */
const shape = <T>(options: JsonRecord | Callback<T> | undefined, callback?: Callback<T>): [JsonRecord, Callback<T>?] =>
  typeof options === 'function' ? [{}, options as Callback<T>] : [options ?? {}, callback];

/** Asks for one item of a list in the middle of the screen, or for several. */
export function showMiddleMenu<T = any>(
  opts?: JsonRecord | Callback<Choice<T>>,
  callback?: Callback<Choice<T>>,
): Promise<Choice<T> | undefined> {
  const [options, call] = shape(opts, callback);
  const eventName = options.eventName ?? `menu-select-callback_${stamp()}`;
  const name = `selectwin${stamp()}`;
  return tell(ask({ url: 'html/UI/modal_menu_middle', name, params: { ...options, eventName } }).then(settle), call);
}

type MenuAnswer = { data: Choice };

const slideMenu =
  (side: 'left' | 'right') =>
  (opts?: JsonRecord | Callback<MenuAnswer>, callback?: Callback<MenuAnswer>): Promise<MenuAnswer | undefined> => {
    const [options, call] = shape(opts, callback);
    const url = `html/UI/slide_menu_${side}`;
    const event = side === 'left' ? 'onLeftSlideMenuItemClick' : 'onRightSlideMenuItemClick';
    const eventName = options.eventName ?? `${event}_${stamp()}`;
    const name = options.frameName || `slide_menu_${side}`;
    const asked = ask<Choice>({ url, name, eventName, params: { op: { ...options, eventName } }, ...belowHeader() });
    return tell(
      asked.then(settle).then((data) => data && { data }),
      call,
    );
  };

/** A short menu under the header. The callback finds the tapped item in `data`. */
export const showLeftSlideMenu = slideMenu('left');
export const showRightSlideMenu = slideMenu('right');

/** Asks for a text or a number. With `isClose` "0" the dialog stays until the caller closes it, and may answer again. */
export function showInputDialog(
  opts?: JsonRecord | Callback<InputAnswer>,
  callback?: Callback<InputAnswer>,
): Promise<InputAnswer | undefined> {
  const [params, call] = shape(opts, callback);
  // Any page may listen to the usual name. A password travels under one that only this page knows.
  const eventName = params.inputType === 'password' ? `dialog-input-callback_${stamp()}` : 'dialog-input-callback';
  const dialog = { url: 'html/UI/modal_dialog_input', name: 'inputwin', eventName, params };
  if (String(Vek.getVal(params, 'isClose', true)) !== '0') return tell(ask<InputAnswer>(dialog).then(settle), call);
  return ask<InputAnswer>(dialog, (answer) => void settle(answer).then(call));
}

/** These pop-ups leave the closing to their opener. */
async function choose(url: string, params: JsonRecord, y?: number): Promise<any> {
  const answer = await ask({ url, params, y });
  if (answer !== undefined) device.windows.closeFrame(url);
  return answer;
}

/** Asks for one item of a list that hangs below `y`, or below the header. */
export function showChooseMenuPop<T = any>(op: JsonRecord, callback?: Callback<T>, y?: number | string): Promise<T | undefined> {
  const top = Vek.isNumber(y) ? Number(y) : headerHeight();
  const asked = choose('html/UI/choose_menu_pop', { ...op, eventName: op?.eventName ?? 'choose_menu_pop' }, top);
  return tell(
    asked.then((answer) => (answer === undefined ? answer : Vek.getJson(answer))),
    callback,
  );
}

/** Asks for a date type and remembers the choice for the page, under the prefix `name` when it keeps several. */
export async function chooseDateType(
  op: JsonRecord,
  callback?: Callback<DateAnswer>,
  y?: number | string,
): Promise<DateAnswer | undefined> {
  const prefix: string = op.name || '_d_';
  const [type, start, end] = [`${prefix}chooseDateType`, `${prefix}begdate`, `${prefix}enddate`] as const;
  const options: JsonRecord = { isDteType: true, marginTop: 0, ...op, eventName: op.eventName ?? 'choose_datetype_pop' };
  // The backdrop covers the whole window, and the list begins under the header.
  if (!Vek.isNumber(y)) options.marginTop = headerHeight();
  if (String(options.range) === '1') {
    const today = format(new Date(), 'yyyy-MM-dd');
    options.start = state[start] ||= today;
    options.end = state[end] ||= today;
  }
  options.value ??= state[type] || '1';

  const answer = await showChooseMenuPop<DateAnswer>(options, undefined, Vek.isNumber(y) ? y : 0);
  if (!answer) return undefined;
  const hasRange = answer.start && answer.end;
  if (String(answer.value) === '4' && !hasRange) {
    void showToast('开始时间和结束时间不能为空');
    return undefined;
  }
  if (String(answer.type) === '4' && hasRange) {
    answer.name = [answer.start, answer.end].map((day) => format(getDate(day)!, 'MM/dd')).join(' - ');
  }
  Object.assign(state, { [type]: answer.value?.toString(), [start]: answer.start, [end]: answer.end });
  announceChoice();
  if (typeof callback === 'function') callback(answer);
  return answer;
}

/** A line for a text at the bottom of the screen. */
export const showBottomInput = (callback?: Callback<string>, op?: JsonRecord): Promise<string | undefined> =>
  tell(choose('html/UI/input_bottom_pop', { ...op, eventName: op?.eventName ?? 'showBottomInputPop' }), callback);

/** Wheels at the bottom of the screen, one a column. The answer has what was chosen by the columns' names. */
export const showBottomChooseMenuPop = (op: JsonRecord, callback?: Callback<JsonRecord>): Promise<JsonRecord | undefined> =>
  tell(choose('html/UI/choose_select_pop', { ...op, eventName: op?.eventName ?? 'showBottomChooseMenuPop' }), callback);
