import { definePage, VekApiUI } from 'core';

const { kind, msg_op, withCancel, eventName } = device.page.params;

const ask = () =>
  kind === 'popPanel' ? VekApiUI.askPanel(msg_op, withCancel) : VekApiUI.confirm(msg_op, undefined, undefined, withCancel);

export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const answer = await ask();
    // A close icon may end the question without an answer.
    if (answer !== undefined) VekApiUI.sendEvent(eventName, answer);
    device.windows.closeFrame();
  },
});
