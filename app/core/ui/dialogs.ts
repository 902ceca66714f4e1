import $ from 'jquery';
import { Vek } from '../runtime/Vek';
import { ask } from './ask';
import { debugMode } from './debug';
import { stamp } from './events';
import { rememberFocus } from './keyboard';
import { state } from './state';
import { html, Markup } from './html';
import { showToast } from './toast';

interface PanelOptions {
  /** The message, as a text. */
  msg?: string;
  /**
   * Markup in place of the message. In a panel over the whole window the markup loses every `class`, `tap` and input;
   * if you need them, open the panel in the page.
   */
  html?: Markup;
  id?: string;
  title?: string;
  showHead?: boolean;
  showClosebtn?: boolean;
  /** False: the close icon closes the panel without an answer. */
  closeBtnEvent?: boolean;
  /** False: no buttons. */
  button?: boolean;
  /** The back key and Escape don't close the panel: for a message that the user must read. */
  mustAnswer?: boolean;
  cancelText?: string;
  sureText?: string;
}

type Panel = string | PanelOptions;
type Callback = () => unknown;
/** True for the sure button, false for cancel; undefined when the panel was left without an answer, as by the back key. */
type Answer = boolean | undefined;

const optionsOf = (panel: Panel): PanelOptions => (typeof panel === 'string' ? { msg: panel } : { ...panel });
const hasContent = ({ msg, html }: PanelOptions) => Boolean(html || (typeof msg === 'string' && msg));

const call = (answer: Answer, sure?: Callback, cancel?: Callback) => {
  if (answer === undefined) return;
  Vek.callFunction(answer ? sure : cancel);
};

const markup = `
  <div class="vek-comfirm" role="dialog" aria-modal="true" tabindex="-1"><div>
    <div class="excomfirm-main">
      <div class="excomfirm-head border-bottom">
        <div class="vek-comfirm-title"></div>
        <button type="button" class="closebtn" aria-label="关闭"></button>
      </div>
      <div class="excomfirm-content"></div>
      <div class="vekbtns">
        <button type="button" class="vekbtn cancelbtn"></button>
        <button type="button" class="vekbtn surebtn"></button>
      </div>
    </div>
  </div></div>`;

/** Draws the panel. When `done` gets the answer, the panel has been removed. */
function draw(options: PanelOptions, withCancel: boolean | undefined, done: (answer: Answer) => void): JQuery | undefined {
  if (!hasContent(options)) return undefined;
  const { title, closeBtnEvent } = options;
  const panel = $(markup).attr('id', options.id || `vekcomfirm${stamp()}`);
  panel
    .find('.excomfirm-content')
    .html(
      options.html instanceof Markup ? options.html : html`<div class="vek-comfirm-msg">${options.html || options.msg}</div>`,
    );
  panel.find('.cancelbtn').text(options.cancelText || '取消');
  panel.find('.surebtn').text(options.sureText || '确定');
  panel.find('.vek-comfirm-title').text(title || '');
  if (withCancel === false) panel.find('.cancelbtn').remove();
  if (!title) panel.find('.excomfirm-head').removeClass('border-bottom');
  if (options.showHead === false) panel.find('.excomfirm-head').remove();
  if (options.showClosebtn !== true) panel.find('.closebtn').remove();
  if (options.button === false) panel.find('.vekbtns').remove();

  // The page behind the panel must neither scroll nor react, and the keyboard must stay in the panel.
  const behind = $(document.body).children(':not([inert])').attr('inert', '');
  const takeKeyboardBack = rememberFocus();
  const end = (answer: Answer) => () => {
    panel.remove();
    behind.removeAttr('inert');
    takeKeyboardBack();
    done(answer);
  };
  panel.find('.surebtn').on('click', end(true));
  panel.find('.cancelbtn').on('click', end(false));
  panel.find('.closebtn').on('click', end(closeBtnEvent === false ? undefined : false));
  panel.on('closePanel', end(undefined));
  panel.on('dismiss', () => {
    if (options.mustAnswer) return;
    // A message has one button, and leaving it means the same. A question that is left has no answer.
    const buttons = panel.find('.vekbtn');
    if (buttons.length === 1) buttons.trigger('click');
    else panel.trigger('closePanel');
  });
  panel.on('keydown', (event) => {
    const isSure = event.key === 'Enter' && event.target === panel[0];
    if (!isSure && event.key !== 'Escape') return;
    // Otherwise the phone would treat Escape as its back key, and close the window behind.
    event.preventDefault();
    if (isSure) panel.find('.surebtn').trigger('click');
    else panel.trigger('dismiss');
  });
  shield(panel[0], closeBtnEvent !== false);
  return panel.appendTo(document.body).trigger('focus');
}

/**
 * Keeps taps on the panel from the page's listeners, except taps on elements with `tap`. With `holdsPage` the page
 * can't be scrolled either.
 */
function shield(overlay: HTMLElement, holdsPage: boolean): void {
  const isIn = ({ target }: Event, selector: string) => (target as Element).closest(selector) !== null;
  overlay.addEventListener('click', (event) => isIn(event, '[tap]') || event.stopPropagation());
  if (!holdsPage) return;
  for (const name of ['touchmove', 'wheel']) {
    overlay.addEventListener(name, (event) => isIn(event, '.excomfirm-main') || event.preventDefault(), { passive: false });
  }
}

