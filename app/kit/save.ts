import { type RequestResult, VekApiUI } from 'core';
import { announce } from './changes';
import { covered } from './covered';
import * as PopUp from './popup';
import { type Params, request, type Service } from './request';
import { noteOf } from './unansweredChanges';

/** How to find out that a change without an answer has arrived all the same. */
export interface LookUp {
  service: Service;
  params: Params;
  /**
   * The reply holds this text when the change has arrived. Only this one change has sent it, as the address of a photo that
   * was uploaded for it: equal words, a state or a number could be a colleague's.
   */
  proof: string;
}

interface SaveOptions {
  service: Service;
  params?: Params;
  /** A question that has to be answered with yes first. */
  confirm?: Parameters<typeof VekApiUI.confirmPop>[0];
  /** The toast after a success. */
  done?: string;
  /** The toast after a refusal: a text for when the server gives no reason, or a function that words it ("": none). */
  failed?: string | ((reason: string) => string);
  /**
   * After a success the opener's `VekApiUI.ask` is answered with true, or with what a function makes of the result, and the
   * window or the pop-up closes.
   */
  close?: boolean | ((result: RequestResult) => unknown);
  /** Asked when no answer has come. If the change is found, all goes on as after a success. */
  lookUp?: LookUp;
  /** Nobody is asked before the same goes out again: it sets a value, or each one counts for itself. */
  repeatable?: boolean;
  /** Takes the place of the toast that no answer has come, whose words it gets: where the person should look elsewhere, say. */
  unsure?: (words: string) => unknown;
  /**
   * For what must not stay undone, as the record of a call that was made: a question in place of the toasts of a failure. A
   * yes tries once more. The result is `unanswered` when the change may have been made.
   */
  retry?: (result: RequestResult) => Parameters<typeof VekApiUI.confirmPop>[0];
  /**
   * Without the overlay, and beside other changes: a quantity, say, while the person goes on. The page sees to their order,
   * and waits for the last before it closes.
   */
  quiet?: boolean;
}

/** For `failed`: these words, followed by the server's reason if it gives one, as "发帖失败：帖子不存在". */
export const because =
  (words: string) =>
  (reason: string): string =>
    reason ? `${words}：${reason}` : words;

/** The overlay covers the page, but not the window's header and footer, whose buttons could send the same again. */
let isBusy = false;

let isUnsure = false;
/** Whether the page's last change got no answer, and nothing has been typed since. */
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

/** A person who has waited for an answer in vain doesn't wait as long again for the look-up. */
const lookUpMilliseconds = 10_000;

/** A result without data when the change has arrived. Finding nothing proves nothing: the server may still be at work. */
async function find<T>(options: SaveOptions): Promise<RequestResult<T> | undefined> {
  const { lookUp } = options;
  if (!lookUp?.proof) return undefined;
  const tooLong = new Promise<undefined>((resolve) => setTimeout(resolve, lookUpMilliseconds));
  const reply = await waitFor(options, Promise.race([request(lookUp.service, lookUp.params), tooLong]));
  const hasArrived = reply?.success && JSON.stringify(reply).includes(lookUp.proof);
  return hasArrived ? { success: true, msg: '', data: '' as T } : undefined;
}

function tellRefusal({ msg }: RequestResult, { failed = '保存失败' }: SaveOptions): void {
  const reason = typeof failed === 'function' ? failed(msg) : msg || failed;
  if (reason) void VekApiUI.showToast(reason);
}

function tellSilence({ msg, errorThrowable }: RequestResult, { unsure }: SaveOptions): void {
  // The server may have said something that settles nothing.
  const hasSpoken = msg && msg !== silence && errorThrowable === undefined;
  const words = hasSpoken ? `${msg}（不确定是否成功，请核对）` : `${silence}，可能已经成功`;
  void (unsure ?? VekApiUI.showToast)(words);
}

/** Sends the change. The result is `unanswered` when nobody knows what has become of it. */
async function transmit<T>(options: SaveOptions, note: ReturnType<typeof noteOf>): Promise<RequestResult<T>> {
  const { service, params, quiet, repeatable } = options;
  // Without a connection nothing leaves the phone.
  const isConnected = device.facts.connection() !== 'none';
  if (isConnected && !repeatable) note.keep();
  const tellPages = announce({ isQuiet: quiet });
  const reply = await waitFor(options, request<T>(service, params));
  const unanswered = isConnected && reply.unanswered === true;
  const result = (unanswered && (await find<T>(options))) || { ...reply, unanswered };
  if (isConnected && !result.unanswered) note.drop();
  isUnsure = Boolean(result.unanswered);
  tellPages(result.success || !isConnected);
  return result;
}

/** Sends the change, unless one that went unanswered before has arrived, or the person says no. */
async function send<T>(options: SaveOptions, former?: RequestResult): Promise<RequestResult<T> | undefined> {
  const { service, params, confirm, retry } = options;
  const note = noteOf(typeof service === 'string' ? service : [location.pathname, String(service)], params);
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
    // The try before may have arrived all the same.
    result.unanswered ||= former?.unanswered;
    return (await VekApiUI.confirmPop(retry(result))) ? send<T>(options, result) : undefined;
  }
  if (result.unanswered) tellSilence(result, options);
  else tellRefusal(result, options);
  return undefined;
}

/**
 * Sends a change to the server, one at a time. The result comes only when the server has said that it is done; otherwise
 * the person has been told, and the page stands as it was, with all that was typed. A call while another is under way
 * counts as a second tap and sends nothing: several changes are awaited one after the other.
 *
 *     if (await save({ service, params: { remark }, done: '保存成功' })) remarks.reload();
 *
 * After a refusal, and when no answer has come, all lists and records are read anew, those of the opener too; what else a
 * page shows hears `onDoubt`. Before the same goes out again after silence the person is asked, for the change may have been
 * made.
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
    // A window takes a moment to close.
    if (!options.quiet) isBusy = isLeaving;
  }
}
