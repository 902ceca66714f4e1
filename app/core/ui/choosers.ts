import type { JsonRecord } from '../../../device/contract';
import { format, getDate } from '../runtime/dates';
import { Vek } from '../runtime/Vek';
import { ask, tell } from './ask';
import { stamp } from './events';
import { announceChoice, state } from './state';
import { showToast } from './toast';
import type { NumberRule } from './widgets/number';
import { belowHeader, headerHeight } from './windows';

type Callback<T> = (answer: T) => unknown;

/** The item that the user has chosen from a list, with its index; -1 when the user has cancelled. */
export interface Choice<T = any> {
  index: number;
  value: T;
  choose_type?: string;
}

export interface InputOptions extends Omit<NumberRule, 'default'> {
  textTitle?: string;
  /** The text or number that the dialog begins with. */
  textDefault?: string | number;
  textHolder?: string;
  /** The size of the title, in pixels. */
  textSize?: number;
  inputType?: 'text' | 'number' | 'password';
  inputMode?: 'numeric';
  rows?: number;
  /** 1: the user enters a range of numbers, from `range_start` to `range_end`. */
  range?: number;
  range_start?: string;
  range_end?: string;
  focus?: boolean;
  /** "0" leaves the dialog open after an answer, for an opener that may refuse it. */
  isClose?: '0';
}

interface InputAnswer {
  /** 1 when the user has confirmed, -1 when she has cancelled. */
  index: number;
  /** The text, or both ends of a range. */
  value: any;
  /** The name of the dialog's frame, for a caller that must close the dialog. */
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

/** Delays an answer until the pop-up has slid away, because the callback may open the next one. */
const settle = <T>(answer: T) => new Promise<T>((resolve) => setTimeout(resolve, 150, answer));

/** Lets callers leave out the options and pass only the callback. */
const shape = <T>(options: JsonRecord | Callback<T> | undefined, callback?: Callback<T>): [JsonRecord, Callback<T>?] =>
  typeof options === 'function' ? [{}, options as Callback<T>] : [options ?? {}, callback];

/** Lets the user choose one or several items of a list, in the middle of the screen. */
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

/** Opens a short menu under the header. The callback gets the tapped item in `data`. */
export const showLeftSlideMenu = slideMenu('left');
export const showRightSlideMenu = slideMenu('right');

/**
 * Lets the user enter a text or a number. With `isClose` "0" the dialog stays open until the caller closes it, and may
 * answer several times.
 */
export function showInputDialog(
  opts?: InputOptions | Callback<InputAnswer>,
  callback?: Callback<InputAnswer>,
): Promise<InputAnswer | undefined> {
  const [params, call] = shape(opts, callback);
  // Any page can listen to the usual name of the event, so a password is sent under a name that only this page knows.
  const eventName = params.inputType === 'password' ? `dialog-input-callback_${stamp()}` : 'dialog-input-callback';
  const dialog = { url: 'html/UI/modal_dialog_input', name: 'inputwin', eventName, params };
  if (String(Vek.getVal(params, 'isClose', true)) !== '0') return tell(ask<InputAnswer>(dialog).then(settle), call);
  return ask<InputAnswer>(dialog, (answer) => void settle(answer).then(call));
}

/** Opens a pop-up that doesn't close itself, and closes it after the answer. */
async function choose(url: string, params: JsonRecord, y?: number): Promise<any> {
  const answer = await ask({ url, params, y });
  if (answer !== undefined) device.windows.closeFrame(url);
  return answer;
}

/** Lets the user choose one item of a list, which opens below `y` or below the header. */
export function showChooseMenuPop<T = any>(op: JsonRecord, callback?: Callback<T>, y?: number | string): Promise<T | undefined> {
  const top = Vek.isNumber(y) ? Number(y) : headerHeight();
  const asked = choose('html/UI/choose_menu_pop', { ...op, eventName: op?.eventName ?? 'choose_menu_pop' }, top);
  return tell(
    asked.then((answer) => (answer === undefined ? answer : Vek.getJson(answer))),
    callback,
  );
}

/**
 * Lets the user choose a type of period, and keeps the choice for the page. A page with several periods names a prefix
 * for each in `name`.
 */
export async function chooseDateType(
  op: JsonRecord,
  callback?: Callback<DateAnswer>,
  y?: number | string,
): Promise<DateAnswer | undefined> {
  const prefix: string = op.name || '_d_';
  const [type, start, end] = [`${prefix}chooseDateType`, `${prefix}begdate`, `${prefix}enddate`] as const;
  const options: JsonRecord = { isDteType: true, marginTop: 0, ...op, eventName: op.eventName ?? 'choose_datetype_pop' };
  // The backdrop covers the whole window, so the list needs a margin to begin below the header.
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

/** Opens a field for a text at the bottom of the screen. */
export const showBottomInput = (callback?: Callback<string>, op?: JsonRecord): Promise<string | undefined> =>
  tell(choose('html/UI/input_bottom_pop', { ...op, eventName: op?.eventName ?? 'showBottomInputPop' }), callback);

/** Opens wheels at the bottom of the screen, one for each column. The answer has the chosen values by the columns' names. */
export const showBottomChooseMenuPop = (op: JsonRecord, callback?: Callback<JsonRecord>): Promise<JsonRecord | undefined> =>
  tell(choose('html/UI/choose_select_pop', { ...op, eventName: op?.eventName ?? 'showBottomChooseMenuPop' }), callback);