/**
 * Opens a panel over the page and returns its element. The element takes two events: "closePanel" removes the panel
 * without an answer, and "dismiss" is the back key, which also removes it but presses the button of a mere message.
 */
export const popPanel = (panel: Panel, sure?: Callback, cancel?: Callback, withCancel?: boolean): JQuery | undefined =>
  draw(optionsOf(panel), withCancel, (answer) => call(answer, sure, cancel));

/** Like `popPanel`, but returns the answer: `if (await askPanel({ title, html }))`. */
export const askPanel = (panel: Panel, withCancel?: boolean): Promise<Answer> =>
  new Promise((resolve) => draw(optionsOf(panel), withCancel, resolve) ?? resolve(undefined));

/** Asks within the page: `if (await confirm('确定删除？'))`. */
export async function confirm(panel: Panel, sure?: Callback, cancel?: Callback, withCancel?: boolean): Promise<Answer> {
  const options = optionsOf(panel);
  if (!hasContent(options)) return undefined;
  const content = html`<div class="txt tcenter vek-comfirm-msg">${options.html || options.msg}</div>`;
  const answer = await askPanel({ ...options, showHead: options.showHead ?? false, html: content }, withCancel);
  call(answer, sure, cancel);
  return answer;
}

export const alert = (panel: Panel, sure?: Callback): Promise<Answer> => confirm(panel, sure, undefined, false);

type Kind = 'popPanel' | 'confirm';

/** Draws a panel or question over the whole window, so that it also covers the window's header and footer. */
async function drawOverWindow(kind: Kind, panel: Panel, withCancel?: boolean, frame?: string): Promise<Answer> {
  if (!hasContent(optionsOf(panel))) return undefined;
  const name = frame ?? `${kind === 'confirm' ? 'confirmPop' : 'popPanelPop'}${stamp()}`;
  const eventName = `${name}_onGlobalEvent_ConfirmPopBtn`;
  // The other page gets the markup as a text and can't tell it from a plain one. So a plain text is escaped here.
  const msg_op = typeof panel === 'string' || !panel.html ? panel : { ...panel, html: String(html`${panel.html}`) };
  const params = { kind, msg_op, withCancel, eventName };
  const answer = await ask({ url: 'html/UI/transparent_pop', name, params });
  return answer === undefined ? undefined : answer === true;
}

const overWindow =
  (kind: Kind) =>
  async (panel: Panel, sure?: Callback, cancel?: Callback, withCancel?: boolean): Promise<Answer> => {
    const answer = await drawOverWindow(kind, panel, withCancel);
    call(answer, sure, cancel);
    return answer;
  };

export const popPanelPop = overWindow('popPanel');
export const confirmPop = overWindow('confirm');
export const alertPop = (panel: Panel, sure?: Callback): Promise<Answer> => confirmPop(panel, sure, undefined, false);

/** The code before a message that the user may see, as "LOGIN-USER-12:". */
const code = /^(?:[^-]+-)+\d+:/;

interface ErrorOptions {
  /** Show the message in a dialog instead of a toast. */
  pop?: boolean;
  title?: string;
  showHead?: boolean;
}

/**
 * Reports a failed result. The user sees the server's message only if it begins with a code; in debug mode "3" every
 * failure opens a dialog.
 */
export function error(message: string, result: object): void;
export function error(result: unknown, options?: ErrorOptions | false): void;
export function error(first: unknown, second?: unknown): void {
  const isText = typeof first === 'string' && Vek.isObject(second);
  const result = isText ? second : first;
  const options = isText ? undefined : (second as ErrorOptions | false | undefined);
  const msg = Vek.isObject(result) && typeof result.msg === 'string' ? result.msg : '';
  const message = code.test(msg) ? msg.replace(code, '') : isText ? (first as string) : '';

  const hasFailed = Vek.isObject(result) && (!result.success || result.success === '0');
  const details = hasFailed && debugMode() === '3' ? result.message || msg || message : '';
  if (details) {
    console.error(details);
    void alertPop({ title: '错误', showHead: true, msg: String(details) });
  }
  if (!message || options === false) return;
  if (options?.pop === true) void alertPop({ title: options.title ?? '', showHead: options.showHead, msg: message });
  else void showToast(message);
}

/** Asks the user before the app closes. If `sure` returns false, the app stays open. */
export async function exit(options?: PanelOptions | Callback | null, sure?: Callback, cancel?: Callback): Promise<void> {
  if (typeof options === 'function') return exit(null, options, sure);
  if (state._isShowExit) return globalThis.device?.windows.bringFrameToFront(state._exitName!);
  state._isShowExit = true;
  state._exitName = `confirmPop${stamp()}`;
  const question = { title: '退出提示', showHead: false, msg: '确定要退出程序?', ...options };
  const answer = await drawOverWindow('confirm', question, undefined, state._exitName);
  state._isShowExit = false;
  if (answer === false) Vek.callFunction(cancel);
  if (answer && Vek.callFunction(sure) !== false) globalThis.device?.app.close();
}
