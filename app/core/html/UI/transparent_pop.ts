import DOMPurify from 'dompurify';
import { $, definePage, VekApiUI } from 'core';

const { kind, msg_op, withCancel, eventName } = device.page.params;

/** Markup that comes in parameters is shown, and nothing in it acts. */
const panel = msg_op?.html ? { ...msg_op, html: DOMPurify.sanitize(msg_op.html) } : msg_op;

const ask = () =>
  kind === 'popPanel' ? VekApiUI.askPanel(panel, withCancel) : VekApiUI.confirm(panel, undefined, undefined, withCancel);

export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    // The back key does what the least of the buttons does.
    VekApiUI.setKeyBack(() => $('.cancelbtn, .closebtn, .surebtn').first().trigger('click'));
    const answer = await ask();
    // A close icon may end the question without an answer.
    if (answer !== undefined) VekApiUI.sendEvent(eventName, answer);
    device.windows.closeFrame();
  },
});
