import { $, definePage, VekApiUI } from 'core';
import { cleanMarkup } from 'kit';

const { window: ownWindow, frame, params } = device.page;
const { kind, msg_op, withCancel, eventName, callBack, winName = ownWindow, frameName = 'content' } = params;

/** The markup comes as a parameter, so it is cleaned of everything that could run. */
const panel = msg_op?.html ? { ...msg_op, html: cleanMarkup(msg_op.html) } : msg_op;

const ask = () =>
  kind === 'popPanel' ? VekApiUI.askPanel(panel, withCancel) : VekApiUI.confirm(panel, undefined, undefined, withCancel);

const close = () => (frame ? device.windows.closeFrame() : device.windows.close());

/** Shows a question of a page over the page's whole window. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    VekApiUI.setKeyBack(() => $('.vek-comfirm').trigger('dismiss').length || page.leave());
    const answer = await ask();
    // The user may have closed the question by its close icon, without an answer.
    if (answer !== undefined) VekApiUI.sendEvent(eventName, answer);
    // Without a question the window would only swallow the next tap. It stays open just for a page that wants to hear
    // of that tap by `callBack`.
    if (answer !== undefined || !callBack) close();
  },

  async leave() {
    const result = callBack && (await VekApiUI.callFunction(winName, frameName, callBack));
    if (result?.data !== false) close();
  },
});
