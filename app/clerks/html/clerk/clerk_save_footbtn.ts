import { definePage, VekApiUI } from 'core';

/** The footer of the forms for a new and for a changed clerk. It runs in their window. */
definePage({
  doSave: (_: unknown, button: HTMLElement) =>
    VekApiUI.callFunction(device.page.window, 'content', button.getAttribute('calls')!),
});
