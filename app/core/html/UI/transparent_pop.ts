import { $, definePage, VekApiUI } from 'core';
import { cleanMarkup } from 'kit';

const { window: ownWindow, frame, params } = device.page;
const { kind, msg_op, withCancel, eventName, callBack, winName = ownWindow, frameName = 'content' } = params;

/** Markup that comes in parameters is shown, and nothing in it acts. */
const panel = msg_op?.html ? { ...msg_op, html: cleanMarkup(msg_op.html) } : msg_op;

const ask = () =>
  kind === 'popPanel' ? VekApiUI.askPanel(panel, withCancel) : VekApiUI.confirm(panel, undefined, undefined, withCancel);

const close = () => (frame ? device.windows.closeFrame() : device.windows.close());

/** Shows a page's question over its whole window. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    VekApiUI.setKeyBack(() => $('.vek-comfirm').trigger('dismiss').length || page.leave());
    const answer = await ask();
    // A close icon may end the question without an answer.
    if (answer !== undefined) VekApiUI.sendEvent(eventName, answer);
    // Empty, it would only swallow the next tap: it stays just for an opener that wants to hear of that tap.
    if (answer !== undefined || !callBack) close();
  },

  async leave() {
    const result = callBack && (await VekApiUI.callFunction(winName, frameName, callBack));
    if (result?.data !== false) close();
  },
});
