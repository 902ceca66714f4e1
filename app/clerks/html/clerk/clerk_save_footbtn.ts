import { definePage, VekApiUI } from 'core';

/** The footer with the save button for the forms of new and existing clerks. It belongs to the form's window. */
definePage({
  doSave: (_: unknown, button: HTMLElement) =>
    VekApiUI.callFunction(device.page.window, 'content', button.getAttribute('calls')!),
});
