import { type RequestResult, VekApiUI } from 'core';
import * as PopUp from './popup';
import { type Params, request, type Service } from './request';

export interface SaveOptions {
  service: Service;
  params?: Params;
  /** A question that has to be answered with yes first. */
  confirm?: Parameters<typeof VekApiUI.confirmPop>[0];
  /** The toast after a success. */
  done?: string;
  /** The toast after a failure: a text for when the server gives no reason, or a function that words it ("": none). */
  failed?: string | ((reason: string) => string);
  /**
   * After a success the opener's `VekApiUI.ask` is answered with true, or with what a function makes of the result, and the
   * window or the pop-up closes.
   */
  close?: boolean | ((result: RequestResult) => unknown);
  /** Called when no answer has come: the server may have made the change all the same, and what is shown may be old. */
  unanswered?: () => unknown;
}

/** The overlay covers the page, but not the window's header and footer, whose buttons could send the same again. */
let isBusy = false;

function wording({ msg, unanswered }: RequestResult, failed: SaveOptions['failed'] = '保存失败'): string {
  if (typeof failed === 'function') return failed(msg || (unanswered ? '没有收到答复' : ''));
  return msg || (unanswered ? `${failed}：没有收到答复` : failed);
}

function leave(answer: unknown): void {
  if (document.body.matches('.pop')) return PopUp.answer(answer);
  VekApiUI.answer(answer);
  device.windows.close();
}

/**
 * Sends a change to the server, one at a time. The result comes only when the server has said that it is done; otherwise
 * the person has been told, and the page stands as it was, with all that was typed. A call while another is under way
 * counts as a second tap and sends nothing: several changes are awaited one after the other.
 *
 *     if (await save({ service, params: { remark }, done: '保存成功' })) remarks.reload();
 */
export async function save<T = any>(options: SaveOptions): Promise<RequestResult<T> | undefined> {
  if (isBusy) return undefined;
  isBusy = true;
  let isLeaving = false;
  try {
    if (options.confirm && !(await VekApiUI.confirmPop(options.confirm))) return undefined;
    VekApiUI.loader.show();
    const result = await request<T>(options.service, options.params).finally(() => VekApiUI.loader.hide(0));
    if (result.unanswered) options.unanswered?.();
    if (!result.success) {
      const words = wording(result, options.failed);
      return void (words && VekApiUI.showToast(words));
    }
    if (options.done) void VekApiUI.showToast(options.done);
    if (options.close) {
      isLeaving = true;
      leave(typeof options.close === 'function' ? options.close(result) : true);
    }
    return result;
  } finally {
    // A window takes a moment to close.
    isBusy = isLeaving;
  }
}
