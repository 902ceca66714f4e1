import { type RequestResult, VekApiUI } from 'core';
import { announce, noteOf } from './changes';
import { covered } from './covered';
import * as PopUp from './popup';
import { type Params, request, type Service } from './request';

/** How to find out whether a change has arrived. */
export interface LookUp {
  service: Service;
  params?: Params;
  /**
   * True when the reply shows the change, or the record that takes the place of the answer's data. False when it hasn't
   * arrived; undefined when that can't be told.
   */
  found: (result: RequestResult) => unknown;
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
  /** Asked when no answer has come. If the change has arrived, all goes on as after a success. */
  lookUp?: LookUp;
  /** Sent twice it does no more than once, as a setting: nobody is asked before it is sent again. */
  repeatable?: boolean;
  /** Takes the place of the toast that no answer has come, where the person should look elsewhere before she goes on. */
  unsure?: () => unknown;
  /**
   * For what must not stay undone, as the record of a call that was made: a question in place of the toasts of a failure. A
   * yes tries once more. `isUnsure` when it may have been made.
   */
  retry?: (failure: { msg: string; isUnsure: boolean }) => Parameters<typeof VekApiUI.confirmPop>[0];
  /**
   * Without the overlay, and beside other changes: a quantity, say, while the person goes on. The page sees to their order,
   * and waits for the last before it closes.
   */
  quiet?: boolean;
  /** Called too when no answer has come, for a page that isn't made of lists and records: these are read anew by themselves. */
  unanswered?: () => unknown;
}

/** For `failed`: these words, followed by the server's reason if it gives one, as "发帖失败：帖子不存在". */
export const because =
  (words: string) =>
  (reason: string): string =>
    reason ? `${words}：${reason}` : words;

/** The overlay covers the page, but not the window's header and footer, whose buttons could send the same again. */
let isBusy = false;

/** Milliseconds. The server may still be at work on what it hasn't answered. */
const grace = 3000;
const patience = 10_000;
const pause = (time: number) => new Promise<undefined>((resolve) => setTimeout(resolve, time));

const silence = '没有收到答复';
const sendAgain = { msg: '上一次没有收到答复，可能已经成功。仍要再提交一次吗？', sureText: '再次提交' };

function leave(answer: unknown): void {
  if (document.body.matches('.pop')) return PopUp.answer(answer);
  VekApiUI.answer(answer);
  device.windows.close();
}

const waitFor = <T>({ quiet }: SaveOptions, work: Promise<T>): Promise<T> => (quiet ? work : covered(work));

/** A result when the change has arrived, false when it hasn't, undefined when that can't be told. */
type Found<T> = RequestResult<T> | false | undefined;

async function find<T>({ lookUp }: SaveOptions): Promise<Found<T>> {
  const reply = lookUp && (await request(lookUp.service, lookUp.params));
  if (!reply?.success) return undefined;
  const data = lookUp!.found(reply) ?? undefined;
  return data && { success: true, msg: '', data: (data === true ? '' : data) as T };
}

async function findLate<T>(options: SaveOptions): Promise<Found<T>> {
  const found = await find<T>(options);
  if (found !== false) return found;
  await pause(grace);
  return find(options);
}

/** Who has waited for an answer in vain doesn't wait as long again. */
const soon = <T>(options: SaveOptions, look: (options: SaveOptions) => Promise<Found<T>>): Promise<Found<T>> =>
  options.lookUp ? waitFor(options, Promise.race([look(options), pause(patience)])) : Promise.resolve(undefined);

/**
 * How this page looks up its unanswered changes, by their notes. Each look-up knows what there was before its change: that of
 * the next try would count among it what has arrived since.
 */
const lookUps = new Map<string, LookUp>();

/** Looks for a change that went unanswered before. Once the page was opened anew, a no can't be relied on. */
async function findEarlier<T>(options: SaveOptions, noteId: string): Promise<Found<T>> {
  const own = lookUps.get(noteId);
  const found = await soon<T>({ ...options, lookUp: own ?? options.lookUp }, find);
  return own ? found : found || undefined;
}

function tellRefusal({ msg }: RequestResult, { failed = '保存失败' }: SaveOptions): void {
  const reason = typeof failed === 'function' ? failed(msg) : msg || failed;
  if (reason) void VekApiUI.showToast(reason);
}

function tellSilence({ msg, errorThrowable }: RequestResult, canRepeat: boolean, { unsure, unanswered }: SaveOptions): void {
  unanswered?.();
  if (canRepeat) return void VekApiUI.showToast(`${silence}，请重试`);
  if (unsure) return void unsure();
  // The server may have said something that settles nothing.
  const hasSpoken = msg && msg !== silence && !errorThrowable;
  void VekApiUI.showToast(hasSpoken ? `${msg}（不确定是否成功，请核对）` : `${silence}，可能已经成功`);
}

interface Outcome<T> {
  /** The result when the change is made. */
  found: Found<T>;
  /** What came back from the server. */
  reply: RequestResult<T>;
  /** It went out, and nothing has come back that settles anything. */
  isLost: boolean;
}

/** Sends the change, and finds out what has become of it when no answer comes. */
async function transmit<T>(options: SaveOptions, note: ReturnType<typeof noteOf>): Promise<Outcome<T>> {
  const { service, params, quiet, repeatable, lookUp } = options;
  // Otherwise nothing leaves the phone.
  const isConnected = device.facts.connection() !== 'none';
  if (isConnected && !repeatable) note.keep();
  const tellPages = announce({ isQuiet: quiet });
  const reply = await waitFor(options, request<T>(service, params));
  const isLost = isConnected && reply.unanswered === true;
  const found = isLost ? await soon<T>(options, findLate) : reply.success && reply;
  if (isConnected && (found || !isLost)) note.drop();
  else if (isLost && lookUp) lookUps.set(note.id, lookUp);
  tellPages(Boolean(found) || !isConnected);
  return { found, reply, isLost };
}

/** Sends the change. One that went unanswered before may be found to have arrived, or the person says no to another. */
async function send<T>(options: SaveOptions, hasAgreed = false): Promise<RequestResult<T> | undefined> {
  const { service, params, confirm, repeatable = false, unsure, retry } = options;
  const note = noteOf(typeof service === 'string' ? service : [location.pathname, String(service)], params);
  const earlier = note.exists() ? await findEarlier<T>(options, note.id) : false;
  if (earlier) {
    note.drop();
    return earlier;
  }
  const question = earlier === undefined ? sendAgain : confirm;
  if (question && !hasAgreed && !(await VekApiUI.confirmPop(question))) return undefined;

  const { found, reply, isLost } = await transmit<T>(options, note);
  if (found) return found;
  if (retry) {
    const wanted = retry({ msg: reply.msg, isUnsure: found === undefined });
    return (await VekApiUI.confirmPop(wanted)) ? send<T>(options, true) : undefined;
  }
  if (isLost) tellSilence(reply, found === false || (repeatable && !unsure), options);
  else tellRefusal(reply, options);
  return undefined;
}

/**
 * Sends a change to the server, one at a time. The result comes only when the server has said that it is done; otherwise
 * the person has been told, and the page stands as it was, with all that was typed. A call while another is under way
 * counts as a second tap and sends nothing: several changes are awaited one after the other.
 *
 *     if (await save({ service, params: { remark }, done: '保存成功' })) remarks.reload();
 *
 * After a refusal, and when no answer has come, all lists and records are read anew, those of the opener too. Who then
 * sends the same once more is asked first, for the change may have been made.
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
