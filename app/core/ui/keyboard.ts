import $ from 'jquery';

// Lets people use the app with a keyboard: everything that can be tapped can be reached, and the focus isn't lost.

/** The elements that the browser itself lets the Tab key reach. */
const native = 'a[href], button, input, select, textarea, [contenteditable], [tabindex]';

/** Keeps the Tab key within an open dialog, because the page around it is covered. */
function stayInDialog(event: KeyboardEvent): void {
  const dialog = $('[role="dialog"]:visible').last();
  const stops = dialog.find(native).not(':disabled, [tabindex="-1"]').filter(':visible');
  if (!event.shiftKey && stops.last().is(event.target as Element)) dialog.trigger('focus');
  if (!event.shiftKey || !dialog.add(stops.first()).is(event.target as Element)) return;
  event.preventDefault();
  stops.last().trigger('focus');
}

document.addEventListener('keydown', (event) => {
  if (event.key === 'Tab') {
    // This is done only when Tab is pressed, so that rows that were drawn a moment ago are included. The mask of a
    // pop-up is left out: Escape does the same as a tap on it.
    $('[tap]').not(`${native}, .dialog-mask`).attr('tabindex', 0);
    stayInDialog(event);
  }
  const element = event.target as HTMLElement;
  if ((event.key !== 'Enter' && event.key !== ' ') || !element.matches('[tap]:not(a, button, input, select, textarea)')) return;
  event.preventDefault();
  element.click();
});

/**
 * Remembers the focused element. The returned function gives the focus back to it, unless another element has the focus
 * by then. Text inputs are left out, because the soft keyboard would open.
 */
export function rememberFocus(): () => void {
  const [element] = $(document.activeElement as HTMLElement).not('input:not([readonly]), textarea');
  return () => {
    if (document.hasFocus() && document.activeElement === document.body) element?.focus({ preventScroll: true });
  };
}
