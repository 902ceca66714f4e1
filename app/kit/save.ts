import { type RequestResult, VekApiUI } from 'core';
import { announce } from './changes';
import { covered } from './covered';
import { inTime } from './inTime';
import * as PopUp from './popup';
import { type Params, request, type Service } from './request';
import { noteOf } from './unansweredChanges';

/** A request that finds out whether a change without an answer has arrived. */
export interface LookUp {
  service: Service;
  params: Params;
  /**
   * A text that the reply contains only if the change has arrived. It must be unique to this change, as the address of
   * a photo that was uploaded for it: equal words, a state or a number could come from a colleague's change.
   */
  proof: string;
}

type Question = Parameters<typeof VekApiUI.confirmPop>[0];

interface SaveOptions {
  service: Service;
  params?: Params;
  /** A question that the user must answer with yes before the change is sent. */
  confirm?: Question;
  /** The toast after a success. */
  done?: string;
  /**
   * The toast after a refusal: a text for when the server gives no reason, or a function that makes the text from the
   * reason ("" shows no toast).
   */
  failed?: string | ((reason: string) => string);
  /**
   * After a success the window or pop-up closes, and the opener's `VekApiUI.ask` gets the answer true, or what this
   * function makes of the result. Until the answer comes, the window stays open for longer than for other changes, because
   * a form that is refused would be lost with it.
   */
  close?: boolean | ((result: RequestResult) => unknown);
  /**
   * The request that is sent when the change got no answer. If its reply shows that the change has arrived, `save` goes
   * on as after a success.
   */
  lookUp?: LookUp;
  /** The same change may go out again without a question: it only sets a value, or each repetition is meant to count. */
  repeatable?: boolean;
  /**
   * What happens after a missing answer, in place of the toast: a question whose yes opens the page that shows whether
   * the change was made, or a function that gets the words of the toast.
   */
  unsure?: { question: Question; open: () => unknown } | ((words: string) => unknown);
  /**
   * For a change that must not be lost, as the record of a phone call: a question in place of the toasts of a failure.
   * After a yes the change is sent once more. The `unanswered` of the result says that the change may have been made.
   * The window stays open for longer than for other changes.
   */
  retry?: (result: RequestResult) => Question;
  /**
   * No overlay, and other changes may run at the same time: for example a quantity that is saved while the user goes
   * on. The page must keep such changes in order, and wait for the last one before it closes.
   */
  quiet?: boolean;
}

/** For `failed`: these words, followed by the server's reason if it gives one, as "发帖失败：帖子不存在". */
export const because =
  (words: string) =>
  (reason: string): string =>
    reason ? `${words}：${reason}` : words;

/**
 * Whether a change is under way. The overlay doesn't cover the buttons of the window's header and footer, which could
 * send the same change again.
 */
let isBusy = false;

let isUnsure = false;
/** Whether the page's last change got no answer and the user has typed nothing since. */
export const mayBeDone = (): boolean => isUnsure;
addEventListener('input', () => (isUnsure = false));

const silence = '没有收到答复';
const sendAgain = { msg: '上一次没有收到答复，可能已经成功。仍要再提交一次吗？', sureText: '再次提交' };

function leave(answer: unknown): void {
  if (document.body.matches('.pop')) return PopUp.answer(answer);
  VekApiUI.answer(answer);
  device.windows.close();
}

const waitFor = <T>({ quiet }: SaveOptions, work: Promise<T>): Promise<T> => (quiet ? work : covered(work));

/** The user has already waited in vain for the answer to the change, so the look-up gets less time. */
const lookUpMilliseconds = 10_000;

/**
 * A success without data if the change has arrived. Otherwise undefined, which doesn't prove that the change failed:
 * the server may still be at work.
 */
async function find<T>(options: SaveOptions): Promise<RequestResult<T> | undefined> {
  const { lookUp } = options;
  if (!lookUp?.proof) return undefined;
  const reply = await waitFor(options, inTime(request(lookUp.service, lookUp.params), lookUpMilliseconds));
  const hasArrived = reply?.success && JSON.stringify(reply).includes(lookUp.proof);
  return hasArrived ? { success: true, msg: '', data: '' as T } : undefined;
}

function tellRefusal({ msg }: RequestResult, { failed = '保存失败' }: SaveOptions): void {
  const reason = typeof failed === 'function' ? failed(msg) : msg || failed;
  if (reason) void VekApiUI.showToast(reason);
}

async function tellSilence({ msg, errorThrowable }: RequestResult, { unsure }: SaveOptions): Promise<void> {
  if (typeof unsure === 'object') {
    if (await VekApiUI.confirmPop(unsure.question)) unsure.open();
    return;
  }
  // The server may have sent a message that doesn't say whether the change was made.
  const hasSpoken = msg && msg !== silence && errorThrowable === undefined;
  const words = hasSpoken ? `${msg}（不确定是否成功，请核对）` : `${silence}，可能已经成功`;
  void (unsure ?? VekApiUI.showToast)(words);
}

/** Sends the change. The result is `unanswered` when the change may or may not have been made. */
async function transmit<T>(options: SaveOptions, note: ReturnType<typeof noteOf>): Promise<RequestResult<T>> {
  const { service, params, quiet, repeatable, retry, close } = options;
  // Without a connection the change never leaves the phone, so it can't have been made.
  const isConnected = device.facts.connection() !== 'none';
  if (isConnected && !repeatable) note.keep();
  const tellPages = announce({ isQuiet: quiet && !retry, mustEnd: Boolean(retry || close) });
  const reply = await waitFor(options, request<T>(service, params));
  const unanswered = reply.unanswered === true;
  const result = (unanswered && (await find<T>(options))) || { ...reply, unanswered };
  if (isConnected && !result.unanswered) note.drop();
  isUnsure = Boolean(result.unanswered);
  tellPages(result.success || !isConnected);
  return result;
}

/** Sends the change, unless the same change has arrived before without an answer, or the user says no. */
async function send<T>(options: SaveOptions, former?: RequestResult): Promise<RequestResult<T> | undefined> {
  const { service, params, confirm, retry } = options;
  const note = noteOf(service, params);
  const isRepeated = note.exists();
  const earlier = isRepeated && (await find<T>(options));
  if (earlier) {
    note.drop();
    return earlier;
  }
  const question = isRepeated ? sendAgain : confirm;
  if (question && !former && !(await VekApiUI.confirmPop(question))) return undefined;

  const result = await transmit<T>(options, note);
  if (result.success) return result;
  if (retry) {
    // The earlier try may have arrived although it got no answer.
    result.unanswered ||= former?.unanswered;
    return (await VekApiUI.confirmPop(retry(result))) ? send<T>(options, result) : undefined;
  }
  if (result.unanswered) void tellSilence(result, options);
  else tellRefusal(result, options);
  return undefined;
}

/**
 * Sends a change to the server, one at a time. There is a result only after a success. Otherwise the user has been
 * told, and the page keeps everything that she typed. A call while another one is under way counts as a second tap and
 * sends nothing, so await each change before the next.
 *
 *     if (await save({ service, params: { remark }, done: '保存成功' })) remarks.reload();
 *
 * After a refusal or a missing answer all lists and records are read anew, also those of the page that opened this one.
 * For anything else that a page shows, use `onDoubt`. If a change got no answer, the user is asked before the same
 * change is sent again, because it may have been made.
 */
export async function save<T = any>(options: SaveOptions): Promise<RequestResult<T> | undefined> {
  if (!options.quiet) {
    if (isBusy) return undefined;
    isBusy = true;
  }
  let isLeaving = false;
  try {
    const result = await send<T>(options);
    if (!result) return undefined;
    if (options.done) void VekApiUI.showToast(options.done);
    if (options.close) {
      isLeaving = true;
      leave(typeof options.close === 'function' ? options.close(result) : true);
    }
    return result;
  } finally {
    // The window takes a moment to close. Until then no other change may be sent.
    if (!options.quiet) isBusy = isLeaving;
  }
}
